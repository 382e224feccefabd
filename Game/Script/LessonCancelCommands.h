#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Game/Script/InputWatch.h"

namespace qd {

class TutorialSkipButtonController;

// Commands that end a lesson early: when the player presses the skip button, closes a dialog or leaves the view, or
// when a fleet begins to fight.
class LessonCancelCommands : public ScriptFunctionLibrary {
    using Text = std::string_view;
public:
    ScriptCommands GetCommands() const override;
    void Dispose() override;
    void OnSuspendClient() override;
    void OnResumeServer() override;
    void OnViewChangeInitiated(ViewType view) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<LessonCancelCommands>();
    void SetTriggerCancelId(Text id) { mScriptTriggerCancelID = id; }
    void SetMissionCancelId(Text id) { mMissionTriggerCancelID = id; }
    void CancelTriggerIfDialogClosed(Text dialog);
    void ClearCancelTriggerDialog();
    void ClearCancelTriggerDialogOnInput(Text targets);
    void CancelTriggerOnViewChange() { CancelTriggerOnViewChangeNot({}); }
    void CancelTriggerOnViewChangeNot(Text views);
    void ClearCancelTriggerOnViewChange() { mCancelsOnViewChange = false; }
    void CancelTriggerOnFleetInCombat(Text fleet);
    void ClearCancelTriggerOnFleetInCombat();
    void LoadSkipButton();
    void LoadCustomSkipButton(Text path);
    void SetSkipButtonActive(bool isVisible);

    void CancelScriptTrigger();
    void OnWatchedDialogClosed();
    void OnWatchedInput(int) { ClearCancelTriggerDialog(); }
    void OnFleetInCombat(bool isFighting) {
        if (isFighting) CancelScriptTrigger();
    }
    void OnSkipButtonLoaded(SceneObject* button);
    void OnSkip();

    // The ids with which the server is asked to end the lesson. The mission's id is used if both are set.
    std::string mScriptTriggerCancelID, mMissionTriggerCancelID;
    WeakRef<DialogController> mCancelScriptTriggerDialog;
    bool mIsDialogWatched = false;
    Ref<InputWatch> mEndsDialogWatch;
    std::string mAllowedViews;
    bool mCancelsOnViewChange = false;
    WeakRef<class ProxyFleet> mCancelOnFleetInBattleFleet;
    WeakRef<TutorialSkipButtonController> mSkipTutorialButton;
    const Ref<PendingOrder> mSkipping = New<PendingOrder>();
    bool mSkipTutorialVisible = true;
};

}  // namespace qd
