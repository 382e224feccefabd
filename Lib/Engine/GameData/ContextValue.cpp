#include "Lib/Engine/GameData/ContextNode.h"

namespace qd {

using Kind = ContextValue::Kind;

bool ContextValue::Convert(int& value) const {
    value = 0;
    double number = 0;
    switch (GetKind()) {
        case Kind::INT:
        case Kind::LONG: value = static_cast<int>(Long()); return true;
        case Kind::FLOAT: value = ToInt(Float()); return true;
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
#ifndef QD_RELEASE
    if (GetKind() == Kind::INT)
        ContextNode::log.Warn("An int was asked for as a long, which gives nothing: use an int as fallback");
#endif
    value = GetKind() == Kind::LONG ? Long() : 0;
    return GetKind() == Kind::LONG;
}

bool ContextValue::Convert(float& value) const {
    value = 0;
    switch (GetKind()) {
        case Kind::INT:
        case Kind::LONG: value = static_cast<float>(Long()); return true;
        case Kind::FLOAT: value = Float(); return true;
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
    return *this && !Node();
}

bool ContextValue::IsSame(const ContextValue& other) const {
    return IsText() ? Text() == other.Text() : GetKind() == Kind::FLOAT && Float() == other.Float();
}

void AppendText(std::string& text, ContextValue value) {
    switch (value.GetKind()) {
        case Kind::INT:
        case Kind::LONG: return AppendText(text, value.Long());
        case Kind::FLOAT: return AppendText(text, value.Float());
        default: text += value.Text();
    }
}

std::string_view KindName(Kind kind) {
    static constexpr std::string_view NAMES[] = {
        "nothing", "an int", "a long", "a float", "a text", "a text", "a node"};
    return NAMES[static_cast<size_t>(kind)];
}

}  // namespace qd
