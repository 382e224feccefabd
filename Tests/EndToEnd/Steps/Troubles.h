#pragma once
#include "Lib/Core/Logger.h"
#include "Tests/EndToEnd/GameRun.h"
#include <map>
#include <mutex>
#include <set>
#include <vector>

namespace qd {

// What nobody who plays should cause, however hastily: errors in the log, and orders that reach a server twice. Each
// kind once, a line each.
class Troubles : public ZelObject, public ILogTarget {
public:
    explicit Troubles(GameRun& game) : mGame(game) {}
    void Look();  // about once a second
    void BeginPress() { mPresses.push_back(Clock::Seconds()); }
    bool IsTelling = false;
    bool IsDisturbed = false;  // connections or the server have failed, and the log may say so
    void Note(const std::string& what);
    std::string Text() const;
    void LogMessage(Log::LogLevels level, std::string_view line) override;
    void LogRemote(std::string_view key, std::string_view text) override;
private:
    bool IsExpected(std::string_view text) const;
    void LookAtOrder(std::string_view order);

    GameRun& mGame;
    std::map<std::string, double> mOrders;  // when they were heard last
    std::vector<double> mPresses;           // when
    double mLookedAt = 0;
    bool mHasSlept = false;
    mutable std::mutex mLock;  // any thread may log
    std::set<std::string> mKinds;
    std::string mText;
};

}  // namespace qd
