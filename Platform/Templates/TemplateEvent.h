#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Value.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Copies;
struct Reading;

// Handlers that content names: "#root.OnCloseClick", ["#root.OnTabClick", 2], or a list of these. A handler can change
// the event or destroy its owner. Main thread.
class TemplateEvent {
public:
    void Add(Component& target, std::string_view method, Value argument = {});
    void Raise(const Value& value = {}) const;  // `value` is passed to handlers without an argument of their own
    bool IsEmpty() const { return mWires.empty(); }
private:
    friend bool ReadValue(TemplateEvent& field, const Json& json, Reading& reading);
    friend void CopyValue(TemplateEvent& to, const TemplateEvent& from, const Copies& copies);
    struct Wire {
        WeakRef<Component> Target;
        std::string Method;
        Value Argument;
    };
    std::vector<Wire> mWires;
};
bool ReadValue(TemplateEvent& field, const Json& json, Reading& reading);
void CopyValue(TemplateEvent& to, const TemplateEvent& from, const Copies& copies);

}  // namespace qd
