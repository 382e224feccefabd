#include "Game/Session/LineRouter.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Session/PlayerMaps.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ViewSwitcher.h"
#include "Platform/Base/MainThread.h"

namespace qd {

const LineTable<LineRouter> LineRouter::LINES{
    {decltype(LINES)::On<&LineRouter::ResponseOnEvent>("v")},
    {decltype(LINES)::On<&LineRouter::ResponseOnPersistentEvent>("vp")},
    {decltype(LINES)::On<&LineRouter::ResponseOnInitialEventsSent>("vx")},
    {decltype(LINES)::On<&LineRouter::ResponseOnIsTutorial>("ista")},
    {decltype(LINES)::On<&LineRouter::SetHomePlanet>("mid")},
};

std::span<const WaitingLine> LineRouter::Waiting() {
    using enum WaitingLine::Then;
    static constexpr WaitingLine WAITING[] = {
        {"lbrd", ENDS, "leaderboards"}, {"lbqi", ENDS, "leaderboards"}, {"rnc", ENDS, "the name dialog"}, {"lb", ENDS, "maps"},
        {"lg", ENDS, "battle results"}, {"pg", ENDS, "battle results"}, {"mlg", ENDS, "battle results"}, {"esd", GOES_ON, "event sectors"},
        {"ccwu", ENDS, "private messages"},
    };
    return WAITING;
}

void LineRouter::Dispatch(Tokens line) {
    if (line.empty() || LINES.Dispatch(*this, line)) return;
    const auto waiting = std::ranges::find(Waiting(), line[0], &WaitingLine::Code);
    if (waiting == Waiting().end() || waiting->Does == WaitingLine::Then::GOES_ON) PassOn(line);
}
void LineRouter::PassOn(Tokens line) {
    const Ref<BaseController> base = mRootView.Base();
    if (base && base->DispatchBase(line)) return;
    if (const Ref<CommonView> view = mRootView.Views().CurrentView()) view->DispatchBase(line);
}

bool LineRouter::ResponseOnIsTutorial(std::string_view isTutorial) { return mRootView.SetTutorialState(isTutorial == "1" ? TutorialStateType::Active : TutorialStateType::Inactive), false; }
bool LineRouter::SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look) {
    mRootView.Maps().SetHomePlanet(planet, x, y, width, height, look);
    return false;
}

// ---- Events that the server keeps until we have said that they arrived ----

// "vp,ID,TIME,|,SUBJECT,CODE,..."
void LineRouter::ResponseOnPersistentEvent(Tokens line) {
    const auto bar = std::ranges::find(line, "|");
    const size_t length = bar == line.end() ? 0 : static_cast<size_t>(bar - line.begin());
    std::vector<std::string_view> event(line.begin() + static_cast<std::ptrdiff_t>(length), line.end());
    event[0] = "v";
    const Tokens persistent = line.first(length);
    if (mRootView.Base()->InitialDataLoaded() && mPendingNotifications.empty()) OnPersistentNotification.Raise(persistent, event);
    else mPendingNotifications.push_back({{persistent.begin(), persistent.end()}, {event.begin(), event.end()}});

    if (!mInitialPersistentEventsReceived) return;      // until then it is history
    if (!std::exchange(mIsConfirming, true))
        MainThread::Post([self = WeakRef(this)] { if (const Ref<LineRouter> router = self.Hold(); router && !router->IsDisposed()) router->Confirm(); });
    if (!mEvents.Dispatch(event)) PassOn(event);
}
void LineRouter::ResponseOnInitialEventsSent() {
    mInitialPersistentEventsReceived = true;
    Confirm();
}
void LineRouter::Confirm() {
    mIsConfirming = false;
    const Ref<BaseController> base = mRootView.Base();
    if (base && base->BaseComms()) base->BaseComms()->ConfirmEventsReceived();
}
void LineRouter::ProcessPendingFeedCalls() {
    for (size_t i = 0; i < mPendingNotifications.size(); ++i) {        // more may come meanwhile
        const Notification notification = mPendingNotifications[i];
        const std::vector<std::string_view> persistent(notification.PersistentLine.begin(), notification.PersistentLine.end());
        const std::vector<std::string_view> event(notification.EventLine.begin(), notification.EventLine.end());
        OnPersistentNotification.Raise(persistent, event);
    }
    mPendingNotifications.clear();
}

}  // namespace qd
