#include "Game/UIControllers/Notices/Reminders.h"
#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/NewPlayerIncentiveController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Notices/NewPlayerIncentiveDialog.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

Reminders::Reminders(BaseController& base) {
    base.OnGoldMineReadyForUpgrade.Add<&Reminders::ResponseOnGoldMine>(this);
    base.OnTriggerNewPlayerIncentiveNotification.Add<&Reminders::ResponseOnNewPlayerIncentive>(this);
    base.OnDailyMission.Add<&Reminders::ResponseOnDailyMission>(this);
    doors::RootView::OnFullBaseDataLoaded.Add<&Reminders::InitialiseCraftingReminder>(this);
    doors::Views::OnViewSwitchComplete.Add<&Reminders::ResponseOnViewReady>(this);
    doors::RootView::OnTutorialState.Add<&Reminders::ShowWaiting>(this);
    OnGameFlags.Add<&Reminders::CreateNotificationsFromGameFlags>(this);
    if (const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings())
        kept->OnLoaded.Add<&Reminders::TryQueueMobileNotificationOptInDialog>(this);
}

void Reminders::ResponseOnViewReady() {
    mIsViewReady = true;
    ShowWaiting();
}

void Reminders::ShowWaiting() {
    CreateNewPlayerIncentiveNotification();
    CreateNotificationsFromGameFlags();
    TryQueueMobileNotificationOptInDialog();
}

// ---- Suggestions for the next building ----

// Whether the player is still doing the first missions, which will also explain how to build a workshop.
static bool IsLearning(const BaseController& base) {
    const auto* missions = base.FindFirstObj<MissionsController>();
    const Context* node = missions ? missions->CurrentContext() : nullptr;
    if (!node) return false;
    for (const std::string_view key : node->Keys()) {
        const Context* mission = MissionsController::IsMission(key) ? missions->Mission(key) : nullptr;
        if (mission && MissionsController::IsShown(*mission)
            && mission->GetValueOrElse("type.category", "") == "tutorial")
            return true;
    }
    return false;
}

void Reminders::InitialiseCraftingReminder() {
    if (doors::RootView::FeatureState(GameFeatureController::FLAG_CRAFTING) == 0
        || doors::RootView::Base()->GetMainBaseObject(BaseNames::TAG_WORKSHOP) || IsLearning(*doors::RootView::Base()))
        return;
    const Context& texts = Context::Root();
    mWorkshop.Show({.NoteType = "Loot",
        .ScriptId = "loot",
        .Message = texts.Process("[/s.crafting_alert_title]"),
        .MessageTarget = texts.Process("[/s.crafting_alert_contents]"),
        .OnClick = Call::Make<&OpenDialog<CraftingInitData>>(nullptr),
        .GameModes = "Base",
        .AutoDismiss = false});
    doors::RootView::Base()->OnNewBaseObject.Add<&Reminders::ResponseOnNewObject>(this);
}

void Reminders::ResponseOnNewObject(BaseObjectController& made) {
    if (dynamic_cast<WorkshopController*>(&made)) mWorkshop.Close();
}

void Reminders::ResponseOnGoldMine(GoldMineController& mine, bool isReady) {
    constexpr std::string_view TYPE = "GoldMineUpgrade";
    HUDNotificationManager::EndNotices(TYPE);
    if (!isReady || !mine.CurrentContext()) return;
    HUDNotificationManager::Notify({.NoteType = std::string(TYPE),
        .ScriptId = "upgrade.goldMine",
        .Message = mine.Node().Process("[/s.notification_GoldModuleUpgrade_upper]"),
        .MessageTarget = mine.Node().Process("[/s.notification_GoldModuleUpgrade_lower]"),
        .Priority = 12,
        .OnClick = Call::Make<&LocateModule>(nullptr, mine.Id()),
        .GameModes = "Base",
        .AutoDismiss = false});
}

void Reminders::ResponseOnDailyMission(std::string_view missionId) {
    constexpr std::string_view TYPE = "DailyMission";
    mDailyMission.Close();
    const auto* missions = doors::RootView::Base()->FindFirstObj<MissionsController>();
    const Context* mission = missions ? missions->Mission(missionId) : nullptr;
    if (missionId.empty() || !mission) return;
    mDailyMission.Show({.NoteType = std::string(TYPE),
        .ScriptId = std::string(TYPE),
        .Message = mission->Process("[/s.notification_DailyMission_upper]"),
        .MessageTarget = mission->Process("[name]"),
        .Priority = 4,
        .OnClick = Call::Make<&OpenDialog<MissionHubInitData, std::string_view>>(nullptr, std::string(missionId)),
        .AutoDismiss = false});
}

// ---- Discounts for new players ----

void Reminders::ResponseOnNewPlayerIncentive(NewPlayerIncentiveController& incentive) {
    mIncentivePath = incentive.FullContextStr();
    CreateNewPlayerIncentiveNotification();
}

void Reminders::CreateNewPlayerIncentiveNotification() {
    if (!mIsViewReady || doors::RootView::TutorialState() != TutorialStateType::Inactive) return;
    const std::string path = std::exchange(mIncentivePath, {});
    if (path.empty() || Context::Root().GetValueOrElse(path + ".timer.rem", 0.0f) <= 0) return;
    HUDNotificationManager::Notify({.NoteType = std::string(NewPlayerIncentiveController::COST_MODIFIER_TYPE),
        .ScriptId = "NewPlayerIncentive",
        .Priority = 1,
        .OnClick = Call::Make<&OpenDialog<NewPlayerIncentiveInitData>>(nullptr),
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .AlwaysShows = true,
        .Template = "GameAssets/UI/Shared/Notifications/NewPlayerIncentive-Notification.template",
        .ContextPath = "/" + path});
}

// ---- An event for all players ----

void Reminders::CreateNotificationsFromGameFlags() {
    const Context* event = Context::Root().Exists("gameflags.irsecEvent");
    const bool isOn = event && event->GetValueOrElse("endTime", 0) > OSTime::GetUTCTime();
    if (mIrSecTimer && !isOn) return OnIrSecMiniEventEnd();  // the server has ended the event before its time
    if (!mIsViewReady || !isOn || doors::RootView::TutorialState() != TutorialStateType::Inactive) return;
    if (!mIrSecTimer) AudioEngine::PlayBank("uiirsecactive");
    SetIrSecTimer(*event);
    // The same event must not be announced again after each change of view.
    if (const int end = event->GetValueOrElse("endTime", 0); std::exchange(mToldIrSecEnd, end) == end) return;
    HUDNotificationManager::Notify({.NoteType = "MiniEvent",
        .ScriptId = "minieventirsec",
        .Priority = 1,
        .AutoDismiss = false,
        .AlwaysShows = true,
        .Template = "UIAssets/UI/HUD/NotificationMiniEvent.template",
        .ContextPath = "/gameflags.irsecEvent"});
}

void Reminders::SetIrSecTimer(const Context& event) {
    const auto timer = New<ProgressProcess>();
    timer->Init(Call::Make<&Reminders::OnIrSecMiniEventEnd>(this),
        static_cast<double>(event.GetValueOrElse("endTime", 0) - OSTime::GetUTCTime()), 0,
        Context::Root().Get("gameflags.irsecEvent.eventTimer"));
    mIrSecTimer = timer;
}

void Reminders::OnIrSecMiniEventEnd() {
    AudioEngine::PlayBank("uiirsecinactive");
    mIrSecTimer = nullptr;
    HUDNotificationManager::EndNotices("MiniEvent");
}

// ---- Notifications while the game is closed ----

// Asks the player once whether they want notifications. The account's settings say whether this has already happened,
// so they must be loaded first.
void Reminders::TryQueueMobileNotificationOptInDialog() {
    const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
    if (!mIsViewReady || !kept || !kept->IsLoaded() || doors::RootView::TutorialState() != TutorialStateType::Inactive)
        return;
    if (kept->GetBoolSetting(FrameworkPlayerSettings::MOBILE_NOTIF)
        || kept->GetBoolSetting(FrameworkPlayerSettings::MOBILE_NOTIF_OPT_IN_PROMPTED) || std::exchange(mIsAsked, true))
        return;
    doors::Popups::Add({.Tag = "MOBILE_NOTIF_OPTIN",
        .Title = "[/s.mobilenotif_optin_dialog_title]",
        .Message = "[/s.mobilenotif_optin_dialog_body]",
        .Buttons = {{.Label = "[/s.mobilenotif_optin_dialog_body_button_cancel]",
                        .Id = "Cancel",
                        .IsBackButtonDefault = true},
            {.Label = "[/s.mobilenotif_optin_dialog_body_button_confirm]", .Id = "Ok", .Type = ButtonType::Blue}},
        .Callback = PopupCall::Make<&Reminders::OnOptInAnswer>(this)});
}

void Reminders::OnOptInAnswer(std::string_view button) {
    const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
    if (button.empty() || !kept) return;  // the session has ended before the player answered
    const bool isWanted = button == "Ok";
    kept->SetBoolSetting(FrameworkPlayerSettings::MOBILE_NOTIF_OPT_IN_PROMPTED, true);
    kept->SetBoolSetting(FrameworkPlayerSettings::MOBILE_NOTIF, isWanted);
    if (isWanted) FireBaseEvents::RequestNotificationPermissionAndroid13Plus();
    kept->SaveFrameworkPlayerSettings();
}

}  // namespace qd
