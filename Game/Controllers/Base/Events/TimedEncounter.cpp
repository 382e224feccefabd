#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

const LineTable<TimedEncounter> TimedEncounter::EVENTS(
    {
        // clang-format off
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnEventTimes>("et")},                // "v,ID,et,START,…,END,SHOP_CLOSES,ANNOUNCED,SHOWN", seconds from now
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnLockRelocate>("lrt")}, {decltype(EVENTS)::On<&TimedEncounter::ResponseOnLockAlliance>("lat")},
        {decltype(EVENTS)::On<&TimedEncounter::ResponseOnEventReady>("end")},
        {decltype(EVENTS)::On<&TimedEncounter::Dispose>("d")},
        // clang-format on
    },
    2);

void TimedEncounter::Init() {
    BaseObjectController::Init();
    for (const auto& [key, value] : {std::pair("read", 1), {"lockRelocate", 0}, {"lockAlliance", 0}})
        Node().SetItem(key, value);
    for (Countdown* timer :
        {&mShopCloseTimer, &mEventTimer, &mStartTimer, &mAnnounceTimer, &mLockRelocateTimer, &mLockAllianceTimer})
        timer->Stop();
}

void TimedEncounter::Dispose() {
    if (IsDisposed()) return;
    if (const Ref<BaseController> base = Controller()) base->OnTimedEncounterDisposed.Raise(*this);
    BaseObjectController::Dispose();
}

// ---- Its times ----

// One that is over already isn't heard.
void TimedEncounter::ResponseOnEventTimes(
    LineSubject, double start, SkippedToken, double end, double shopClose, double announce, double notifDisplay) {
    for (Countdown* timer : {&mEventTimer, &mShopCloseTimer, &mStartTimer, &mAnnounceTimer}) timer->Stop();
    if (shopClose <= 0) return OnShopClose();
    mShopCloseTimer.Start(shopClose, 0, Call::Make<&TimedEncounter::OnShopClose>(this));
    if (announce > 0) mAnnounceTimer.Start(announce, 0, nullptr);
    Node().SetItem("notifOffset", static_cast<float>(std::max(0.0, start - notifDisplay)));
    if (end > 0) mEventTimer.Start(end, 0, Call::Make<&TimedEncounter::OnEnd>(this, true));
    if (start > 0) mStartTimer.Start(start, 0, Call::Make<&TimedEncounter::OnStart>(this, true));
    else OnStart(false);
    if (!IsDisposed() && end <= 0) OnEnd(false);
    if (!IsDisposed()) OnEventTimesUpdated();
}

void TimedEncounter::OnStart(bool isHeard) {
    Node().SetItem("isActive", 1);
    Controller()->OnEventStarted.Raise(*this, isHeard);
    if (!IsDisposed()) TellOfNotifType(true);
}

void TimedEncounter::OnEnd(bool isHeard) {
    for (const char* lock : {"lockRelocate", "lockAlliance"}) Node().SetItem(lock, 0);
    Controller()->OnEventCompleted.Raise(*this, isHeard);
    if (!IsDisposed()) TellOfNotifType(true);
}

void TimedEncounter::OnShopClose() {
    Controller()->OnShopClosed.Raise(*this, true);
    Dispose();
}

void TimedEncounter::ResponseOnLockRelocate(LineSubject, double seconds) {
    mLockRelocateTimer.Start(seconds, 0, Call::Make<&TimedEncounter::Lock>(this, "lockRelocate"));
}

void TimedEncounter::ResponseOnLockAlliance(LineSubject, double seconds) {
    mLockAllianceTimer.Start(seconds, 0, Call::Make<&TimedEncounter::Lock>(this, "lockAlliance"));
}

void TimedEncounter::ResponseOnEventReady(LineSubject) {
    NOT_BUILT("ZezuRoduController.CreateActivityForTimedEncounter");
}

// ---- What the server says of it ----

void TimedEncounter::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (IsDisposed()) return;
    if (name == "targetList") {  // fleets, the weakest first
        std::vector<Ref<Context>> targets;
        const std::string list = ToText(value);
        for (const Text target : Split(list, ';'))
            if (const Ref<Context> fleet = Context::Root().Exists("objects." + std::string(target)))
                targets.push_back(fleet);
        std::ranges::stable_sort(
            targets, {}, [](const Ref<Context>& target) { return target->GetValueOrElse("rank", 0); });
        Node().ClearData("targets");
        for (size_t i = 0; i < targets.size(); ++i)
            Node().SetItem("targets." + ToText(i), ">!/objects." + targets[i]->GetValueOrElse("type", ""));
    } else if (name == "eventNotifType") {
        const std::string type = ToText(value);
        mNotifType = EqualIgnoringCase(type, "persistent") ? NotificationType::Persistent
            : EqualIgnoringCase(type, "closable")          ? NotificationType::Closable
                                                           : NotificationType::None;
        TellOfNotifType(false);
    }
}

void TimedEncounter::TellOfNotifType(bool mayBeDismissed) {
    Controller()->OnTimedEncounterNotifChanged.Raise(*this, mayBeDismissed);
}

void TimedEncounter::MarkRead() {
    if (Node().GetValueOrElse("read", 0) == 0) {
        Node().SetItem("read", 1);
        Comms()->Command(Id(), "re");
    }
    Controller()->OnTimedEncounterMarkedAsRead.Raise(*this);
}

}  // namespace qd
