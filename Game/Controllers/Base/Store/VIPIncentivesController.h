#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/ActivityDiscounts.h"

namespace qd {

// The ranks of players who often come to the coin store, and the discounts on time that they bring. "table" has all
// ranks, "active" their names, and "current" leads to the player's own. A rank may be lent for a time: "isLent", which
// ends in "timer". "hasNewModule" is 1 once a rank has brought a building, until the player has been told.
class VIPIncentivesController : public BaseObjectController {
public:
    static constexpr std::string_view COST_MODIFIER_TYPE = "VIPIncentives";
    void Init() override;
    void Dispose() override;
    bool Dispatch(Tokens line) override { return LINES.Dispatch(*this, line) || BaseObjectController::Dispatch(line); }
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    // asks for all ranks, which then stand under "rows" with what each one brings, new things first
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
    bool mHasNewRank = false, mIsOn = false;  // `mIsOn`: the server has ranks
};

}  // namespace qd
