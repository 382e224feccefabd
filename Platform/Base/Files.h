// Whole files; any thread. Where something fails, `problem` names the file and the system's reason.
#pragma once
#include <string>
#include <string_view>

namespace qd {

[[nodiscard]] bool ReadFile(const std::string& path, std::string& bytes, std::string* problem = nullptr);
// Makes missing folders. The new bytes take the old ones' place at once, so a power cut or a full disk leaves the old
// file.
[[nodiscard]] bool WriteFile(const std::string& path, std::string_view bytes, std::string* problem = nullptr);

}  // namespace qd
