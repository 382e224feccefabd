#pragma once
#include "Lib/Core/Logger.h"
#include <cstdio>

namespace qd {

// Writes the log to a file, which is emptied when the client starts. Each line is written at once, so that none is lost
// in a crash.
class FileLogTarget : public ZelObject, public ILogTarget {
public:
    explicit FileLogTarget(const std::string& path);
    bool IsOpen() const { return mFile != nullptr; }
    void LogMessage(Log::LogLevels level, std::string_view line) override;
    void LogRemote(std::string_view key, std::string_view text) override;
private:
    std::unique_ptr<FILE, int (*)(FILE*)> mFile;
};

}  // namespace qd
