#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Value.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Copies;
struct Reading;

// An event whose handlers are listed in a template file. The handler "#root.OnCloseClick" is the method `OnCloseClick`
// of the object with the id "root". The handler ["#root.OnTabClick", 2] also passes the number 2 to the method. A
// handler may change the event, or destroy the object to which the event belongs. Main thread only.
class TemplateEvent {
public:
    void Add(Component& target, std::string_view method, Value argument = {});
    void Raise(const Value& value = {}) const;  // `value` is passed to handlers for which the template gives no value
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
