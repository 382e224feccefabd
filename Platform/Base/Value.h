// Values whose type is known only when the program runs.
#pragma once
#include "Platform/Base/Text.h"
#include <span>
#include <variant>
#include <vector>

namespace qd {

// Holds nothing, a bool, int, long, float, double, text or object.
class Value {
public:
    using Variant = std::variant<std::monostate, bool, int, int64_t, float, double, std::string, Ref<ZelObject>>;
    enum class Kind { NONE, BOOL, INT, LONG, FLOAT, DOUBLE, TEXT, OBJECT };

    // Not inline. Otherwise, nearly every source file would have to compile the variant's code again.
    Value();
    Value(const Value&);
    Value(Value&&) noexcept;
    Value& operator=(const Value&);
    Value& operator=(Value&&) noexcept;
    ~Value();
    Value(int64_t value);
    Value(float value);
    Value(double value);
    Value(std::string_view text);
    Value(const char* text) : Value(std::string_view(text)) {}
    Value(std::string text);
    Value(std::same_as<bool> auto value) : mHeld(value) {}
    template <std::integral I>
        requires(!std::same_as<I, bool>)
    Value(I value) {
        if (std::in_range<int>(value)) mHeld = static_cast<int>(value);
        else mHeld = static_cast<int64_t>(value);
    }
    template <class T> Value(Ref<T> object) {
        if (object.Header()) mHeld = Ref<ZelObject>(object.Header()->Object());
    }

    Kind GetKind() const { return static_cast<Kind>(mHeld.index()); }
    bool IsNone() const { return GetKind() == Kind::NONE; }
    bool IsNumber() const { return GetKind() >= Kind::INT && GetKind() <= Kind::DOUBLE; }
    const Variant& Held() const { return mHeld; }
    std::string_view Text() const;  // empty if the value isn't a text
    // Returns the object if it is a `T`, else null.
    template <class T> T* Object() const {
        auto* object = std::get_if<Ref<ZelObject>>(&mHeld);
        return object ? dynamic_cast<T*>(object->Get()) : nullptr;
    }
    // Converts the value to `T`. Works for the same type, for other types of numbers, and for text. Returns false
    // for all other types, and for a text that can't be converted.
    template <class T> [[nodiscard]] bool Read(T& value) const {
        return std::visit(
            [&]<class V>(const V& held) {
                if constexpr (std::same_as<V, T>) return value = held, true;
                else if constexpr (std::same_as<T, std::string_view> && std::same_as<V, std::string>)
                    return value = held, true;
                else if constexpr (std::floating_point<V> && std::integral<T>)
                    return value = static_cast<T>(ToLong(held)), true;
                else if constexpr (std::is_arithmetic_v<V> && std::is_arithmetic_v<T>)
                    return value = static_cast<T>(held), true;
                else if constexpr (std::integral<V> && std::is_enum_v<T>) return value = static_cast<T>(held), true;
                else if constexpr (std::same_as<V, std::string> && requires { FromText(held, value); })
                    return FromText(held, value);
                else return false;
            },
            mHeld);
    }
    template <class T> [[nodiscard]] bool Read(Ref<T>& object) const {
        T* held = Object<T>();
        if (held) object = held;
        return held != nullptr;
    }
    bool operator==(const Value& other) const;
private:
    Variant mHeld;
};
void AppendText(std::string& text, const Value& value);

// Named values in the order in which they were added. A value can itself be a `ValueMap` or a `ValueList`.
class ValueMap : public ZelObject {
public:
    const Value* Find(std::string_view name) const;  // null if there is none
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
