#pragma once
#include "Lib/Core/Logger.h"
#include "Tests/EndToEnd/GameRun.h"
#include <map>
#include <mutex>
#include <set>
#include <vector>

namespace qd {

// Collects faults that no player should be able to cause: errors in the log, and orders that are sent twice. Each kind
// is noted once, on a line of its own.
class PlayFaults : public ZelObject, public ILogTarget {
public:
    explicit PlayFaults(GameRun& game) : mGame(game) {}
    void Look();  // must be called before each press, and about once a second
    void BeginPress() { mPresses.push_back(Clock::Seconds()); }
    bool IsTelling = false;
    // whether connections or the server have failed on purpose, so that errors in the log are expected
    bool IsDisturbed = false;
    void Note(const std::string& what);
    std::string Text() const;
    void LogMessage(Log::LogLevels level, std::string_view line) override;
    void LogRemote(std::string_view key, std::string_view text) override;
private:
    bool IsExpected(std::string_view text) const;
    void LookAtOrder(std::string_view order);

    GameRun& mGame;
    std::map<std::string, double> mOrders;  // the last `Look` before each order was last received
    std::vector<double> mPresses;           // times
    double mLookedAt = 0;                   // when `Look` was last called
    bool mHasSlept = false;
    mutable std::mutex mLock;  // protects the list, since any thread may log
    std::set<std::string> mKinds;
    std::string mText;
};

}  // namespace qd
