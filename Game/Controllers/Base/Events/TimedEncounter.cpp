/*
 * Drives an event through its phases with countdowns that the server's "et" line starts. A phase
 * counts as reached when its countdown isn't running, and the functions called at each phase
 * update the node and raise signals on the base controller. Each such call may dispose the event,
 * so `IsDisposed` is tested before going on. Changes are reported to the list of activities only
 * after the server's "end" line, and property changes are gathered into one report. The event is
 * removed once its shop has closed and the delay for final results is over, or at once when the
 * server says so.
 */
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/FleetTemplates.h"
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

const LineTable<TimedEncounter> TimedEncounter::EVENTS(
    {
        // the event's times, in seconds from now
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnEventTimes>("et")},
        // the time until players can't move their bases any more
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnLockRelocate>("lrt")},
        // the time until players can't change their alliances any more
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnLockAlliance>("lat")},
        // the fleet that attacks the player's base in this event
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnBaseSiege>("bsfpp")},
        // all values of the event were sent
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnReady>("end")},
        // the event is gone
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnForcedEnd>("d")},
    },
    2);

// The two hiding flags need no work of their own here: a refresh is enough for listeners to look
// at the event again.
const PropertyTable<TimedEncounter> TimedEncounter::PROPERTIES{
    {decltype(PROPERTIES)::On<&TimedEncounter::SetTargets>("targetList")},
    {decltype(PROPERTIES)::On<&TimedEncounter::SetNotificationType>("eventNotifType")},
    {decltype(PROPERTIES)::On<&TimedEncounter::RequestRefresh>("hideInSad")},
    {decltype(PROPERTIES)::On<&TimedEncounter::RequestRefresh>("hideNotification")},
};

void TimedEncounter::Init() {
    BaseObjectController::Init();
    // The event counts as read until another value is set, so `MarkRead` sends no command before
    // that.
    Write({{"read", 1}, {"lockRelocate", 0}, {"lockAlliance", 0}});
    // With all timers stopped, the event looks announced, started, completed and closed until its
    // times arrive.
    for (Countdown* timer : {&mShopCloseTimer, &mEventTimer, &mStartTimer, &mAnnounceTimer, &mQueryDelayTimer,
             &mLockRelocateTimer, &mLockAllianceTimer})
        timer->Stop();
}

void TimedEncounter::Dispose() {
    if (IsDisposed()) return;
    // Raised before the base class disposes the object, so listeners still get an event they can
    // use.
    if (const Ref<BaseController> base = Controller()) base->OnTimedEncounterDisposed.Raise(*this);
    BaseObjectController::Dispose();
}

bool TimedEncounter::DispatchEvent(Tokens line) {
    // The first handler that accepts the line ends the search, so this class comes before the
    // shared fleet definitions and the base object.
    return EVENTS.Dispatch(*this, line) || FleetTemplates::DispatchEvent(line)
        || BaseObjectController::DispatchEvent(line);
}

// ---- The event's times ----

void TimedEncounter::ResponseOnEventTimes(
    LineSubject, double start, SkippedToken, double end, double shopClose, double announce, double notifDisplay) {
    // Stopping first lets a later "et" line replace the old times. A time of 0 or less starts
    // nothing, which leaves the phase marked as reached; its function is then called further
    // below.
    const auto begin = [](Countdown& timer, double seconds, Ref<Call> over) {
        timer.Stop();
        if (seconds > 0) timer.Start(seconds, 0, std::move(over));
    };
    // Must be started before the phases are run below, because `OnCompleteShopCountdown` checks
    // this timer to decide whether the event may go.
    begin(mQueryDelayTimer, Node().GetValueOrElse("finalQueryDelay", 0.f),
        Call::Make<&TimedEncounter::OnQueryDelayOver>(this));
    begin(mShopCloseTimer, shopClose, Call::Make<&TimedEncounter::OnCompleteShopCountdown>(this));
    begin(mEventTimer, end, Call::Make<&TimedEncounter::OnCompleteEventCountdown>(this, true));
    begin(mStartTimer, start, Call::Make<&TimedEncounter::OnCompleteEventStartCountdown>(this, true));
    begin(mAnnounceTimer, announce, Call::Make<&TimedEncounter::OnCompleteEventAnnounceTimer>(this, true));
    // For a start in 3600 seconds and a display time of 600 this is 3000. It is never below 0.
    Node().SetItem("notifOffset", static_cast<float>(std::max(0.0, start - notifDisplay)));

    // Begins the phases whose time has already come, in their order.
    const bool isOpen = shopClose > 0;
    // For announce -100, start -50, end 100 and shop 200, the first two functions run now, without
    // sound, and the others wait for their timers. If the shop has closed too, announcement and
    // start are skipped. Each new "et" line calls the functions of past phases again, so overrides
    // must cope with repeated calls.
    if (isOpen && announce <= 0) OnCompleteEventAnnounceTimer(false);
    if (!IsDisposed() && isOpen && start <= 0) OnCompleteEventStartCountdown(false);
    if (!IsDisposed() && end <= 0) OnCompleteEventCountdown(false);
    if (!IsDisposed() && !isOpen) OnCompleteShopCountdown();
    if (IsDisposed()) return;
    OnEventTimesUpdated();
    if (!IsDisposed()) NotifyChanged();
}

void TimedEncounter::OnCompleteEventStartCountdown(bool playSound) {
    Node().SetItem("isActive", 1);
    Controller()->NoteChange();
    Controller()->OnEventStarted.Raise(*this, playSound);
    // A listener may have disposed the event during the signal.
    if (!IsDisposed()) TellOfNotifType(true);
}

void TimedEncounter::OnCompleteEventCountdown(bool playSound) {
    // The locks only matter while the event runs, so its end lifts both.
    Write({{"lockRelocate", 0}, {"lockAlliance", 0}});
    Controller()->NoteChange();
    Controller()->OnEventCompleted.Raise(*this, playSound);
    if (!IsDisposed()) TellOfNotifType(true);
}

// The shop has closed, so the event can be removed, unless the server still counts the final results.
void TimedEncounter::OnCompleteShopCountdown() {
    // Whichever ends last, shop or delay, removes the event. With the shop closing at 100 and the
    // delay over at 130, nothing happens here and `OnQueryDelayOver` does it; with the delay over
    // at 60, it is done here.
    if (!IsDisposed() && !mQueryDelayTimer.IsRunning()) PendingOrder::DisposeOnceAnswered(*this, Id());
}

void TimedEncounter::OnQueryDelayOver() {
    OnQueryDelayTimerComplete(true);
    if (!IsDisposed() && ShopClosed()) PendingOrder::DisposeOnceAnswered(*this, Id());
}

void TimedEncounter::Lock(Text key) {
    Node().SetItem(key, 1);
    Controller()->NoteChange();
}

void TimedEncounter::ResponseOnLockRelocate(LineSubject, double seconds) {
    mLockRelocateTimer.Start(seconds, 0, Call::Make<&TimedEncounter::Lock>(this, "lockRelocate"));
}

void TimedEncounter::ResponseOnLockAlliance(LineSubject, double seconds) {
    mLockAllianceTimer.Start(seconds, 0, Call::Make<&TimedEncounter::Lock>(this, "lockAlliance"));
}

void TimedEncounter::ResponseOnForcedEnd(LineSubject) {
    log.Info("Timed encounter being forcefully disposed by base server");
    // Disposes at once, without going through `PendingOrder` as the normal end does.
    Dispose();
}

// ---- Values from the server ----

void TimedEncounter::OnPropertySet(Text name, const Value& value) {
    // The base class goes first, because `ListTargets` reads "targetList" from the node and not
    // from the argument.
    BaseObjectController::OnPropertySet(name, value);
    if (!IsDisposed()) PROPERTIES.Dispatch(*this, name, value);
}

void TimedEncounter::SetTargets(Text fleets) {
    // Lists the targets right away, then again whenever a missing fleet definition arrives through
    // `OnTargetDefined`.
    ListTargets();
    RequestRefresh();
    FleetTemplates::RequestUnknown(fleets, CallWith<Text>::Make<&TimedEncounter::OnTargetDefined>(this));
}

void TimedEncounter::ListTargets() {
    const Ref<ContextList> list = Node().Get<ContextList>("targets");
    // Rebuilt from the start each time, so repeated calls add no duplicates. The entries are links
    // such as ">!/objects.FleetA".
    list->Clear();
    for (const std::string& target : FleetTemplates::ReadTargets(Node().GetValueOrElse("targetList", "")))
        list->SetItem("NEW", ">!/objects." + target);
}

void TimedEncounter::OnTargetDefined(Text /*fleet*/) {
    ListTargets();
    RequestRefresh();
}

static void SetBaseSiege(
    std::string_view fleetId, TimedEncounter& event, std::optional<int> points, std::optional<int> level) {
    const Ref<Context> fleet = Context::Root().Exists("objects." + std::string(fleetId));
    if (!fleet || event.IsDisposed()) return;
    // Values the server left out don't overwrite what the fleet's definition already has.
    if (points) fleet->SetItem("eventpoint", *points);
    if (level) fleet->SetItem("rank", *level);
    fleet->SetItem("isBaseSiege", 1);
    event.Node().SetItem("base_siege", std::string(fleetId));
}

static void OnSiegeDefined(
    std::string_view fleetId, Ref<TimedEncounter> event, std::optional<int> points, std::optional<int> level) {
    // The callback alone doesn't prove that the fleet is known now, so this is checked again.
    if (FleetTemplates::IsDefined(fleetId)) SetBaseSiege(fleetId, *event, points, level);
}

void TimedEncounter::ResponseOnBaseSiege(
    LineSubject, Text fleetId, std::optional<int> points, std::optional<int> level) {
    if (fleetId.empty()) return;
    if (Context::Root().Exists("objects." + std::string(fleetId))) return SetBaseSiege(fleetId, *this, points, level);
    // The callback holds a strong reference, so the event object still exists when the answer
    // comes. It may be disposed by then, which `SetBaseSiege` checks.
    FleetTemplates::RequestUnknown(
        fleetId, CallWith<Text>::Make<&OnSiegeDefined>(nullptr, Ref<TimedEncounter>(this), points, level));
}

void TimedEncounter::SetNotificationType(Text type) {
    static constexpr std::pair<Text, NotificationType> TYPES[] = {{"none", NotificationType::None},
        {"persistent", NotificationType::Persistent}, {"closable", NotificationType::Closable}};
    const auto* found = std::ranges::find_if(
        TYPES, [&](const auto& row) { return EqualIgnoringCase(row.first, type); });
    if (found == std::end(TYPES))
        log.Remote("ERROR.TimedEncounter.OnBasePropertySet", "Invalid notification type: ", type);
    // An unknown type is logged and treated as `None`. Case doesn't matter, so "Persistent" is
    // accepted too.
    const NotificationType next = found == std::end(TYPES) ? NotificationType::None : found->second;
    // Listeners are told only if the type really differs from the last one.
    if (std::exchange(mNotifType, next) != next) TellOfNotifType(false);
}

void TimedEncounter::TellOfNotifType(bool mayBeDismissed) {
    Controller()->OnTimedEncounterNotifChanged.Raise(*this, mayBeDismissed);
}

// ---- The event in the list of activities ----

void TimedEncounter::ResponseOnEventReady() {
    // Must be set before `NotifyChanged`, which stays silent until then so that nobody is shown a
    // half-filled event.
    mIsReady = true;
    NotifyChanged();
}

void TimedEncounter::NotifyChanged() {
    if (mIsReady) Controller()->OnTimedEncounterChanged.Raise(*this);
}

// Reports all changes of a frame together.
void TimedEncounter::RequestRefresh() {
    // The order of the tests matters: a request before the event is ready must not set the flag,
    // since nothing would be posted to clear it and later requests would be dropped.
    if (!mIsReady || std::exchange(mIsRefreshing, true)) return;
    // The weak reference keeps a waiting refresh from holding the event in memory.
    MainThread::Post([event = WeakRef<TimedEncounter>(this)] {
        const Ref<TimedEncounter> changed = event.Hold();
        if (!changed || changed->IsDisposed()) return;
        // Cleared before the report, so a change made by a listener can request another refresh.
        changed->mIsRefreshing = false;
        changed->NotifyChanged();
    });
}

void TimedEncounter::MarkRead() {
    // The server is told only on the change from unread to read, but the signal below is raised on
    // every call.
    if (Node().GetValueOrElse("read", 0) == 0) {
        Node().SetItem("read", 1);
        Comms()->Command(Id(), "re");
    }
    Controller()->OnTimedEncounterMarkedAsRead.Raise(*this);
}

}  // namespace qd
