/*
 * Maps log levels to the console's three kinds of message; remote errors become problems that
 * carry a mark and their key.
 */
#include "Lib/Core/Logging/Targets/ConsoleLogTarget.h"
#include <fmt/format.h>

namespace qd {

void ConsoleLogTarget::LogMessage(Log::LogLevels level, std::string_view line) {
    if (level >= Log::ERROR) Console::Problem(line);
    else if (level == Log::WARN) Console::Warning(line);
    else Console::Info(line);
}

void ConsoleLogTarget::LogRemote(std::string_view key, std::string_view text) {
    Console::Problem(fmt::format("[REMOTE] [{}] {}", key, text));
}

}  // namespace qd
