#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/FleetTemplates.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"

namespace qd {

const LineTable<ZezuRoduController> ZezuRoduController::EVENTS(
    {
        // a new activity
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnActivity>("ppa")},
        // the activity is gone
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnRemoved>("ppd")},
        // all values of the activity were sent
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnReady>("end")},
        // the fleets that belong to the activity: FLEET;FLEET
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnTargets>("ppt")},
        // the activity's times, in seconds from now
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnTimes>("tm")},
        // answers the request for descriptions of fleets
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnFleetTemplates>("gft")},
        // how much more experience commanders get
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnExperienceMultiplier>("fcxgm")},
        // the sector of the activity
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnSector>("nrs")},
        // the time until the gate to this sector closes
        {decltype(EVENTS)::On<&ZezuRoduController::ResponseOnWarpGate>("wgc")},
    },
    2);

void ZezuRoduController::Init() {
    BaseObjectController::Init();
    Node().Get("act");
    Node().SetItem("unreadActivities", 0);
    Context::Root().SetItem("dialogs.sectordialog.activities", ">/" + FullContextStr() + ".act");
    const Ref<BaseController> base = Controller();
    base->OnTimedEncounterChanged.Add<&ZezuRoduController::FollowEvent>(this);
    base->OnEventStarted.Add<&ZezuRoduController::FollowPhase>(this);
    base->OnEventCompleted.Add<&ZezuRoduController::FollowPhase>(this);
    base->OnTimedEncounterNotifChanged.Add<&ZezuRoduController::FollowNotification>(this);
    base->OnTimedEncounterMarkedAsRead.Add<&ZezuRoduController::ResponseOnEventRead>(this);
    base->OnTimedEncounterDisposed.Add<&ZezuRoduController::ForgetEvent>(this);
    for (const Ref<TimedEncounter>& event : base->FindAllObjectsOf<TimedEncounter>())
        if (event->IsReady()) FollowEvent(*event);
}

void ZezuRoduController::Dispose() {
    if (IsDisposed()) return;
    ClearLastTarget();
    for (const Ref<Activity>& activity : std::exchange(mActivities, {})) activity->Dispose();
    BaseObjectController::Dispose();
}

bool ZezuRoduController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || FleetTemplates::DispatchEvent(line)
        || BaseObjectController::DispatchEvent(line);
}

void ZezuRoduController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    constexpr Text BEGINNING = "act.";
    if (IsDisposed() || !name.starts_with(BEGINNING)) return;
    const Text rest = name.substr(BEGINNING.size());
    const size_t end = rest.find('.');
    if (end == rest.npos) return;
    const Ref<Activity> activity = Find(rest.substr(0, end));
    if (activity) activity->OnPropertySet(rest.substr(end + 1), value);
    else log.Error("Activity property set but no activity exists: ", rest.substr(0, end));
}

// ---- Activities ----

ZezuRoduActivityController* ZezuRoduController::Find(Text activityId) const {
    const auto found = std::ranges::find_if(
        mActivities, [&](const Ref<Activity>& activity) { return activity->ActivityId() == activityId; });
    return found == mActivities.end() ? nullptr : found->Get();
}

std::vector<Ref<ZezuRoduActivityController>> ZezuRoduController::Activities() const {
    std::vector<Ref<Activity>> listed = AllActivities();
    std::erase_if(listed, [](const Ref<Activity>& activity) { return !activity->IsListed(); });
    return listed;
}

std::vector<Ref<ZezuRoduActivityController>> ZezuRoduController::AllActivities() const {
    std::vector<Ref<Activity>> all = mActivities;
    std::ranges::stable_sort(all, {}, [](const Ref<Activity>& activity) {
        const float left = activity->TimeLeft();
        return std::tuple(!activity->IsPin(), -activity->ActiveState(), left <= 0, left);
    });
    return all;
}

ZezuRoduActivityController* ZezuRoduController::FindActivityFromSectorSlot(int slot) const {
    const auto isThere = [slot](const Ref<Activity>& activity) {
        const ActivityState state = activity->ActiveState();
        // Activities are hidden before they are announced and after they are over.
        if (!activity->IsReady() || state <= STATE_HIDDEN || state == STATE_CONCLUDED) return false;
        if (activity->Node().GetValueOrElse("sectorSlot", -1) == slot) return true;
        const std::string slots = activity->Node().GetValueOrElse("sectorSlots", "");
        return std::ranges::count(Split(slots, ':'), Text(ToText(slot))) > 0;
    };
    std::vector<Ref<Activity>> there;
    std::ranges::copy_if(mActivities, std::back_inserter(there), isThere);
    const auto found = std::ranges::min_element(there, {}, [](const Ref<Activity>& activity) {
        const ActivityState state = activity->ActiveState();
        return std::tuple(state != STATE_ACTIVE, state != STATE_INACTIVE, activity->TimeLeft());
    });
    return found == there.end() ? nullptr : found->Get();
}

ZezuRoduActivityController& ZezuRoduController::Add(Text id) {
    if (id.empty() || id.find('.') != id.npos) throw BadLine("an activity can't be called " + std::string(id));
    const Ref<Activity> activity = New<Activity>(*this, id);
    mActivities.push_back(activity);
    activity->Init();
    return *activity;
}

// The server has sent a new activity. A dialog may still show an old activity with the same id. The new one then
// replaces it.
void ZezuRoduController::ResponseOnActivity(LineSubject, Text id) {
    const Ref<Activity> old = Find(id);
    if (old && !old->IsKeptForDialogs()) return log.Info("Activity already exists: ", id);
    if (old) Remove(*old);
    Add(id);
}

void ZezuRoduController::ResponseOnReady(LineSubject, Text id) {
    if (Activity* activity = Find(id)) return SetReady(*activity);
    log.Remote("ERROR.ZezuRoduController.ResponseOnActivityReady", "Activity ready but no controller present: ", id);
}

void ZezuRoduController::SetReady(Activity& activity) {
    activity.SetReady();
    NotifyChanged(activity, false);
}

void ZezuRoduController::ResponseOnActivityRemoved(Text activityId) {
    const Ref<Activity> activity = Find(activityId);
    if (!activity) return;
    if (mShownBy == 0 || !activity->IsReady()) Remove(*activity);
    else if (!activity->IsKeptForDialogs()) activity->KeepForDialogs();
}

void ZezuRoduController::Remove(Activity& activity) {
    const std::string id = activity.ActivityId();
    if (id == mLastTargetActivity) ClearLastTarget();
    std::erase(mActivities, Ref(&activity));
    activity.Dispose();
    if (IsDisposed()) return;
    Controller()->OnActivityRemoved.Raise(id);
    if (!IsDisposed()) UpdateUnreadContext();
}

void ZezuRoduController::EndShowing() {
    if (--mShownBy > 0) return;
    for (const Ref<Activity>& activity : std::vector(mActivities))
        if (activity->IsKeptForDialogs()) Remove(*activity);
}

void ZezuRoduController::NotifyChanged(Activity& activity, bool playSound) {
    if (!activity.IsReady()) return;
    UpdateUnreadContext();
    Controller()->OnActivityChanged.Raise(activity, playSound);
}

// ---- Values of activities from the server ----

void ZezuRoduController::ResponseOnTargets(LineSubject, Text id, Text fleets) {
    const Ref<Activity> activity = Find(id);
    if (!activity) return;
    activity->Node().SetPlainText("targetList", fleets);
    activity->SetTargets(fleets);
    NotifyChanged(*activity, false);
}

void ZezuRoduController::ResponseOnTimes(
    LineSubject, Text id, double toStart, double toEnd, double displayOffset, double notifOffset) {
    if (const Ref<Activity> activity = Find(id))
        activity->SetTimes(
            {.ToDisplay = toStart - displayOffset, .ToStart = toStart, .ToEnd = toEnd, .NotifOffset = notifOffset});
}

void ZezuRoduController::ResponseOnFleetTemplates(LineSubject, int requestId) {
    Controller()->OnFleetTemplatesSent.Raise(requestId);
}

void ZezuRoduController::ResponseOnSector(LineSubject, Text id, int mapId) {
    const Ref<Activity> activity = Find(id);
    if (!activity || mapId <= 0) return;
    activity->SetTargetSector(mapId);
    NotifyChanged(*activity, false);
}

void ZezuRoduController::ResponseOnWarpGate(LineSubject, Text id, int secondsLeft) {
    if (const Ref<Activity> activity = Find(id); activity && secondsLeft == 0)
        Controller()->OnWarpGateClosed.Raise(activity->Node().GetValueOrElse("targetSector", ""));
}

void ZezuRoduController::RequestActiveActivityMysteryItems() const {
    for (const Ref<Activity>& activity : std::vector(mActivities)) activity->RequestMysteryItems();
}

// ---- Events of the base ----

void ZezuRoduController::FollowEvent(TimedEncounter& event) {
    const Ref<Activity> known = Find(event.Id());
    if (known && known->Event() == &event) return known->Follow(event);
    if (known) Remove(*known);
    const Ref<Activity> activity = &Add(event.Id());
    activity->Follow(event);
    if (!activity->IsDisposed()) SetReady(*activity);
}

void ZezuRoduController::FollowPhase(TimedEncounter& event, bool playSound) {
    const Ref<Activity> activity = Find(event.Id());
    if (activity && activity->Event() == &event) activity->FollowPhase(playSound);
}

void ZezuRoduController::ForgetEvent(TimedEncounter& event) {
    if (const Ref<Activity> activity = Find(event.Id()); activity && activity->Event() == &event)
        ResponseOnActivityRemoved(event.Id());
}

// ---- The fleet that the player looks for ----

void ZezuRoduController::SetLastTarget(const Context& fleet, int sector, Text activityId) {
    const Ref<Activity> activity = Find(activityId);
    if (!activity) return;
    mLastTargetActivity = activityId;
    const Ref<Context> sought = Context::Root().Get("hud.sought");
    sought->SetItem("activity", ">/" + activity->FullContextStr());
    sought->SetItem("level", fleet.GetValueOrElse("rank", 0));
    sought->SetItem("sector", sector);
    sought->SetPlainText("name", fleet.Process("[name]"));
    sought->SetItem("template", fleet.GetValueOrElse("type", ""));
}

void ZezuRoduController::ClearLastTarget() {
    mLastTargetActivity.clear();
    Context::Root().SetItem("hud.sought.template", "");
}

// ---- Activities that the player has seen ----

void ZezuRoduController::UpdateUnreadContext() const {
    Node().SetItem("unreadActivities",
        static_cast<int>(std::ranges::count_if(
            mActivities, [](const Ref<Activity>& activity) { return activity->WantsAttention(); })));
}

void ZezuRoduController::ResponseOnEventRead(TimedEncounter& event) {
    const Ref<Activity> activity = Find(event.Id());
    if (!activity) return;
    if (!activity->IsRead()) Comms()->ReadEvent(Id(), event.Id());
    activity->MarkRead(true);
    UpdateUnreadContext();
}

void ZezuRoduController::ReadActivity(Text activityId) {
    const Ref<Activity> activity = Find(activityId);
    if (!activity || activity->IsRead()) return;
    if (const Ref<TimedEncounter> event = activity->Event()) return event->MarkRead();
    activity->MarkRead(true);
    Comms()->MarkRead(Id(), activityId);
    UpdateUnreadContext();
}

void ZezuRoduController::OnSectorActivityRead() {
    bool hasNews = false;
    for (const Ref<Activity>& activity : std::vector(mActivities)) {
        if (activity->ActiveState() <= STATE_HIDDEN || activity->IsRead()) continue;
        hasNews = true;
        if (const Ref<TimedEncounter> event = activity->Event()) event->MarkRead();
        if (!activity->IsDisposed()) activity->MarkRead(true);
    }
    if (!hasNews) return;
    Comms()->ReadAll(Id());
    UpdateUnreadContext();
}

}  // namespace qd
