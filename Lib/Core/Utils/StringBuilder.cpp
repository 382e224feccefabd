/*
 * Supplies one reusable text buffer, and appends scene paths and hexadecimal digits to the builder
 * that is passed in.
 */
#include "Lib/Core/Utils/StringBuilder.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

std::string& StringUtil::EmptyStringBuilder() {
    constexpr size_t FIRST_CAPACITY = 4096, LARGEST_KEPT = 65536;
    static std::string builder;
    builder.clear();
    // The text must be empty by now, since shrinking keeps enough room for the contents.
    if (builder.capacity() > LARGEST_KEPT) builder.shrink_to_fit();
    builder.reserve(FIRST_CAPACITY);
    return builder;
}

void AppendHierarchy(std::string& builder, const SceneObject* object, char separator) {
    builder += object ? object->Path(separator) : "null";
}

void AppendByteArrayAsHex(std::string& builder, std::string_view bytes) {
    for (const unsigned char byte : bytes) (builder += "0123456789abcdef"[byte >> 4]) += "0123456789abcdef"[byte & 15];
}

}  // namespace qd
