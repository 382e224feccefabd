#pragma once
#include "Lib/Engine/Components/Binding/ValueSource.h"
#include "Lib/Engine/GameData/ConditionRule.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

enum class ContextConditionType {
    Equals,
    NotEquals,
    LessThan,
    LessThanOrEquals,
    GreaterThan,
    GreaterThanOrEquals,  // the conditions up to here compare numbers
    StringEquals,
    StringNotEquals,
    // `ContextValue1` is the name of an expression in the `ExpressionManager`
    CompiledCondition,
    StringContains,
    StringDoesntContain,
};

// Compares values from the data tree. Template files write a condition in one of two forms. Both examples give "busy"
// if the value "cur" is above 0:
//     {"If": "[cur] > 0", "Value": "busy"}                             see `ConditionRule`
//     {"ContextValue1": "[cur]", "Condition": "GreaterThan", "ContextValue2": "0", "Value": "busy"}
// `AndNext` joins a condition with the next one: both must be met, and the `Value` of the next one is used. If a value
// is missing or invalid, the condition isn't met.
struct ContextCondition {
    DESCRIBED_RECORD(ContextCondition)
    FIELD(std::shared_ptr<const ConditionRule>, If);
    FIELD(std::string, ContextValue1);
    FIELD(ContextConditionType, Condition) = ContextConditionType::Equals;
    FIELD(std::string, ContextValue2);
    FIELD(bool, AndNext) = false;
    DESCRIBED_END

    bool Holds(const Context& context) const;
    std::string_view BindString() const;  // lists the values that the condition compares
private:
    void Prepare() const;
    bool IsTextTest() const;
    mutable bool mIsPrepared = false;
    mutable NumberSource mNumber1, mNumber2;
    mutable TextSource mText1, mText2;
    mutable const Expression* mExpression = nullptr;
    mutable std::string mBindString;
};

template <class T> struct ContextConditionWith : ContextCondition {
    T Value = T();
};
template <class T> bool ReadValue(ContextConditionWith<T>& field, const Json& json, Reading& reading) {
    return ReadCondition(
        field, [](void* value, const Json& item, Reading& r) { return ReadValue(*static_cast<T*>(value), item, r); },
        &field.Value, json, reading);
}
bool ReadCondition(ContextCondition& field, bool (*readValue)(void* value, const Json& json, Reading& reading),
    void* value, const Json& json, Reading& reading);
template <class T> void CopyValue(
    ContextConditionWith<T>& to, const ContextConditionWith<T>& from, const Copies& copies) {
    static_cast<ContextCondition&>(to) = from;
    CopyValue(to.Value, from.Value, copies);
}

using ContextConditionBool = ContextConditionWith<bool>;
using ContextConditionInt = ContextConditionWith<int>;
using ContextConditionString = ContextConditionWith<std::string>;

}  // namespace qd
