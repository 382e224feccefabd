#pragma once
#include "Lib/Core/Logger.h"

namespace qd {

// Collects what is logged while it lives, as "[ERROR] [Class] text" without the time, and reports as "key: text"
// without the call stack. The only target meanwhile; broken promises are counted anew.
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

    std::string Lines() const { return mTarget->Lines; }  // one a row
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
