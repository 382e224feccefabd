// Values whose kind is known only at run time.
#pragma once
#include "Platform/Base/Text.h"
#include <span>
#include <variant>
#include <vector>

namespace qd {

// Nothing, a bool, int, long, float, double, text or object.
class Value {
public:
    using Variant = std::variant<std::monostate, bool, int, int64_t, float, double, std::string, Ref<ZelObject>>;
    enum class Kind { NONE, BOOL, INT, LONG, FLOAT, DOUBLE, TEXT, OBJECT };

    Value() = default;
    Value(const Value&) = default;
    Value(Value&&) = default;
    Value& operator=(const Value&) = default;
    Value& operator=(Value&&) = default;
    ~Value();                                           // not inline: g++ 12 would warn of uninitialized memory, wrongly
    Value(std::same_as<bool> auto value) : mHeld(value) {}
    template <std::integral I> requires(!std::same_as<I, bool>) Value(I value) {
        if (std::in_range<int>(value)) mHeld = static_cast<int>(value);
        else mHeld = static_cast<int64_t>(value);
    }
    Value(int64_t value) : mHeld(value) {}
    Value(float value) : mHeld(value) {}
    Value(double value) : mHeld(value) {}
    Value(std::string_view text) : mHeld(std::string(text)) {}
    Value(const char* text) : mHeld(std::string(text)) {}
    Value(std::string text) : mHeld(std::move(text)) {}
    template <class T> Value(Ref<T> object) {
        if (object.Header()) mHeld = Ref<ZelObject>(object.Header()->Object());
    }

    Kind GetKind() const { return static_cast<Kind>(mHeld.index()); }
    bool IsNone() const { return GetKind() == Kind::NONE; }
    bool IsNumber() const { return GetKind() >= Kind::INT && GetKind() <= Kind::DOUBLE; }
    const Variant& Held() const { return mHeld; }
    std::string_view Text() const {                     // empty unless it is a text
        auto* text = std::get_if<std::string>(&mHeld);
        return text ? std::string_view(*text) : std::string_view();
    }
    // The object when it is a `T`, else null.
    template <class T> T* Object() const {
        auto* object = std::get_if<Ref<ZelObject>>(&mHeld);
        return object ? dynamic_cast<T*>(object->Get()) : nullptr;
    }
    // The value itself, a number as another kind of number, or a text that says it.
    template <class T> [[nodiscard]] bool Read(T& value) const {
        return std::visit([&]<class V>(const V& held) {
            if constexpr (std::same_as<V, T>) return value = held, true;
            else if constexpr (std::same_as<T, std::string_view> && std::same_as<V, std::string>) return value = held, true;
            else if constexpr (std::floating_point<V> && std::integral<T>) return value = static_cast<T>(ToLong(held)), true;
            else if constexpr (std::is_arithmetic_v<V> && std::is_arithmetic_v<T>) return value = static_cast<T>(held), true;
            else if constexpr (std::integral<V> && std::is_enum_v<T>) return value = static_cast<T>(held), true;
            else if constexpr (std::same_as<V, std::string> && requires { FromText(held, value); }) return FromText(held, value);
            else return false;
        }, mHeld);
    }
    template <class T> [[nodiscard]] bool Read(Ref<T>& object) const {
        T* held = Object<T>();
        if (held) object = held;
        return held != nullptr;
    }
    bool operator==(const Value&) const = default;
private:
    Variant mHeld;
};
void AppendText(std::string& text, const Value& value);

// Named values in the order in which they came. A map or list inside is an object.
class ValueMap : public ZelObject {
public:
    const Value* Find(std::string_view name) const;     // null when there is none
    void Set(std::string_view name, Value value);
    bool Remove(std::string_view name);
    std::string TextForm() const override;
    std::vector<std::pair<std::string, Value>> Items;
};
class ValueList : public ZelObject {
public:
    std::string TextForm() const override;
    std::vector<Value> Items;
};

}  // namespace qd
