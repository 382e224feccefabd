#pragma once
#include <string>
#include <string_view>

namespace qd::XorEncryption {

// Scrambles a text with the `ENCRYPTION_KEY` of `Config`, or restores a scrambled one. This isn't safe enough for
// secrets. Without a key the text doesn't change.
std::string Process(std::string_view input);

}  // namespace qd::XorEncryption
