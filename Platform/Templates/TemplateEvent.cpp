/*
 * Connects events in content files to component methods that are called by name. `ReadValue`
 * resolves each handler's text with `ReadTarget` and collects the results as wires, which `Raise`
 * calls in the order they were added. When objects are copied, `CopyValue` passes each wire's
 * target through `copies`.
 */
#include "Platform/Templates/TemplateEvent.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

void TemplateEvent::Add(Component& target, std::string_view method, Value argument) {
    mWires.push_back({&target, std::string(method), std::move(argument)});
}

void TemplateEvent::Raise(const Value& value) const {
    // Handlers added during the loop wait for the next `Raise`, as `count` is fixed at the start.
    // The current size is checked too, in case a handler shortens the list.
    for (size_t i = 0, count = mWires.size(); i < std::min(count, mWires.size()); ++i) {
        const Wire wire = mWires[i];  // a copy, since the handler may change the list
        if (!wire.Target) continue;
        // A wire's own argument wins over the raised value. If both are none, the method is called
        // without arguments.
        const Value& given = wire.Argument.IsNone() ? value : wire.Argument;
        wire.Target->CallByName(wire.Method, std::span(&given, given.IsNone() ? 0 : 1));
    }
}

// `target` must be null on entry. `method` points into `text`, so it is valid only as long as that
// text.
static bool ReadTarget(std::string_view text, Component*& target, std::string_view& method, Reading& reading) {
    const size_t dot = text.rfind('.');
    if (dot == text.npos || !reading.Finder) return false;
    method = text.substr(dot + 1);
    ZelObject* found = reading.Finder->Find(text.substr(0, dot), [](const ZelObject&) { return true; });
    const auto hasMethod = [&](const Component& component) {
        const Member* member = component.GetTypeInfo().Find(method);
        return member && member->Call;
    };
    if (auto* object = dynamic_cast<SceneObject*>(found)) {
        // The first component that has the method wins.
        for (const Ref<Component>& component : object->Components())
            if (!target && hasMethod(*component)) target = component.Get();
    } else if (auto* component = dynamic_cast<Component*>(found); component && hasMethod(*component))
        target = component;
    return target != nullptr;
}

bool ReadValue(TemplateEvent& field, const Json& json, Reading& reading) {
    TemplateEvent wired;
    // A pair is ambiguous: ["#root.OnPick", 3] is one handler with an argument, but ["#a.OnShow",
    // "#b.OnShow"] is two handlers. An argument that starts with '#' therefore needs an outer
    // list: [["#root.OnPick", "#red"]].
    const bool isOne = json.is_string()
        || (json.is_array() && json.size() == 2 && json[0].is_string()
            && !(json[1].is_string() && json[1].get_ref<const std::string&>().starts_with('#')));
    const auto add = [&](const Json& wire) {
        const Json& name = wire.is_array() && !wire.empty() ? wire[0] : wire;
        Component* target = nullptr;
        std::string_view method;
        if (!name.is_string() || !ReadTarget(name.get_ref<const std::string&>(), target, method, reading))
            return Expected("a handler that is there, such as \"#root.OnCloseClick\"", wire, reading);
        wired.Add(*target, method, wire.is_array() && wire.size() > 1 ? ToValue(wire[1]) : Value());
        return true;
    };
    if (isOne) {
        if (!(json.is_string() && json.get_ref<const std::string&>().empty()) && !add(json)) return false;
    } else {
        if (!json.is_array()) return Expected("handlers", json, reading);
        for (const Json& wire : json)
            if (!add(wire)) return false;
    }
    // Assigned only after all handlers were found, so a failure leaves the field's earlier wires
    // in place.
    field = std::move(wired);
    return true;
}

void CopyValue(TemplateEvent& to, const TemplateEvent& from, const Copies& copies) {
    to = from;
    // The source is a temporary copy, because the same field is being written.
    for (TemplateEvent::Wire& wire : to.mWires) CopyValue(wire.Target, WeakRef<Component>(wire.Target), copies);
}

}  // namespace qd
