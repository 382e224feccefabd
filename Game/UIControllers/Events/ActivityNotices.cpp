#include "Game/UIControllers/Events/ActivityNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Events/EventKinds.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

ActivityNotices::ActivityNotices(BaseController& base, NonResidentialSectorController& sectors)
    : mBase(&base), mSectors(&sectors) {
    base.OnActivityChanged.Add<&ActivityNotices::ResponseOnActivity>(this);
    base.OnActivityRemoved.Add<&ActivityNotices::ResponseOnRemoved>(this);
    base.OnTimedEncounterNotifChanged.Add<&ActivityNotices::ResponseOnChange>(this);
    sectors.OnSectorEnd.Add<&ActivityNotices::ResponseOnSectorEnd>(this);
    doors::Views::OnViewSwitchComplete.Add<&ActivityNotices::ResponseOnChange>(this);
}

void ActivityNotices::ResponseOnActivity(ZezuRoduActivityController& activity, bool playSound) {
    mHasChanged = true;
    const ActivityState state = activity.ActiveState();
    const bool isOver = state == STATE_CONCLUDED || state == STATE_STORE || state == STATE_QUERY_DELAY;
    if (!playSound || (state != STATE_ACTIVE && !isOver) || activity.Node().GetValueOrElse("hideInSad", 0) != 0
        || doors::RootView::TutorialState() == TutorialStateType::Active)
        return;
    const std::string sound = activity.Node().GetValueOrElse(
        isOver ? "theme.audioPlayOnEnd" : "theme.audioPlayOnStart", "");
    if (!sound.empty()) AudioEngine::PlayBank(sound);
}

void ActivityNotices::ResponseOnRemoved(std::string_view activityId) {
    mHasChanged = true;  // the removed activity may have kept another one from getting a notice
    const auto found = mSectorActivityItems.find(activityId);
    if (found == mSectorActivityItems.end()) return;
    found->second.Notice.Close();
    mSectorActivityItems.erase(found);
}

// Players below `LEAST_LEVEL` get no notices, since they have enough to do in their base.
void ActivityNotices::Update(float dt) {
    constexpr int LEAST_LEVEL = 5;
    LeaveClosedSector(dt);
    if (!mHasChanged || !TimeManager::TimeFifthSecondPassed
        || doors::RootView::TutorialState() != TutorialStateType::Inactive)
        return;
    if (Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerLevel", 1) < LEAST_LEVEL) return;
    mHasChanged = false;
    CreateNotifications();
}

// Whether an event in the same sector already has a notice.
static bool HasEventNotice(const BaseController& base, const ZezuRoduActivityController& activity) {
    int sector = 0;
    if (!FromText(activity.Node().GetValueOrElse("targetSector", ""), sector)) return false;
    return base.FindObj<TimedEncounter>([&](const TimedEncounter& event) {
        return event.Node().GetValueOrElse("targetSector", 0) == sector && event.IsEventInRunningState()
            && event.CurrentNotifType() != TimedEncounter::NotificationType::None
            && event.Node().GetValueOrElse("hideNotification", 0) != 1;
    });
}

// The type of the activity's notice, or "none". Events with a dialog of their own get their notices from
// `EventNotices`.
static std::string NoticeTypeOf(const BaseController& base, const ZezuRoduActivityController& activity) {
    // this activity is hidden from the player, and has no name
    if (activity.Node().GetValueOrElse("theme.hideInSAD", 0) != 0) return "none";
    const TimedEncounter* event = activity.Event();
    if (!event) {
        const bool isShown = !activity.IsEvent() && activity.WantsNotification() && !HasEventNotice(base, activity);
        return isShown ? activity.Node().GetValueOrElse("activityNotifType", "closable") : "none";
    }
    const TimedEncounter::NotificationType type = event->CurrentNotifType();
    const bool isOn = activity.ActiveState() == STATE_INACTIVE || activity.ActiveState() == STATE_ACTIVE;
    if (EventKind::Of(*event) || !isOn || type == TimedEncounter::NotificationType::None
        || event->Node().GetValueOrElse("hideNotification", 0) == 1)
        return "none";
    return type == TimedEncounter::NotificationType::Closable ? "closable" : "persistent";
}

static void OnZezuRoduNotifClick(bool opensActivity, std::string activityId) {
    opensActivity ? OpenDialog<ActivityInitData>(activityId) : OpenDialog<EventListInitData>();
}

void ActivityNotices::CreateNotifications() {
    const Ref<BaseController> base = mBase.Hold();
    const auto* hub = base ? base->GetMainBaseObject<ZezuRoduController>(BaseNames::TAG_PEAK_PLAY) : nullptr;
    if (!hub) return;
    for (const auto& activity : hub->AllActivities()) {
        const Context& node = activity->Node();
        const std::string& id = activity->ActivityId();
        const std::string type = NoticeTypeOf(*base, *activity);
        const ActivityState state = type == "none" ? STATE_UNKNOWN : activity->ActiveState();
        Activity& told = mSectorActivityItems[id];
        if (state == STATE_UNKNOWN) told.Notice.Close();
        const ActivityState before = std::exchange(told.Told, state);
        const bool begins = before == STATE_INACTIVE && state == STATE_ACTIVE;
        if (state == STATE_UNKNOWN || (before != STATE_UNKNOWN && !begins)) continue;
        const bool opensActivity = !activity->IsListed()
            || node.GetValueOrElse("theme.notifLinksActivitySpecificDialog", 1) == 1;
        told.Notice.Show({.NoteType = "ZezuRodu-" + id,
            .ScriptId = "zezurodu",
            .Priority = 25,
            .OnClick = Call::Make<&OnZezuRoduNotifClick>(nullptr, opensActivity, id),
            .DismissAfterInteraction = false,
            .AutoDismiss = false,
            .SwipeToDismiss = type == "closable",
            .AlwaysShows = true,
            .Template = "UIAssets/UI/HUD/NotificationActivity.template",
            .ContextPath = activity->Path()});
        // a script prevents notices now, so this is tried again later
        if (!told.Notice.Item()) told.Told = STATE_UNKNOWN;
    }
}

// Called when a sector closes. If the player is looking at its map, they will be taken home.
void ActivityNotices::ResponseOnSectorEnd(int mapId) {
    const Ref<NonResidentialSectorController> sectors = mSectors.Hold();
    const EventSector* sector = sectors ? sectors->Find(mapId) : nullptr;
    if (!sector || doors::Views::CurrentMapId() != mapId) return;
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const bool isAnyThere = fleets && fleets->GetFleetOnMap(mapId);
    mClosed = {mapId, sector->Node().Process("[/s.activity_closed_upper]"),
        Context::Root().Process(isAnyThere ? "[/s.activity_closed_lower]" : "[/s.activity_closed_nobody]")};
}

// Takes the player home from a closed sector, since the server sends nothing more about it. Changing the map closes all
// dialogs, so this waits until none has been open for a moment.
void ActivityNotices::LeaveClosedSector(float dt) {
    constexpr float REST = 1;  // seconds without a dialog after which the map changes
    if (mClosed.MapId == 0) return;
    mClosed.Waits = UIManager::Inst().FrontDialog() ? REST : mClosed.Waits - dt;
    if (mClosed.Waits > 0) return;
    const auto closed = std::exchange(mClosed, {});
    if (doors::Views::CurrentMapId() != closed.MapId) return;
    HUDNotificationManager::Notify({.NoteType = "ZezuRodu",
        .ScriptId = "zezurodu",
        .Message = closed.Title,
        .MessageTarget = closed.Text,
        .Priority = 1});
    doors::Views::RequestMetaView(doors::Maps::HomePlanet(), nullptr);
}

}  // namespace qd
