#pragma once
#include <string>
#include <string_view>

namespace qd {

// To the end of a file that is there. One that can't take all of them stays as it was; a cut may leave a part of them.
[[nodiscard]] bool AppendToFile(const std::string& path, std::string_view bytes, std::string* problem = nullptr);

}  // namespace qd
