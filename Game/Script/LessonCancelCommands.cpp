#include "Game/Script/LessonCancelCommands.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Tutorial/TutorialSkipButton.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Widgets/Button.h"

namespace qd {

ScriptCommands LessonCancelCommands::GetCommands() const {
    using C = LessonCancelCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&C::SetTriggerCancelId>("setTriggerCancelId"),
        ScriptCommand::Of<&C::SetMissionCancelId>("setMissionCancelId"),
        ScriptCommand::Of<&C::CancelTriggerIfDialogClosed>("cancelTriggerIfDialogClosed"),
        ScriptCommand::Of<&C::ClearCancelTriggerDialog>("clearCancelTriggerDialog"),
        ScriptCommand::Of<&C::ClearCancelTriggerDialogOnInput>("clearCancelTriggerDialogOnInput"),
        ScriptCommand::Of<&C::CancelTriggerOnViewChange>("cancelTriggerOnViewChange"),
        ScriptCommand::Of<&C::CancelTriggerOnViewChangeNot>("cancelTriggerOnViewChangeNot"),
        ScriptCommand::Of<&C::ClearCancelTriggerOnViewChange>("clearCancelTriggerOnViewChange"),
        ScriptCommand::Of<&C::CancelTriggerOnFleetInCombat>("cancelTriggerOnFleetInCombat"),
        ScriptCommand::Of<&C::ClearCancelTriggerOnFleetInCombat>("clearCancelTriggerOnFleetInCombat"),
        ScriptCommand::Answered<&C::LoadSkipButton>("loadSkipButton"),
        ScriptCommand::Answered<&C::LoadCustomSkipButton>("loadCustomSkipButton"),
        ScriptCommand::Of<&C::SetSkipButtonActive>("setSkipButtonActive"),
    };
    return COMMANDS;
}

void LessonCancelCommands::Dispose() {
    ScriptFunctionLibrary::Dispose();
    SafeDispose(mEndsDialogWatch);
}

// Asks the server to end the lesson. If the script has set no id for the lesson, the server is told that the player
// skips the tutorial.
void LessonCancelCommands::CancelScriptTrigger() {
    ClearCancelTriggerDialog();
    if (!mMissionTriggerCancelID.empty()) {
        if (const auto* missions = FindInBase<MissionsController>())
            missions->CancelMissionScript(mMissionTriggerCancelID);
    } else if (!mScriptTriggerCancelID.empty()) {
        if (const Ref<ScriptTriggerController> triggers = ScriptTriggerController::Current())
            triggers->Cancel(mScriptTriggerCancelID);
    } else if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->SkipTutorial();
    else log.Warn(this, "Cannot skip tutorial, base comms is null");
}

// ---- Cancelling when a dialog is closed ----

void LessonCancelCommands::CancelTriggerIfDialogClosed(Text dialog) {
    ClearCancelTriggerDialog();
    if (mMissionTriggerCancelID.empty() && mScriptTriggerCancelID.empty())
        return log.Error(this, "Cancel ID is invalid");
    DialogController* found = Instance().Dialogs().GetDialog(dialog);
    if (!found) return CancelScriptTrigger();
    mCancelScriptTriggerDialog = found;
    mIsDialogWatched = true;
    found->OnDialogClosed.Add<&LessonCancelCommands::OnWatchedDialogClosed>(this);
}

// The player has closed the dialog of a lesson. The lesson ends, unless its script stops watching the dialog by the
// next frame.
void LessonCancelCommands::OnWatchedDialogClosed() {
    MainThread::Post([self = WeakRef(this)] {
        if (self && self->mIsDialogWatched) self->CancelScriptTrigger();
    });
}

void LessonCancelCommands::ClearCancelTriggerDialog() {
    mIsDialogWatched = false;
    const Ref<DialogController> dialog = std::exchange(mCancelScriptTriggerDialog, nullptr).Hold();
    if (dialog) dialog->OnDialogClosed.Remove<&LessonCancelCommands::OnWatchedDialogClosed>(this);
}

void LessonCancelCommands::ClearCancelTriggerDialogOnInput(Text targets) {
    SafeDispose(mEndsDialogWatch);
    mEndsDialogWatch = New<InputWatch>(
        Instance(), targets, CallWith<int>::Make<&LessonCancelCommands::OnWatchedInput>(this));
}

// ---- Cancelling when the view changes ----

void LessonCancelCommands::CancelTriggerOnViewChangeNot(Text views) {
    mAllowedViews = views;
    mCancelsOnViewChange = true;
}

// Ends the lesson when the player goes to a view that isn't in `mAllowedViews`. If that list contains an unknown name,
// every change of view ends the lesson.
void LessonCancelCommands::OnViewChangeInitiated(ViewType view) {
    if (!mCancelsOnViewChange) return;
    bool isAllowed = false, hasUnknown = false;
    for (const Text name : Split(mAllowedViews, ',')) {
        ViewType allowed = ViewType::None;
        hasUnknown |= !EnumValue(name, allowed) || allowed == ViewType::None;
        isAllowed |= allowed == view;
    }
    if (!isAllowed || hasUnknown) CancelScriptTrigger();
}

// ---- Cancelling when a fleet fights ----

void LessonCancelCommands::CancelTriggerOnFleetInCombat(Text fleet) {
    ClearCancelTriggerOnFleetInCombat();
    ProxyFleet* found = OwnFleet(fleet);
    if (!found) return;
    mCancelOnFleetInBattleFleet = found;
    found->OnFleetInCombatChanged.Add<&LessonCancelCommands::OnFleetInCombat>(this);
}

void LessonCancelCommands::ClearCancelTriggerOnFleetInCombat() {
    const Ref<ProxyFleet> fleet = std::exchange(mCancelOnFleetInBattleFleet, nullptr).Hold();
    if (fleet) fleet->OnFleetInCombatChanged.Remove<&LessonCancelCommands::OnFleetInCombat>(this);
}

// ---- The skip button ----

void LessonCancelCommands::LoadSkipButton() {
    LoadCustomSkipButton("UIAssets/Templates/NUX/Common/SkipTutorialButton.template");
}

void LessonCancelCommands::LoadCustomSkipButton(Text path) {
    constexpr int LAYER = 200;
    Instance().Dialogs().Load({.Name = "skipButton",
        .Path = std::string(path),
        .Layer = LAYER,
        .OnLoad = DialogLoadCall::Make<&LessonCancelCommands::OnSkipButtonLoaded>(this)});
}

void LessonCancelCommands::OnSkipButtonLoaded(SceneObject* button) {
    mSkipTutorialButton = button->Get<TutorialSkipButtonController>();
    if (mSkipTutorialButton) button->SetActive(mSkipTutorialVisible);
    button->GetOrAdd<EventTrigger>().OnClicked.Add<&LessonCancelCommands::OnSkip>(this);
}

void LessonCancelCommands::OnSkip() {
    if (!doors::Hud::IsLoadingScreenActive() && mSkipping->BeginWithAck("")) CancelScriptTrigger();
}

void LessonCancelCommands::SetSkipButtonActive(bool isVisible) {
    mSkipTutorialVisible = isVisible;
    if (mSkipTutorialButton) mSkipTutorialButton->Object().SetActive(isVisible);
}

void LessonCancelCommands::OnSuspendClient() {
    if (mSkipTutorialButton) mSkipTutorialButton->SetClientSuspended(true);
}

void LessonCancelCommands::OnResumeServer() {
    if (mSkipTutorialButton) mSkipTutorialButton->SetClientSuspended(false);
}

}  // namespace qd
