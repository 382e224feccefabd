#pragma once
#include <string>
#include <string_view>

namespace qd {

// Adds bytes to the end of a file, if `size` is the file's size. If it isn't, or if the disk is full, the file stays as
// it is and the function returns false. After a power cut, the file may end with only a part of the bytes.
[[nodiscard]] bool AppendToFile(const std::string& path, size_t size, std::string_view bytes);

}  // namespace qd
