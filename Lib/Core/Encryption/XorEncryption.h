#pragma once
#include <string>
#include <string_view>

namespace qd::XorEncryption {

// Scrambles a text with the configuration's `ENCRYPTION_KEY`, or gives a scrambled one back. It hides nothing from
// anybody who looks: configuration files are written so. Without a key the text stays as it is.
std::string Process(std::string_view input);

}  // namespace qd::XorEncryption
