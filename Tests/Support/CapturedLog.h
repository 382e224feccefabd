#pragma once
#include "Lib/Core/Logger.h"

namespace qd {

// Collects everything that is logged while this object exists. Messages look like "[ERROR] [Class] text", without the
// time. Reports look like "key: text", without the call stack. No other log gets them. Failed assertions are reported
// again, even if they were reported before.
class CapturedLog {
public:
    CapturedLog() {
        Log::ClearAllTargets();
        Log::SetTimestampIncluded(false);
        DebugUtils::NumRemotelyLoggedAsserts = 0;
        Log::AddTarget(mTarget);
    }
    ~CapturedLog() { Log::ClearAllTargets(); }
    CapturedLog(const CapturedLog&) = delete;

    std::string Lines() const { return mTarget->Lines; }  // one message on each line
    std::string Reports() const { return mTarget->Reports; }
    void Clear() {
        mTarget->Lines.clear();
        mTarget->Reports.clear();
    }
private:
    struct Target : ZelObject, ILogTarget {
        static void Add(std::string& to, std::string_view text) {
            (to += text.substr(0, std::min(text.find("\nCallstack:\n"), text.find("Internal stack: ")))) += '\n';
        }
        void LogMessage(Log::LogLevels, std::string_view line) override { Add(Lines, line); }
        void LogRemote(std::string_view key, std::string_view text) override {
            (Reports += key) += ": ";
            Add(Reports, text);
        }
        std::string Lines, Reports;
    };
    Ref<Target> mTarget = New<Target>();
};

}  // namespace qd
