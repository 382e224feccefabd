/*
 * Writes log lines to a file that stays open as long as the target exists. If it couldn't be
 * opened, messages are dropped silently.
 */
#include "Lib/Core/Logging/Targets/FileLogTarget.h"
#include <fmt/format.h>

namespace qd {

FileLogTarget::FileLogTarget(const std::string& path) : mFile(std::fopen(path.c_str(), "w"), std::fclose) {
    if (mFile) std::setvbuf(mFile.get(), nullptr, _IOLBF, 4096);
}

void FileLogTarget::LogMessage(Log::LogLevels, std::string_view line) {
    if (!mFile) return;
    // The lock spans both writes, so no other thread's text gets between a line and its line
    // break.
    flockfile(mFile.get());  // the engine's console may write to this file, too
    std::fwrite(line.data(), 1, line.size(), mFile.get());
    std::fputc('\n', mFile.get());
    funlockfile(mFile.get());
}

void FileLogTarget::LogRemote(std::string_view key, std::string_view text) {
    LogMessage(Log::ERROR, fmt::format("[REMOTE] [{}] {}", key, text));
}

}  // namespace qd
