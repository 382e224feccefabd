#include "Game/UIControllers/Events/EventNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Events/AttackTimer.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

EventNotices::EventNotices(BaseController& base) {
    base.OnTimedEncounterNotifChanged.Add<&EventNotices::Show>(this);
    base.OnTimedEncounterDisposed.Add<&EventNotices::Forget>(this);
    base.OnEventStarted.Add<&EventNotices::PlayStart>(this);
    base.OnEventCompleted.Add<&EventNotices::PlayEnd>(this);
    base.OnEventPrizeClaim.Add<&EventNotices::PlayClaim>(this);
}

// Wars say so by a sound of their theme; other events, such as fights in a sector, are silent.
void EventNotices::Play(const TimedEncounter& event, bool isHeard, std::string_view ownSound, std::string_view sound) {
    const std::string kind = event.Node().GetValueOrElse("type.tag", "");
    const bool hasSounds = dynamic_cast<const DestroyCargoEventController*>(&event) || kind == "AllianceWarEvent";
    if (!isHeard || !hasSounds || doors::RootView::TutorialState() != TutorialStateType::Inactive) return;
    const std::string own = event.Node().GetValueOrElse("soundThemeData." + std::string(ownSound), "");
    AudioEngine::PlayBank(own.empty() ? sound : own);
}

void EventNotices::PlayStart(TimedEncounter& event, bool isHeard) {
    Play(event, isHeard, "eventStartSound", "uieventstart");
    if (dynamic_cast<NPCAttackPlayerBaseEventController*>(&event)) OpenDialog<AttackTimerInitData>(event.Id());
}

void EventNotices::PlayClaim(TimedEncounter& event) {
    if (dynamic_cast<DestroyCargoEventController*>(&event)) AudioEngine::PlayBank("uieventclaimreward");
}

void EventNotices::Show(TimedEncounter& event, bool) {
    const TimedEncounter::NotificationType type = event.CurrentNotifType();
    const auto is = [&](const char* key) { return event.Node().GetValueOrElse(key, 0) == 1; };
    const bool isWar = dynamic_cast<AllianceWarController*>(&event) != nullptr;
    if (!isWar && !dynamic_cast<DestroyCargoEventController*>(&event)) return;
    const bool hasNothingLeft = event.IsEventInClosingState() && !is("hasClaimable") && !is("canConvert");
    if (type == TimedEncounter::NotificationType::None || is("hideNotification") || hasNothingLeft)
        return Forget(event);
    if (doors::RootView::TutorialState() == TutorialStateType::Active) return;
    mNotices[event.Id()].Show({.NoteType = "Event-" + event.Id(),
        .ScriptId = "event",
        .Priority = 0,
        .OnClick = isWar ? Call::Make<&OpenDialog<WarInitData, std::string_view>>(nullptr, event.Id())
                         : Call::Make<&OpenDialog<EventInitData, std::string_view>>(nullptr, event.Id()),
        .GameModes = "Base,Sector,Planet",
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = type == TimedEncounter::NotificationType::Closable,
        .AlwaysShows = true,
        .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds()),
        .Template = isWar ? "UIAssets/UI/HUD/WarNotificationItem.template"
                          : "UIAssets/UI/HUD/EventNotificationItem.template",
        .ContextPath = "/" + event.FullContextStr()});
}

void EventNotices::Forget(TimedEncounter& event) {
    if (const auto found = mNotices.find(event.Id()); found != mNotices.end()) {
        found->second.Close();
        mNotices.erase(found);
    }
}

}  // namespace qd
