#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// An event of the base with its times: it is announced, begins, ends, and some time later its shop closes. Then it
// goes. `BaseEvents` tells of each step.
class TimedEncounter : public BaseObjectController {
    using Text = std::string_view;
public:
    enum class NotificationType { None, Persistent, Closable };

    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override {
        return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
    }
    void OnPropertySet(Text name, const Value& value) override;

    bool EventAnnounced() const { return !mAnnounceTimer.IsRunning(); }
    bool EventStarted() const { return !mStartTimer.IsRunning(); }
    bool EventCompleted() const { return !mEventTimer.IsRunning(); }
    bool ShopClosed() const { return !mShopCloseTimer.IsRunning(); }
    bool IsActive() const { return EventStarted() && !ShopClosed(); }
    bool IsEventInRunningState() const { return EventStarted() && !EventCompleted(); }
    bool IsEventInClosingState() const { return EventStarted() && EventCompleted() && !ShopClosed(); }
    std::string CategoryId() const { return Node().GetValueOrElse("catId", ""); }
    NotificationType CurrentNotifType() const { return mNotifType; }
    void MarkRead();
protected:
    virtual void OnEventTimesUpdated() {}
private:
    static const LineTable<TimedEncounter> EVENTS;
    void ResponseOnEventTimes(
        LineSubject, double start, SkippedToken, double end, double shopClose, double announce, double notifDisplay);
    void ResponseOnLockRelocate(LineSubject, double seconds);
    void ResponseOnLockAlliance(LineSubject, double seconds);
    void ResponseOnEventReady(LineSubject);
    void OnStart(bool isHeard);
    void OnEnd(bool isHeard);
    void OnShopClose();
    void Lock(Text key) { Node().SetItem(key, 1); }
    void TellOfNotifType(bool mayBeDismissed);
    Countdown mShopCloseTimer{*this, "shopCloseTimer"}, mEventTimer{*this, "eventTimer"},
        mStartTimer{*this, "eventStartTimer"}, mAnnounceTimer{*this, "eventAnnounceTimer"},
        mLockRelocateTimer{*this, "lockRelocateTimer"}, mLockAllianceTimer{*this, "lockAllianceTimer"};
    NotificationType mNotifType = NotificationType::None;
};

}  // namespace qd
