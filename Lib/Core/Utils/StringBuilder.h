// Texts that are put together piece by piece. Main thread for the shared builder.
#pragma once
#include "Platform/Base/Text.h"

namespace qd {

class SceneObject;

namespace StringUtil {
// One shared builder, emptied by each call, for short texts that are copied or used up at once. Don't keep it while
// other functions are called: they may use it, too.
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

// Returns the whole text. The builder keeps its first `length` bytes, as a prefix for the next text.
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

void AppendHierarchy(std::string& builder, const SceneObject* object, char separator = '/');  // "Root/Dialog/Button"
void AppendByteArrayAsHex(std::string& builder, std::string_view bytes);

}  // namespace qd
