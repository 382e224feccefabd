#pragma once
#include <string>
#include <string_view>

namespace qd {

// Adds bytes to the end of a file whose size is `size`. If the file has another size, doesn't exist or can't take all
// bytes, it stays as it is and the function returns false. After a power cut, the file may have only a part of the
// bytes.
[[nodiscard]] bool AppendToFile(const std::string& path, size_t size, std::string_view bytes);

}  // namespace qd
