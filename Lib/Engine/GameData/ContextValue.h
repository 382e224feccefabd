#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Base/Text.h"

namespace qd {

class Context;
class ContextNode;

// What crosses the border of the data tree: nothing, a number, a text or a node. Texts are borrowed: a value that was
// read is good until the tree is written to. Flags are kept as int and real numbers as float, so `bool` and `double`
// don't compile here.
class ContextValue {
public:
    enum class Kind : uint8_t { NONE, INT, LONG, FLOAT, TEXT, PLAIN_TEXT, NODE };

    ContextValue() = default;
    template <std::integral T>
        requires(!std::same_as<T, bool> && (sizeof(T) < 4 || std::same_as<T, int>))
    ContextValue(T value) : mKind(Kind::INT), mLong(value) {}
    template <std::signed_integral T>
        requires(sizeof(T) == 8)
    ContextValue(T value) : mKind(Kind::LONG), mLong(value) {}
    template <std::same_as<float> T> ContextValue(T value) : mKind(Kind::FLOAT), mFloat(value) {}
    template <std::convertible_to<std::string_view> T> ContextValue(const T& text)
        : ContextValue(std::string_view(text), Kind::TEXT) {}
    template <std::derived_from<ContextNode> T> ContextValue(T* node)
        : mKind(node ? Kind::NODE : Kind::NONE), mNode(node) {}
    template <std::derived_from<ContextNode> T> ContextValue(const Ref<T>& node) : ContextValue(node.Get()) {}
    // A text that is shown as it stands: never expanded and never a redirect.
    static ContextValue Plain(std::string_view text) { return {text, Kind::PLAIN_TEXT}; }

    Kind GetKind() const { return mKind; }
    explicit operator bool() const { return mKind != Kind::NONE; }
    bool IsText() const { return mKind == Kind::TEXT || mKind == Kind::PLAIN_TEXT; }
    std::string_view Text() const { return IsText() ? std::string_view(mText, mLength) : std::string_view(); }
    ContextNode* Node() const { return mKind == Kind::NODE ? mNode : nullptr; }
    Context* GetContext() const;  // the container that it is or leads to, else null

    // False, with 0 or an empty text, where the value can't be read so. Real numbers lose their fraction, a long gives
    // an int its low half, texts are read as numbers. Only a long is read as a long.
    [[nodiscard]] bool Read(int& value) const;
    [[nodiscard]] bool Read(int64_t& value) const;
    [[nodiscard]] bool Read(float& value) const;
    [[nodiscard]] bool Read(std::string& value) const;

    bool IsNumber() const { return mKind >= Kind::INT && mKind <= Kind::FLOAT; }
    bool operator==(ContextValue other) const {  // of the same kind, and the same; nodes by identity
        return mKind == other.mKind && (mKind <= Kind::LONG ? mLong == other.mLong : IsSame(other));
    }
    // What is there keeps its kind: only an empty one takes any value, and texts may become nothing.
    bool Takes(ContextValue next) const {
        return !next.Node() && (mKind == next.mKind || mKind == Kind::NONE || (IsText() && (next.IsText() || !next)));
    }

private:
    bool IsSame(ContextValue other) const;
    ContextValue(std::string_view text, Kind kind)
        : mKind(kind), mLength(static_cast<uint32_t>(text.size())), mText(text.data()) {}
    friend class ContextEntry;
    friend void AppendText(std::string& text, ContextValue value);
    Kind mKind = Kind::NONE;
    uint32_t mLength = 0;
    union {
        int64_t mLong = 0;  // an int too
        float mFloat;
        const char* mText;
        ContextNode* mNode;
    };
};

void AppendText(std::string& text, ContextValue value);  // a node has no text
std::string_view KindName(ContextValue::Kind kind);      // for messages: "an int"

}  // namespace qd
