#pragma once
#include <string>
#include <string_view>

namespace qd {

std::string ToBase64(std::string_view bytes);
// Returns false if the text isn't Base64 as a whole; `bytes` is then unchanged.
[[nodiscard]] bool FromBase64(std::string_view text, std::string& bytes);

}  // namespace qd
