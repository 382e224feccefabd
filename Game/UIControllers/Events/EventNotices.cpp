#include "Game/UIControllers/Events/EventNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCEventController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Events/AttackTimer.h"
#include "Game/UIControllers/Events/EventKinds.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static void ShowOutpost(std::string_view button, int mapId, Vector2 place) {
    if (button != "ok") return;
    HUDNotificationManager::EndNotices(  // removes the notice that leads to this place
        clicks::NameOfPlace(mapId, static_cast<int>(place.x), static_cast<int>(place.y)));
    doors::Maps::ShowPlace(mapId, place);
}

EventNotices::EventNotices(BaseController& base) {
    base.OnAllianceWarOutpostUnderAttack.Add<&EventNotices::TellOfOutpost>(this);
    base.OnTimedEncounterNotifChanged.Add<&EventNotices::Show>(this);
    base.OnTimedEncounterChanged.Add<&EventNotices::ShowChanged>(this);
    base.OnTLCStateChanged.Add<&EventNotices::ShowChanged>(this);
    base.OnTimedEncounterDisposed.Add<&EventNotices::ResponseOnDisposed>(this);
    base.OnEventStarted.Add<&EventNotices::PlayStart>(this);
    base.OnEventCompleted.Add<&EventNotices::PlayEnd>(this);
    base.OnEventCompleted.Add<&EventNotices::EndAlarms>(this);
    base.OnEventPrizeClaim.Add<&EventNotices::ResponseOnClaim>(this);
    doors::RootView::OnTutorialState.Add<&EventNotices::ShowAll>(this);
}

// Called when the tutorial begins or ends, since there are no notices while it runs.
void EventNotices::ShowAll() {
    for (const Ref<TimedEncounter>& event : AllInBase<TimedEncounter>())
        if (!event->IsDisposed()) Show(*event, true);
}

// Plays the event's own sound, or the usual one if it has none. Some events, such as fights in a sector, have no sounds
// at all.
void EventNotices::Play(
    const TimedEncounter& event, bool playSound, std::string_view ownSound, std::string_view sound) {
    const std::string kind = event.Node().GetValueOrElse("type.tag", "");
    const bool hasSounds = dynamic_cast<const DestroyCargoEventController*>(&event) || kind == "AllianceWarEvent";
    if (!playSound || !hasSounds || doors::RootView::TutorialState() != TutorialStateType::Inactive) return;
    const std::string own = event.Node().GetValueOrElse("soundThemeData." + std::string(ownSound), "");
    AudioEngine::PlayBank(own.empty() ? sound : own);
}

void EventNotices::PlayStart(TimedEncounter& event, bool playSound) {
    Play(event, playSound, "eventStartSound", "uieventstart");
    if (dynamic_cast<NPCAttackPlayerBaseEventController*>(&event)) OpenDialog<AttackTimerInitData>();
}

bool EventNotices::HasJustTaken() {
    constexpr double MAX_WAIT = 20;  // in seconds; even a slow server has answered by then
    return TimeManager::GetTimeSeconds() < *sTakenAt + MAX_WAIT;
}

void EventNotices::ResponseOnClaim(TimedEncounter& event) {
    *sTakenAt = TimeManager::GetTimeSeconds();
    if (dynamic_cast<DestroyCargoEventController*>(&event)) AudioEngine::PlayBank("uieventclaimreward");
}

static void OpenFromNotice(std::string tag, std::string eventId) {
    if (const EventKind* kind = EventKind::Find(tag)) kind->Open(eventId);
}

// Whether the event is a campaign that isn't shown in the list of campaigns now. Then it gets no notice.
static bool IsHidden(const TimedEncounter& event) {
    const auto* campaign = dynamic_cast<const TLCEventController*>(&event);
    return campaign && !campaign->IsListed();
}

static std::string NoticeStateKey(const TimedEncounter& event) {
    std::string says = fmt::format(
        "{} {} {}", static_cast<int>(event.CurrentNotifType()), event.EventStarted(), event.EventCompleted());
    for (const char* key : {"points", "hasClaimable", "canConvert", "eligibility", "runthroughIndex"})
        says += " " + ToText(event.Node().GetValueOrElse(key, 0));
    return says;
}

void EventNotices::Show(TimedEncounter& event, bool) {
    const TimedEncounter::NotificationType type = event.CurrentNotifType();
    const auto is = [&](const char* key) { return event.Node().GetValueOrElse(key, 0) == 1; };
    const EventKind* kind = EventKind::Of(event);
    if (!kind) return;
    // also true if the server doesn't send "hasClaimable"
    const bool hasNoPrizes = event.Node().GetValueOrElse("hasClaimable", 0) == 0;
    const bool hasNothingLeft = event.IsEventInClosingState() && !event.AwaitsResults() && hasNoPrizes
        && !is("canConvert");
    if (type == TimedEncounter::NotificationType::None || is("hideNotification") || is("isCompleted") || hasNothingLeft
        || IsHidden(event))
        return Forget(event);
    if (doors::RootView::TutorialState() == TutorialStateType::Active) return;
    ShownNotice& told = mNotices[event.Id()];
    const std::string before = std::exchange(told.StateKey, NoticeStateKey(event));
    if (!told.Notice.Item() && told.StateKey == before) return;
    told.Notice.Show({.NoteType = "Event-" + event.Id(),
        .ScriptId = "event",
        .Priority = hasNoPrizes ? 0 : NoticeInit::WAITING,
        .OnClick = Call::Make<&OpenFromNotice>(nullptr, kind->Tag, event.Id()),
        .GameModes = "Base,Sector,Planet",
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = type == TimedEncounter::NotificationType::Closable,
        .AlwaysShows = true,
        .Template = fmt::format("UIAssets/UI/HUD/{}NotificationItem.template", kind->Notice),
        .ContextPath = event.Path()});
}

// Updates the notice after each change, since the server sends the event's values in any order.
void EventNotices::ShowChanged(TimedEncounter& event) {
    if (event.IsReady()) Show(event, false);
}

// Asks the player whether they want to see an attacked outpost of their alliance.
void EventNotices::TellOfOutpost(const AllianceWarOutpostUnderAttackMessage& attack) {
    if (doors::RootView::IsBattleShown() || doors::RootView::TutorialState() == TutorialStateType::Active) return;
    const Context* outpost = Context::Root().Exists("objects." + attack.OutpostTemplate);
    const std::string name = outpost ? outpost->GetValueOrElse("name", "") : "";
    const std::string brings = attack.Controller.Node().Process("[allianceCurrencyData.pointsName]");
    // contains the outpost's id, since several outposts may be attacked at once
    const std::string tag = "AWMO_UNDER_ATTACK." + attack.OutpostId;
    mOutposts.insert(doors::Popups::GetErrorPopupTag(tag));
    doors::Popups::AddPriorityError({.Tag = tag,
        .Title = "[/s.dialog_alliance_outpost_under_attack_title]",
        .Message = Context::Filled(outpost && !brings.empty() ? "[/s.dialog_alliance_outpost_under_attack_with_name]"
                                                              : "[/s.dialog_alliance_outpost_under_attack]",
            {attack.OutpostLevel, name, brings}),
        .Buttons = {{.Label = "[/s.outpost_attack_show]", .Id = "ok"},
            {.Label = "[/s.outpost_attack_ignore]", .Id = "cancel", .IsBackButtonDefault = true}},
        .Callback = PopupCall::Make<&ShowOutpost>(nullptr, attack.MapId, attack.Pos)});
}

static bool HasOtherWar(const TimedEncounter& event, bool isRunning) {
    return FindInBase<AllianceWarController>([&](const AllianceWarController& war) {
        return &war != &event && !war.IsDisposed() && (!isRunning || war.IsEventInRunningState());
    });
}

// Removes the notices and popups about attacked outposts, if the event was a war and no other war is running.
void EventNotices::EndAlarms(TimedEncounter& event, bool) {
    if (!dynamic_cast<AllianceWarController*>(&event) || HasOtherWar(event, true)) return;
    HUDNotificationManager::EndNotices("OutpostUnderAttack");
    for (const std::string& question : std::exchange(mOutposts, {})) UIManager::Inst().CloseDialogWithTag(question);
}

void EventNotices::ResponseOnDisposed(TimedEncounter& event) {
    Forget(event);
    EndAlarms(event, false);
    if (dynamic_cast<AllianceWarController*>(&event) && !HasOtherWar(event, false))
        HUDNotificationManager::EndNotices("Event Tier Unlocked");
}

void EventNotices::Forget(TimedEncounter& event) {
    if (const auto found = mNotices.find(event.Id()); found != mNotices.end()) {
        found->second.Notice.Close();
        mNotices.erase(found);
    }
}

}  // namespace qd
