#pragma once
#include <string>
#include <string_view>

namespace qd {

// Adds bytes to the end of a file that has this size. Returns false, and leaves the file as it was, when the file has
// another size, doesn't exist or can't take all bytes. After a power cut, a part of the bytes may be there.
[[nodiscard]] bool AppendToFile(const std::string& path, size_t size, std::string_view bytes);

}  // namespace qd
