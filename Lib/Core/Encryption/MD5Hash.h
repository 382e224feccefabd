#pragma once
#include <string>
#include <string_view>

namespace qd::MD5Hash {

// The MD5 digest of a text, in small letters. For an empty text an error is reported, and the result is empty.
std::string Hash(std::string_view input);

}  // namespace qd::MD5Hash
