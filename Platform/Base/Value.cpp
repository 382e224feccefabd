#include "Platform/Base/Value.h"
#include <algorithm>

namespace qd {

Value::Value() = default;
Value::Value(const Value&) = default;
Value::Value(Value&&) noexcept = default;
Value& Value::operator=(const Value&) = default;
Value& Value::operator=(Value&&) noexcept = default;
Value::~Value() = default;

Value::Value(int64_t value) : mHeld(value) {}

Value::Value(float value) : mHeld(value) {}

Value::Value(double value) : mHeld(value) {}

Value::Value(std::string_view text) : mHeld(std::string(text)) {}

Value::Value(std::string text) : mHeld(std::move(text)) {}

bool Value::operator==(const Value& other) const { return mHeld == other.mHeld; }

std::string_view Value::Text() const {
    const auto* text = std::get_if<std::string>(&mHeld);
    return text ? std::string_view(*text) : std::string_view();
}

void AppendText(std::string& text, const Value& value) {
    std::visit(
        [&]<class V>(const V& held) {
            if constexpr (!std::same_as<V, std::monostate>) AppendText(text, held);
        },
        value.Held());
}

const Value* ValueMap::Find(std::string_view name) const {
    auto found = std::ranges::find(Items, name, &std::pair<std::string, Value>::first);
    return found == Items.end() ? nullptr : &found->second;
}

void ValueMap::Set(std::string_view name, Value value) {
    if (auto* held = const_cast<Value*>(Find(name))) *held = std::move(value);
    else Items.emplace_back(name, std::move(value));
}

bool ValueMap::Remove(std::string_view name) {
    return std::erase_if(Items, [&](const auto& item) { return item.first == name; }) > 0;
}

std::string ValueMap::TextForm() const {
    std::string text = "{";
    for (const auto& [name, value] : Items) {
        if (text.size() > 1) text += ", ";
        text += name + ": ";
        AppendText(text, value);
    }
    return text + "}";
}

std::string ValueList::TextForm() const {
    std::string text = "[";
    for (const Value& value : Items) {
        if (text.size() > 1) text += ", ";
        AppendText(text, value);
    }
    return text + "]";
}

}  // namespace qd
