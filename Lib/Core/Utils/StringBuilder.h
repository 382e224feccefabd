#pragma once
#include "Platform/Base/Text.h"

namespace qd {

class SceneObject;

namespace StringUtil {
// Returns an empty text that all callers share, which avoids allocating memory. Don't call other functions while you
// use it, since they may use it, too. Main thread.
std::string& EmptyStringBuilder();
}  // namespace StringUtil

void AppendSquareBrackets(std::string& builder, const auto& value) {
    AppendText(builder += '[', value);
    builder += ']';
}
void AppendRootBrackets(std::string& builder, const auto& value) {
    AppendText(builder += "[/", value);
    builder += ']';
}

// Returns the whole text, and cuts the builder to its first `length` bytes.
inline std::string ToStringAndReset(std::string& builder, size_t length = 0) {
    std::string text = builder;
    builder.resize(length);
    return text;
}
std::string AppendAndReset(std::string& builder, const auto& value, size_t length = 0) {
    AppendText(builder, value);
    return ToStringAndReset(builder, length);
}

void AppendEnumerable(std::string& builder, const auto& items, std::string_view separator, const auto& transform) {
    bool isFirst = true;
    for (const auto& item : items) {
        if (!std::exchange(isFirst, false)) builder += separator;
        transform(builder, item);
    }
}
void AppendEnumerable(std::string& builder, const auto& items, std::string_view separator = ", ") {
    AppendEnumerable(builder, items, separator, [](std::string& text, const auto& item) { AppendText(text, item); });
}

// such as "Root/Dialog/Button"
void AppendHierarchy(std::string& builder, const SceneObject* object, char separator = '/');
void AppendByteArrayAsHex(std::string& builder, std::string_view bytes);

}  // namespace qd
