#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/ActivityDiscounts.h"

namespace qd {

// Discounts and shorter times for a new player. The server lists them under "inc.mods". They apply until "timer" ends.
class NewPlayerIncentiveController : public BaseObjectController {
public:
    static constexpr std::string_view COST_MODIFIER_TYPE = "NewPlayerIncentive";
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
private:
    void ResponseOnModifiers(LineSubject, std::string_view isGranted);
    void InitModifiers();
    void StartPeriod();
    void EndPeriod();
    static const LineTable<NewPlayerIncentiveController> EVENTS;
    Countdown mTimer{*this, "timer"};
    ActivityDiscounts mIncentives{COST_MODIFIER_TYPE};
    bool mHasBegun = false;  // whether the first list has come; values that come before it change nothing
};

}  // namespace qd
