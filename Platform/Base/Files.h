// Reads and writes whole files, on any thread. If something fails, `problem` names the file and the system's reason.
#pragma once
#include <string>
#include <string_view>

namespace qd {

[[nodiscard]] bool ReadFile(const std::string& path, std::string& bytes, std::string* problem = nullptr);
// Makes missing folders. The new file replaces the old one in a single step, so after a power cut or with a full disk
// the old file is still there.
[[nodiscard]] bool WriteFile(const std::string& path, std::string_view bytes, std::string* problem = nullptr);

}  // namespace qd
