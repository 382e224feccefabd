#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"
#include "Game/Utils/Prices/IncentiveDiscounts.h"

namespace qd {

// Discounts and shorter waiting times for new players. They end after some time.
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
    IncentiveDiscounts mIncentives{COST_MODIFIER_TYPE};
    // True once the server has sent the first list. Before that, new values don't change the discounts.
    bool mHasBegun = false;
};

}  // namespace qd
