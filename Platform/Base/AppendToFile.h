#pragma once
#include <string>
#include <string_view>

namespace qd {

// Adds bytes to the end of a file that has this size. False: it has another one, isn't there, or can't take all of
// them, and stays as it was. A power cut may leave a part of them.
[[nodiscard]] bool AppendToFile(const std::string& path, size_t size, std::string_view bytes);

}  // namespace qd
