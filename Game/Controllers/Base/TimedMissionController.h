#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// The limited time in which the player can do a mission. "timer" counts it down. This object is removed at the end.
class TimedMissionController : public BaseObjectController {
public:
    void Init() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(std::string_view name, const Value& value) override;
    void OnInitialBaseDataLoaded() override { ShowNewTimedMissionNotification(); }
    std::string MissionId() const { return Node().GetValueOrElse("mission", ""); }
    bool IsOneOff() const { return Node().GetValueOrElse("oneOff", 0) != 0; }
    int TimeRemaining() const { return static_cast<int>(mTimer.Remaining()); }  // seconds
private:
    static const LineTable<TimedMissionController> EVENTS;
    void ShowNewTimedMissionNotification() const;
    void OnTimeUp();
    Countdown mTimer{*this, "timer"};
};

}  // namespace qd
