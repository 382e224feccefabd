#pragma once
#include "Lib/Core/Logger.h"

namespace qd {

// Writes the log to the engine's console. Don't use it together with the `CrashReporter`, which would take these lines
// for new errors.
class ConsoleLogTarget : public ZelObject, public ILogTarget {
public:
    void LogMessage(Log::LogLevels level, std::string_view line) override;
    void LogRemote(std::string_view key, std::string_view text) override;
};

}  // namespace qd
