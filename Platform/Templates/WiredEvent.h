#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Base/Value.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Copies;
struct Reading;

// Handlers that content names: "#root.OnCloseClick", ["#root.OnTabClick", 2], or a list of these. A handler can change
// the event or destroy its owner. Main thread.
class WiredEvent {
public:
    void Add(Component& target, std::string_view method, Value argument = {});
    void Raise(const Value& value = {}) const;  // `value` is passed to handlers without an argument of their own
    bool IsEmpty() const { return mWires.empty(); }
private:
    friend bool ReadValue(WiredEvent& field, const Json& json, Reading& reading);
    friend void CopyValue(WiredEvent& to, const WiredEvent& from, const Copies& copies);
    struct Wire {
        WeakRef<Component> Target;
        std::string Method;
        Value Argument;
    };
    std::vector<Wire> mWires;
};
bool ReadValue(WiredEvent& field, const Json& json, Reading& reading);
void CopyValue(WiredEvent& to, const WiredEvent& from, const Copies& copies);

}  // namespace qd
