#pragma once
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Platform/Base/JsonForward.h"

namespace qd {

struct Reading;

// A field of a template file that names an expression of the `ExpressionManager`. It is looked up when it is first
// needed. If the field is empty, the condition is never met.
class NamedCondition {
public:
    NamedCondition() = default;
    explicit NamedCondition(std::string_view name) : mName(name) {}
    const std::string& Name() const { return mName; }
    bool Holds(const Context& context) const;
private:
    friend bool ReadValue(NamedCondition& field, const Json& json, Reading& reading);
    std::string mName;
    mutable const Expression* mExpression = nullptr;
};
bool ReadValue(NamedCondition& field, const Json& json, Reading& reading);

}  // namespace qd
