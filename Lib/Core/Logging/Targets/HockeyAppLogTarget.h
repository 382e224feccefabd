#pragma once
#include "Lib/Core/Logger.h"

namespace qd {

struct BugReport;

// Keeps the last lines of the log. Sends the first errors of a run, together with these lines, to the service for crash
// reports and to analytics. Without a bundle id it does nothing.
class HockeyAppLogTarget : public ZelObject, public ILogTarget {
public:
    void LogMessage(Log::LogLevels level, std::string_view line) override;
    void LogRemote(std::string_view key, std::string_view text) override;
    void RemoteGameError(
        std::string_view key, std::string_view text, std::string_view stack, const std::exception* error) override;

    // These functions return texts that begin with the newest line. Any thread may call them.
    static std::string GetRecentLog();
    static std::string GetRecentLogShort(size_t numLines = 20);
    static std::string GetPreviousErrors();
    inline static std::string LastErrorDetail;

    struct HockeyAppAppInfo {  // how the client identifies itself to the crash-report service
        std::string AppVersion, BundleID, AppID;
        std::string AppCenterSecret() const;  // empty if the id doesn't have 32 characters
        bool IsValid() const { return !BundleID.empty(); }
    };
    static HockeyAppAppInfo GetAppInfo();

    static void UploadBugReport(BugReport& bug);
};

}  // namespace qd
