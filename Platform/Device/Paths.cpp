#include "Platform/Device/Paths.h"
#include <cstdlib>
#include <filesystem>

namespace qd {

static std::string UserFolder(const char* variable, std::string_view belowHome, std::string_view program) {
    const char* folder = std::getenv(variable);
    if (folder && *folder == '/') return (std::filesystem::path(folder) / program).string();
    const char* home = std::getenv("HOME");
    return (std::filesystem::path(home && *home ? home : ".") / belowHome / program).string();
}

std::string Paths::UserData(std::string_view program) { return UserFolder("XDG_DATA_HOME", ".local/share", program); }

std::string Paths::UserCache(std::string_view program) { return UserFolder("XDG_CACHE_HOME", ".cache", program); }

std::string Paths::Program() {
    std::error_code ignored;
    return std::filesystem::read_symlink("/proc/self/exe", ignored).parent_path().string();
}

}  // namespace qd
