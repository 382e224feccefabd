#pragma once
#include "Platform/Base/Base64.h"
#include <stdexcept>

namespace qd::Encode {

// Decodes a text of a player, which servers send as "@" and Base64. Returns other texts as they are. Throws if the text
// after the "@" isn't Base64.
inline std::string UTF8IfAt(std::string_view s) {
    std::string text(s);
    if (s.starts_with('@') && !FromBase64(s.substr(1), text)) throw std::invalid_argument("This isn't Base64.");
    return text;
}

}  // namespace qd::Encode
