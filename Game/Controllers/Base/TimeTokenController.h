#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// A time token is an item that makes construction, research or a repair end earlier. Some tokens can be used only for a
// limited time. "timer" then counts down this time.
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
