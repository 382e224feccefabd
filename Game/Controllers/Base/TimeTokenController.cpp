#include "Game/Controllers/Base/TimeTokenController.h"
#include "Game/Controllers/Base/BaseController.h"

namespace qd {

const LineTable<TimeTokenController> TimeTokenController::EVENTS(
    {
        {decltype(EVENTS)::On<&TimeTokenController::ResponseOnTimes>("ttt")},  // the time until the token is worthless
        {decltype(EVENTS)::On<&TimeTokenController::Dispose>("d")},
    },
    2);

void TimeTokenController::Init() {
    BaseObjectController::Init();
    mTimer.Stop();
    if (const Ref<BaseController> base = Controller()) base->OnTimeTokenCreated.Raise(Id());
}

void TimeTokenController::ResponseOnTimes(SkippedToken, SkippedToken, double seconds) {
    if (seconds > 0) mTimer.Start(seconds, 0, nullptr);
}

void TimeTokenController::Dispose() {
    if (IsDisposed()) return;
    const Ref<BaseController> base = Controller();
    BaseObjectController::Dispose();
    if (base) base->OnTimeTokenDestroyed.Raise(Id());
}

}  // namespace qd
