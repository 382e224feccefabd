#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/IncentiveDiscounts.h"

namespace qd {

// The ranks of players who often buy coins. The data tree has these values at this object's path:
// - "table": the values of each rank
// - "active": the keys of those ranks in "table" that are in use
// - "current": a link to the player's own rank
// - "isLent": 1 if the player has the rank only for a limited time, which "timer" counts down
// - "hasNewModule": 1 if a new rank has brought a building and the player hasn't been told yet
class VIPIncentivesController : public BaseObjectController {
public:
    static constexpr std::string_view COST_MODIFIER_TYPE = "VIPIncentives";
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line); }
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    // Requests the list of all ranks and of everything that they bring. The answer goes to "rows" in the data tree.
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
    IncentiveDiscounts mDiscounts{COST_MODIFIER_TYPE};
    Countdown mLater{*this}, mLent{*this, "timer"};
    bool mHasNewRank = false, mIsOn = false;  // `mIsOn`: the server has the ranks switched on
};

}  // namespace qd
