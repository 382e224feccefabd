#pragma once
#include <string>
#include <string_view>

namespace qd {

std::string ToBase64(std::string_view bytes);
// False when the whole text isn't Base64; then `bytes` is as it was.
[[nodiscard]] bool FromBase64(std::string_view text, std::string& bytes);

}  // namespace qd
