#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Base/Text.h"
#include <bit>

namespace qd {

class Context;
class ContextNode;

// A value of the data tree: a number, a text, a node, or empty. Texts aren't copied, so a value that you have read is
// only valid until the tree changes. `bool` and `double` don't compile here, as the tree stores `int` and `float`
// instead.
class ContextValue {
public:
    enum class Kind : uint8_t { NONE, INT, LONG, FLOAT, TEXT, PLAIN_TEXT, NODE };

    ContextValue() = default;
    template <std::integral T>
        requires(!std::same_as<T, bool> && (sizeof(T) < 4 || std::same_as<T, int>))
    ContextValue(T value) : ContextValue(Kind::INT, static_cast<uint64_t>(int64_t{value})) {}
    template <std::signed_integral T>
        requires(sizeof(T) == 8)
    ContextValue(T value) : ContextValue(Kind::LONG, static_cast<uint64_t>(value)) {}
    template <std::same_as<float> T> ContextValue(T value)
        : ContextValue(Kind::FLOAT, std::bit_cast<uint32_t>(value)) {}
    template <std::convertible_to<std::string_view> T> ContextValue(const T& text)
        : ContextValue(std::string_view(text), Kind::TEXT) {}
    template <std::derived_from<ContextNode> T> ContextValue(T* node)
        : ContextValue(node ? Kind::NODE : Kind::NONE, BitsOf(static_cast<const ContextNode*>(node))) {}
    template <std::derived_from<ContextNode> T> ContextValue(const Ref<T>& node) : ContextValue(node.Get()) {}
    // A text that is always shown as it is: placeholders and redirects (references to other nodes) have no effect in
    // it.
    static ContextValue Plain(std::string_view text) { return {text, Kind::PLAIN_TEXT}; }

    Kind GetKind() const { return static_cast<Kind>(mKindAndLength & 0xFF); }
    explicit operator bool() const { return GetKind() != Kind::NONE; }
    bool IsText() const { return GetKind() == Kind::TEXT || GetKind() == Kind::PLAIN_TEXT; }
    std::string_view Text() const { return IsText() ? std::string_view(Characters(), Length()) : std::string_view(); }
    ContextNode* Node() const {
        return GetKind() == Kind::NODE ? reinterpret_cast<ContextNode*>(static_cast<uintptr_t>(mBits)) : nullptr;
    }
    // Returns the container if the value is one or refers to one. Otherwise null.
    Context* GetContext() const;

    // Convert the value to another type. Real numbers lose their decimals, and texts are read as numbers. If this isn't
    // possible, they return false and set 0 or an empty text. Only values of the kind `LONG` can be read as `int64_t`.
    [[nodiscard]] bool Read(int& value) const {
        return GetKind() == Kind::INT ? value = static_cast<int>(Long()), true : Convert(value);
    }
    [[nodiscard]] bool Read(int64_t& value) const;
    [[nodiscard]] bool Read(float& value) const {
        return GetKind() == Kind::FLOAT ? value = Float(), true : Convert(value);
    }
    [[nodiscard]] bool Read(std::string& value) const;

    bool IsNumber() const { return GetKind() >= Kind::INT && GetKind() <= Kind::FLOAT; }
    // True if type and value are equal. Nodes must be the same object.
    bool operator==(const ContextValue& other) const {
        return mKindAndLength == other.mKindAndLength
            && (mBits == other.mBits || (GetKind() > Kind::LONG && IsSame(other)));
    }
    // Whether `next` may replace this value. Both must have the same type, but an empty value takes any type, and a
    // text may become empty.
    bool Takes(const ContextValue& next) const {
        const Kind kind = GetKind();
        return !next.Node() && (kind == next.GetKind() || kind == Kind::NONE || (IsText() && (next.IsText() || !next)));
    }

private:
    friend class ContextEntry;
    friend void AppendText(std::string& text, ContextValue value);
    ContextValue(Kind kind, uint64_t bits, uint64_t length = 0)
        : mKindAndLength(static_cast<uint64_t>(kind) | length << 32), mBits(bits) {}
    ContextValue(std::string_view text, Kind kind) : ContextValue(kind, BitsOf(text.data()), text.size()) {}
    static uint64_t BitsOf(const void* pointer) { return reinterpret_cast<uintptr_t>(pointer); }
    bool IsSame(const ContextValue& other) const;
    bool Convert(int& value) const;
    bool Convert(float& value) const;
    int64_t Long() const { return static_cast<int64_t>(mBits); }
    float Float() const { return std::bit_cast<float>(static_cast<uint32_t>(mBits)); }
    const char* Characters() const { return reinterpret_cast<const char*>(static_cast<uintptr_t>(mBits)); }
    uint32_t Length() const { return static_cast<uint32_t>(mKindAndLength >> 32); }
    // Two 64-bit fields can be returned in registers, which is faster than in memory.
    uint64_t mKindAndLength = 0;
    uint64_t mBits = 0;  // an int, a long, a float, or the address of a text or node
};

void AppendText(std::string& text, ContextValue value);  // does nothing for a node
std::string_view KindName(ContextValue::Kind kind);      // for messages, such as "an int"

}  // namespace qd
