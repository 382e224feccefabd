#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"
#include "Game/Controllers/Countdown.h"

namespace qd {

// An event of the base and its times. An event is announced, begins and ends. Some time later its shop closes, and the
// event is removed. Points events, wars and campaigns override the functions that are called at each step. Such a
// function may dispose the event.
class TimedEncounter : public BaseObjectController {
    using Text = std::string_view;
public:
    enum class NotificationType { None, Persistent, Closable };

    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;
    void OnPropertySet(Text name, const Value& value) override;

    bool EventAnnounced() const { return !mAnnounceTimer.IsRunning(); }
    bool EventStarted() const { return !mStartTimer.IsRunning(); }
    bool EventCompleted() const { return !mEventTimer.IsRunning(); }
    bool ShopClosed() const { return !mShopCloseTimer.IsRunning(); }
    bool IsActive() const { return EventStarted() && !ShopClosed(); }
    bool IsEventInLeadInState() const { return !EventStarted(); }
    bool IsEventInRunningState() const { return EventStarted() && !EventCompleted(); }
    bool IsEventInClosingState() const { return EventStarted() && EventCompleted() && !ShopClosed(); }
    // Whether the event is over and the server has counted its final results, such as ranks.
    bool IsQueryDelayComplete() const { return EventCompleted() && !mQueryDelayTimer.IsRunning(); }
    virtual bool AwaitsResults() const { return EventCompleted() && !IsQueryDelayComplete(); }
    float EventAnnounceRemaining() const { return mAnnounceTimer.Remaining(); }
    float EventStartRemaining() const { return mStartTimer.Remaining(); }
    float EventRemaining() const { return mEventTimer.Remaining(); }
    float ShopCloseRemaining() const { return mShopCloseTimer.Remaining(); }
    float QueryDelayRemaining() const { return mQueryDelayTimer.Remaining(); }

    std::string CategoryId() const { return Node().GetValueOrElse("catId", ""); }
    int SchedulerId() const { return Node().GetValueOrElse("schId", -1); }
    std::string ActivityId() const { return CategoryId() + "-" + ToText(SchedulerId()); }
    bool IsReady() const { return mIsReady; }  // the server has sent all of the event
    NotificationType CurrentNotifType() const { return mNotifType; }
    void MarkRead();

protected:
    // Called when the event reaches a phase. `playSound` is false if the phase had begun before the server sent the
    // times.
    virtual void OnCompleteEventAnnounceTimer(bool /*playSound*/) {}
    virtual void OnCompleteEventStartCountdown(bool playSound);
    virtual void OnCompleteEventCountdown(bool playSound);
    virtual void OnQueryDelayTimerComplete(bool /*playSound*/) {}
    virtual void OnEventTimesUpdated() {}
    virtual void ResponseOnEventReady();
private:
    static constexpr Logger log = Log::GetLoggerForClass<TimedEncounter>();
    static const LineTable<TimedEncounter> EVENTS;
    static const PropertyTable<TimedEncounter> PROPERTIES;
    void ResponseOnEventTimes(
        LineSubject, double start, SkippedToken, double end, double shopClose, double announce, double notifDisplay);
    void ResponseOnLockRelocate(LineSubject, double seconds);
    void ResponseOnLockAlliance(LineSubject, double seconds);
    void ResponseOnBaseSiege(LineSubject, Text fleet, std::optional<int> points, std::optional<int> level);
    void ResponseOnReady(LineSubject) { ResponseOnEventReady(); }
    void ResponseOnForcedEnd(LineSubject);
    void SetTargets(Text fleets);
    void ListTargets();
    void OnTargetDefined(Text fleet);
    void SetNotificationType(Text type);
    void OnCompleteShopCountdown();
    void OnQueryDelayOver();
    void Lock(Text key);
    void RequestRefresh();
    void NotifyChanged();
    void TellOfNotifType(bool mayBeDismissed);
    Countdown mShopCloseTimer{*this, "shopCloseTimer"}, mEventTimer{*this, "eventTimer"},
        mStartTimer{*this, "eventStartTimer"}, mAnnounceTimer{*this, "eventAnnounceTimer"},
        mQueryDelayTimer{*this, "finalQueryDelayTimer"}, mLockRelocateTimer{*this, "lockRelocateTimer"},
        mLockAllianceTimer{*this, "lockAllianceTimer"};
    NotificationType mNotifType = NotificationType::None;
    bool mIsReady = false, mIsRefreshing = false;
};

}  // namespace qd
