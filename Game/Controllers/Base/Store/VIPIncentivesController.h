#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/ActivityDiscounts.h"

namespace qd {

// The ranks of players who often buy coins. Each rank makes some work in the base shorter. "table" has a node for each
// rank, "active" lists the keys of these nodes, and "current" links to the player's own rank. The server may give the
// player a rank for a limited time: "isLent" is then 1, and "timer" counts down. "hasNewModule" is 1 if a new rank has
// brought a building and the player hasn't been told yet.
class VIPIncentivesController : public BaseObjectController {
public:
    static constexpr std::string_view COST_MODIFIER_TYPE = "VIPIncentives";
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line); }
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    // Asks for the list of all ranks. The server's answer is written to "rows", with everything that each rank brings,
    // new things first.
    void RequestList();
private:
    void ResponseOnList(LineSubject);
    void ResponseOnNewRank(LineSubject);
    void ResponseOnModifiers(LineSubject) { ApplyLater(); }
    void ResponseOnNewModule(LineSubject) { Node().SetItem("hasNewModule", 1); }
    void ResponseOnLent(LineSubject, SkippedToken, float completed, float seconds);
    void EndLent();
    void FollowFlag();
    void ShowRanks();
    void ApplyLater();
    static void NameRank(Context& rank);
    void ApplyCurrent();
    static const LineTable<VIPIncentivesController> LINES, EVENTS;
    ActivityDiscounts mDiscounts{COST_MODIFIER_TYPE};
    Countdown mLater{*this}, mLent{*this, "timer"};
    bool mHasNewRank = false, mIsOn = false;  // `mIsOn`: the server has the ranks switched on
};

}  // namespace qd
