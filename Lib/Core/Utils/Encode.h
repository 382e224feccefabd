#pragma once
#include "Platform/Base/Base64.h"
#include <stdexcept>

namespace qd::Encode {

// Texts of players travel as "@" and Base64; anything else is as it stands. Throws when what follows the "@" isn't
// Base64.
inline std::string UTF8IfAt(std::string_view s) {
    std::string text(s);
    if (s.starts_with('@') && !FromBase64(s.substr(1), text)) throw std::invalid_argument("This isn't Base64.");
    return text;
}

}  // namespace qd::Encode
