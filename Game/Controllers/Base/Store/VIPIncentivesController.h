#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/ActivityDiscounts.h"

namespace qd {

// Ranks of those who often come to the coin store, and what goes faster for them. "table" has all of them, "active"
// their names, and "current" leads to the player's own.
class VIPIncentivesController : public BaseObjectController {
public:
    static constexpr std::string_view COST_MODIFIER_TYPE = "VIPIncentives";
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    void RequestList();  // then all ranks stand under "rows", with what each one brings: new things first
private:
    void ResponseOnList(LineSubject);
    void ResponseOnNewRank(LineSubject);
    void ResponseOnModifiers(LineSubject) { ApplyLater(); }
    void ShowRanks();
    void ApplyLater();
    void ApplyCurrent();
    static const LineTable<VIPIncentivesController> EVENTS;
    ActivityDiscounts mDiscounts{COST_MODIFIER_TYPE};
    Countdown mLater{*this};
    bool mHasNewRank = false;
};

}  // namespace qd
