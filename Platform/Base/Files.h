// Reads and writes whole files, on any thread. On failure, `problem` gets the file's name and the system's reason.
#pragma once
#include <string>
#include <string_view>

namespace qd {

[[nodiscard]] bool ReadFile(const std::string& path, std::string& bytes, std::string* problem = nullptr);
// Creates missing folders. The new file replaces the old one in a single step: if the disk is full or the power fails,
// the old file is still there.
[[nodiscard]] bool WriteFile(const std::string& path, std::string_view bytes, std::string* problem = nullptr);

}  // namespace qd
