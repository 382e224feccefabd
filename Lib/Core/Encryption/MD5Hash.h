#pragma once
#include <string>
#include <string_view>

namespace qd::MD5Hash {

// Returns the MD5 digest as hexadecimal digits in lower case. An empty text is an error and gives an empty result.
std::string Hash(std::string_view input);

}  // namespace qd::MD5Hash
