// Wire messages are plain structs. One line declares a field and describes it: its number, whether it is optional,
// required or repeated, its type and its name. The lines must be in the order of the numbers, with no other line
// between them, not even a comment.
//
//     struct Star {
//         MESSAGE(Star)
//         WIRE(1, Optional, uint32_t, id);
//         MESSAGE_END
//     };
//
//     star.id = 3;                       the field is present now
//     if (star.id.Specified()) ...         absent and 0 aren't the same
//     uint32_t id = star.id;             0 if it is absent
//     if (star.id.CopyTo(mId)) ...         copies it if it is present, and returns whether `mId` has changed
//
// Add each new message to the list in `Codec.cpp`, too.
#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Base/Text.h"
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

namespace qd::wire {

struct sint32;  // like `int32_t`, but negative numbers take fewer bytes
struct bytes;   // any bytes, stored in a `std::string`

template <class T> struct Storage {
    using Type = T;
};
template <> struct Storage<sint32> {
    using Type = int32_t;
};
template <> struct Storage<bytes> {
    using Type = std::string;
};

// Returns the value of an absent field: 0, an empty text, or the first value of an enumeration.
template <class T> constexpr T MakeAbsent() {
    if constexpr (std::is_enum_v<T>)
        for (int i = EnumRange<T>::FIRST; i < EnumRange<T>::LAST; ++i)
            if (!EnumName(static_cast<T>(i)).empty()) return static_cast<T>(i);
    return T();
}
template <class T> inline const T ABSENT = MakeAbsent<T>();

template <class T> void Reset(T& value) {
    if constexpr (requires { value.Clear(); }) value.Clear();
    else if constexpr (requires { value.clear(); }) value.clear();
    else value = ABSENT<T>;
}

// Has a bit for each field that is present. Clearing a message only clears these bits, so the memory of its fields can
// be used again.
struct Presence {
    static constexpr uint64_t UNKNOWN = 1ull << 63;
    uint64_t Bits = 0;
    mutable uint32_t Length = 0;  // in bytes; only used while the message is written
    // Fields that the message doesn't know, as they were received; only valid if the bit `UNKNOWN` is set.
    std::string Unknown;
};

// A field finds the `Presence` of its message at a fixed distance in memory. Therefore it can't exist outside of a
// message, and copying it copies only its value.
template <class Owner, int LINE> struct Place {
    static constexpr uint64_t Bit() { return 1ull << (LINE - Owner::FIRST_LINE - 1); }
    static uint64_t& Bits(const void* field) {
        char* message = const_cast<char*>(static_cast<const char*>(field)) - Owner::OffsetAt(AtLine<LINE>());
        return reinterpret_cast<Presence*>(message)->Bits;
    }
};

template <class Owner, int LINE, class T> class Optional {
    using Place = wire::Place<Owner, LINE>;
    using Value = typename Storage<T>::Type;
    static constexpr bool IS_SMALL = std::is_scalar_v<Value>, IS_TEXT = std::is_same_v<Value, std::string>;
    using Shown = std::conditional_t<IS_SMALL, Value, const Value&>;
public:
    Optional() = default;
    bool Specified() const { return Place::Bits(this) & Place::Bit(); }
    // Marks the field as present or absent. If it becomes present, it gets its default value. `bytes` have no default
    // value, so they stay absent.
    void SetSpecified(bool there) {
        if (!there) Place::Bits(this) &= ~Place::Bit();
        else if constexpr (!std::is_same_v<T, bytes>) Make();
    }
    Shown operator*() const { return Specified() ? mValue : ABSENT<Value>; }
    operator Shown() const { return **this; }
    operator std::string_view() const
        requires IS_TEXT
    {
        return **this;
    }
    bool operator==(std::string_view text) const
        requires IS_TEXT
    {
        return **this == text;
    }
    const Value* operator->() const
        requires(!IS_SMALL)
    {
        return &**this;
    }
    explicit operator bool() const
        requires(!IS_SMALL && !IS_TEXT)
    {
        return Specified();
    }

    template <class U>
        requires std::is_assignable_v<Value&, const U&>
    Optional& operator=(const U& value) {
        mValue = value;
        Place::Bits(this) |= Place::Bit();
        return *this;
    }
    // Returns the value so that the caller can change it. An absent field becomes present with an empty value.
    Value& Make() {
        if (!Specified()) Reset(mValue);
        Place::Bits(this) |= Place::Bit();
        return mValue;
    }
    template <class U> bool CopyTo(U& value) const {
        if (!Specified() || value == static_cast<U>(mValue)) return false;
        value = static_cast<U>(mValue);
        return true;
    }
    Optional& operator=(const Optional& other) {
        if (other.Specified()) return *this = *other;
        SetSpecified(false);
        return *this;
    }
private:
    friend Owner;
    Optional(const Optional& other) : mValue(*other) {}
    Optional(Optional&&) = default;
    Value mValue{};
};

// A field that is always sent. Its value is 0 until it is set.
template <class Owner, int LINE, class T> using Required = Optional<Owner, LINE, T>;

// A field with any number of values, in order. Items of a cleared list are reused.
template <class Owner, int LINE, class T> class Repeated {
    using Place = wire::Place<Owner, LINE>;
public:
    Repeated() = default;
    size_t size() const { return Place::Bits(this) & Place::Bit() ? mCount : 0; }
    bool empty() const { return size() == 0; }
    const T* begin() const { return mItems.data(); }
    const T* end() const { return begin() + size(); }
    T* begin() { return mItems.data(); }
    T* end() { return begin() + size(); }
    const T& operator[](size_t index) const { return mItems[index]; }
    T& operator[](size_t index) { return mItems[index]; }

    T& Add() {
        const bool isNew = !(Place::Bits(this) & Place::Bit());
        Place::Bits(this) |= Place::Bit();
        return AddTo(isNew);
    }
    T& AddTo(bool isNew) {  // for the code that reads messages, which sets the bits of `Presence` by itself
        if (isNew) mCount = 0;
        if (mCount == mItems.size()) mItems.emplace_back();
        else Reset(mItems[mCount]);
        return mItems[mCount++];
    }
    template <class U>
        requires std::is_assignable_v<T&, const U&>
    void Add(const U& value) {
        Add() = value;
    }
    void Clear() { Place::Bits(this) &= ~Place::Bit(); }
    Repeated& operator=(const Repeated& other) {
        if (this == &other) return *this;
        Clear();
        for (const T& item : other) Add(item);
        return *this;
    }
private:
    friend Owner;
    Repeated(const Repeated& other) : mItems(other.begin(), other.end()), mCount(mItems.size()) {}
    Repeated(Repeated&&) = default;
    std::vector<T> mItems;
    size_t mCount = 0;
};

using ShownText = std::string_view (*)(std::string_view text);  // returns the part of a text that may be logged
enum class Label : uint8_t { Optional, Required, Repeated };
struct MessageType;  // see `Codec.h`
template <class T> const MessageType& TypeOf();
void Print(const MessageType& type, const void* message, std::string& text);

using qd::AppendText;
template <class Owner, int LINE, class T> void AppendText(std::string& text, const Optional<Owner, LINE, T>& field) {
    AppendText(text, *field);
}

template <class T>
concept Message = requires(T& message) {
    T::FIRST_LINE;
    message.presence.Bits;
};

}  // namespace qd::wire

#define MESSAGE(Type)                                                \
    using Self = Type;                                               \
    static constexpr int FIRST_LINE = __LINE__;                      \
    static void OffsetAt();                                          \
    static void FieldAt();                                           \
    void Clear() { presence.Bits = 0; }                              \
    friend void AppendText(std::string& text, const Type& message) { \
        qd::wire::Print(qd::wire::TypeOf<Type>(), &message, text);   \
    }                                                                \
    qd::wire::Presence presence;
#define MESSAGE_END static constexpr int LAST_LINE = __LINE__;
// After the name, a function can follow. It returns the part of the text that may be logged.
#define WIRE(number, label, type, name, ...)                                                         \
    static constexpr size_t OffsetAt(qd::AtLine<__LINE__>) { return offsetof(Self, name); }          \
    template <class Make> static constexpr auto FieldAt(qd::AtLine<__LINE__>, Make) {                \
        return Make::template Field<type, decltype(Self::name)>(                                     \
            number, qd::wire::Label::label, #name, offsetof(Self, name) __VA_OPT__(, ) __VA_ARGS__); \
    }                                                                                                \
    qd::wire::label<Self, __LINE__, type> name
