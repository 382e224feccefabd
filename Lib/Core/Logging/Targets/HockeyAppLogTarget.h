#pragma once
#include "Lib/Core/Logger.h"

namespace qd {

struct BugReport;

// Keeps the last lines of the log, and sends the first errors of a run with them to the developers: to the crash-report
// service and to analytics. An application without a bundle id sends and remembers nothing.
class HockeyAppLogTarget : public ZelObject, public ILogTarget {
public:
    void LogMessage(Log::LogLevels level, std::string_view line) override;
    void LogRemote(std::string_view key, std::string_view text) override;
    void RemoteGameError(
        std::string_view key, std::string_view text, std::string_view stack, const std::exception* error) override;

    // The newest line comes first. From any thread.
    static std::string GetRecentLog();
    static std::string GetRecentLogShort(size_t numLines = 20);
    static std::string GetPreviousErrors();
    inline static std::string LastErrorDetail;  // main thread

    struct HockeyAppAppInfo {  // how the crash-report service knows the application
        std::string AppVersion, BundleID, AppID;
        std::string AppCenterSecret() const;  // empty unless the id has 32 digits
        bool IsValid() const { return !BundleID.empty(); }
    };
    static HockeyAppAppInfo GetAppInfo();

    static void UploadBugReport(BugReport& bug);  // main thread
};

}  // namespace qd
