#pragma once
#include <string>
#include <string_view>

namespace qd::XorEncryption {

// Scrambles a text with the configuration's `ENCRYPTION_KEY`, or restores a scrambled one. Configuration files have
// this form; it isn't safe enough for secrets. Without a key the text stays as it is.
std::string Process(std::string_view input);

}  // namespace qd::XorEncryption
