#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/ActivityDiscounts.h"

namespace qd {

// What a new player has cheaper or sooner for a while: the server lists it under "inc.mods", and "timer" runs as long.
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
    bool mHasBegun = false;  // values that come before the first list change nothing
};

}  // namespace qd
