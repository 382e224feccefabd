#pragma once
#include "Platform/Base/Base64.h"
#include <stdexcept>

namespace qd::Encode {

// Servers send texts of players as "@" and Base64. This decodes them, and returns other texts as they are. Throws if
// the text after the "@" isn't Base64.
inline std::string UTF8IfAt(std::string_view s) {
    std::string text(s);
    if (s.starts_with('@') && !FromBase64(s.substr(1), text)) throw std::invalid_argument("This isn't Base64.");
    return text;
}

}  // namespace qd::Encode
