#pragma once
#include <string>
#include <string_view>

namespace qd {

// To the end of a file that is there and has this size. Any other one, and one that can't take all of them, stays as it
// was: false. A cut may leave a part of them.
[[nodiscard]] bool AppendToFile(const std::string& path, size_t size, std::string_view bytes);

}  // namespace qd
