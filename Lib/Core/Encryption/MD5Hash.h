#pragma once
#include <string>
#include <string_view>

namespace qd::MD5Hash {

// The digest of a text in small letters. An empty text has none: it is reported, and the answer is empty.
std::string Hash(std::string_view input);

}  // namespace qd::MD5Hash
