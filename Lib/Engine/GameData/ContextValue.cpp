#include "Lib/Engine/GameData/ContextNode.h"

namespace qd {

using Kind = ContextValue::Kind;

bool ContextValue::Read(int& value) const {
    value = 0;
    double number = 0;
    switch (mKind) {
        case Kind::INT:
        case Kind::LONG: value = static_cast<int>(mLong); return true;
        case Kind::FLOAT: value = ToInt(mFloat); return true;
        case Kind::TEXT:
        case Kind::PLAIN_TEXT:
            if (FromText(Text(), value)) return true;
            if (!FromText(Text(), number)) return value = 0, false;
            value = ToInt(number);
            return true;
        default: return false;
    }
}

bool ContextValue::Read(int64_t& value) const {
#ifndef NDEBUG
    if (mKind == Kind::INT)
        ContextNode::log.Warn("An int was asked for as a long, which gives nothing: use an int as fallback");
#endif
    value = mKind == Kind::LONG ? mLong : 0;
    return mKind == Kind::LONG;
}

bool ContextValue::Read(float& value) const {
    value = 0;
    switch (mKind) {
        case Kind::INT:
        case Kind::LONG: value = static_cast<float>(mLong); return true;
        case Kind::FLOAT: value = mFloat; return true;
        case Kind::TEXT:
        case Kind::PLAIN_TEXT:
            if (FromText(Text(), value)) return true;
            return value = 0, false;
        default: return false;
    }
}

bool ContextValue::Read(std::string& value) const {
    value.clear();
    AppendText(value, *this);
    return mKind != Kind::NONE && mKind != Kind::NODE;
}

bool ContextValue::IsSame(ContextValue other) const {
    if (IsText()) return Text() == other.Text();
    return mKind == Kind::FLOAT ? mFloat == other.mFloat : mNode == other.mNode;
}

void AppendText(std::string& text, ContextValue value) {
    switch (value.mKind) {
        case Kind::INT:
        case Kind::LONG: return AppendText(text, value.mLong);
        case Kind::FLOAT: return AppendText(text, value.mFloat);
        default: text += value.Text();
    }
}

std::string_view KindName(Kind kind) {
    static constexpr std::string_view NAMES[] = {
        "nothing", "an int", "a long", "a float", "a text", "a text", "a node"};
    return NAMES[static_cast<size_t>(kind)];
}

}  // namespace qd
