#include "Game/Controllers/Base/TimedMissionController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MissionsController.h"

namespace qd {

const LineTable<TimedMissionController> TimedMissionController::EVENTS(
    {
        // the mission is new
        {decltype(EVENTS)::On<&TimedMissionController::ShowNewTimedMissionNotification>("tmis")},
    },
    2);

void TimedMissionController::Init() {
    BaseObjectController::Init();
    mTimer.Stop();  // shows 0 until the server has sent the mission's time
}

bool TimedMissionController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

void TimedMissionController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    int seconds = 0;
    const bool isKnown = name == "mission" || name == "oneOff" || (name == "remaining" && value.Read(seconds));
    if (IsDisposed() || !isKnown) return;
    if (name == "remaining" && seconds < 1) return OnTimeUp();
    if (name == "remaining") mTimer.Start(seconds, 0, Call::Make<&TimedMissionController::OnTimeUp>(this));
    if (auto* missions = Controller()->FindFirstObj<MissionsController>()) missions->InformMissionChanged();
}

void TimedMissionController::ShowNewTimedMissionNotification() const {
    const auto* missions = Controller()->FindFirstObj<MissionsController>();
    const Context* mission = missions ? missions->Mission(MissionId()) : nullptr;
    if (mission && mission->GetValueOrElse("state", "") == "visible"
        && Node().GetValueOrElse("type.type", "") == "DailyMission")
        Controller()->OnDailyMission.Raise(MissionId());
}

void TimedMissionController::OnTimeUp() {
    const Ref<BaseController> base = Controller();
    base->OnDailyMission.Raise("");
    Dispose();
    if (auto* missions = base->FindFirstObj<MissionsController>()) missions->InformMissionChanged();
}

}  // namespace qd
