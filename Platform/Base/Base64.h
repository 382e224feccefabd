#pragma once
#include <string>
#include <string_view>

namespace qd {

std::string ToBase64(std::string_view bytes);
// Returns false and leaves `bytes` unchanged if the text isn't valid Base64.
[[nodiscard]] bool FromBase64(std::string_view text, std::string& bytes);

}  // namespace qd
