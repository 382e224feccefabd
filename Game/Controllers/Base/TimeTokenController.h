#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// A time token: an item that shortens the work of a building. "timer" shows how much time is left to use it, if this is
// limited.
class TimeTokenController : public BaseObjectController {
public:
    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
private:
    static const LineTable<TimeTokenController> EVENTS;
    void ResponseOnTimes(SkippedToken, SkippedToken, double seconds);
    Countdown mTimer{*this, "timer"};
};

}  // namespace qd
