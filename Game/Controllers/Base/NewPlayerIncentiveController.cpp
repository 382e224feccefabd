#include "Game/Controllers/Base/NewPlayerIncentiveController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Utils/GameContextUtils.h"

namespace qd {

const LineTable<NewPlayerIncentiveController> NewPlayerIncentiveController::EVENTS(
    {
        // whether the player gets the discounts, 1 or 0
        {decltype(EVENTS)::On<&NewPlayerIncentiveController::ResponseOnModifiers>("fsp")},
    },
    2);

void NewPlayerIncentiveController::Init() {
    BaseObjectController::Init();
    // The server may send this value as a text or as a number. It begins as a text, which can hold both, since the type
    // of a value in the data tree never changes.
    Node().SetItem("enabled", "");
}

bool NewPlayerIncentiveController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void NewPlayerIncentiveController::ResponseOnModifiers(LineSubject, std::string_view isGranted) {
    if (isGranted == "1") InitModifiers();
}

void NewPlayerIncentiveController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (!mHasBegun) return;
    int number = 0;
    if (name == "enabled") return value.Read(number) && number == 1 ? InitModifiers() : EndPeriod();
    if (name != "inc.timer") return;
    if (value.Read(number) && number < 1) return EndPeriod();
    StartPeriod();
}

void NewPlayerIncentiveController::InitModifiers() {
    EndPeriod();
    if (!mIncentives.Apply(FullContextStr() + ".inc")) return;
    StartPeriod();
    mHasBegun = true;
}

void NewPlayerIncentiveController::StartPeriod() {
    double milliseconds = 0;
    (void)FromText(Node().GetValueOrElse("inc.timer", std::string_view()), milliseconds);
    mTimer.Start(milliseconds / 1000, 0, Call::Make<&NewPlayerIncentiveController::EndPeriod>(this));
    Controller()->OnTriggerNewPlayerIncentiveNotification.Raise(*this);
}

void NewPlayerIncentiveController::EndPeriod() {
    mTimer.End();
    mIncentives.End();
    HUDNotificationManager::EndNotices(COST_MODIFIER_TYPE);
}

}  // namespace qd
