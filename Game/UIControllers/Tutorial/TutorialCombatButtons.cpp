#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Button.h"

namespace qd {

// Buttons for three orders that a lesson explains one after the other. The script enables them by the values
// "enableAI", "enableSelectAll" and "enableStop" at the dialog's path.
class TutorialCombatButtonsDialog : public DialogController, public IEvent {
    DESCRIBED(TutorialCombatButtonsDialog, DialogController)
    FIELD(WeakRef<Button>, SelectAllButton);
    METHOD(OnAIButtonClick);
    METHOD(OnSelectAllButtonClick);
    METHOD(OnStopButtonClick);
    DESCRIBED_END
public:
    void OnAIButtonClick();
    void OnSelectAllButtonClick();
    void OnStopButtonClick();
    bool OnInputChanged(ACTION_TYPE action) override;
protected:
    void OnFirstFrame() override;
    void OnZelDestroy() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<TutorialCombatButtonsDialog>();
    void OnFlags(Context& context);

    static CombatView* View() { return dynamic_cast<CombatView*>(ISceneView::Current()); }

    bool mStartTriggerAI = true, mCanTriggerAI = false, mCanTriggerSelectAll = false, mCanTriggerStop = false;
};
DESCRIBE(TutorialCombatButtonsDialog)

void TutorialCombatButtonsDialog::OnFirstFrame() {
    InputManager::Inst().Register(this);
    auto& binds = Object().GetOrAdd<ContextBindDispatchComponent>();
    binds.OnBindUpdate.Add<&TutorialCombatButtonsDialog::OnFlags>(this);
    binds.SetBindString("[enableAI][enableSelectAll][enableStop]");
}

void TutorialCombatButtonsDialog::OnZelDestroy() {
    InputManager::Inst().Unregister(this);
    DialogController::OnZelDestroy();
}

void TutorialCombatButtonsDialog::OnFlags(Context& context) {
    mCanTriggerAI = context.GetValueOrElse("enableAI", 0) == 1;
    mCanTriggerSelectAll = context.GetValueOrElse("enableSelectAll", 0) == 1;
    mCanTriggerStop = context.GetValueOrElse("enableStop", 0) == 1;
}

void TutorialCombatButtonsDialog::OnAIButtonClick() {
    log.Info("OnAIButtonClick. Can Trigger: ", mCanTriggerAI);
    if (CombatView* view = mCanTriggerAI ? View() : nullptr) view->Orders().ToggleAIMode();
    // The first press on this button always plays a sound. If the player can't change the mode yet, `ToggleAIMode`
    // isn't called, so the sound is played here.
    if (std::exchange(mStartTriggerAI, false) && !mCanTriggerAI)
        AudioEngine::PlayBank(Context::Root().GetValueOrElse("dialog.combathud.aimode", 0) != 0 ? "uiaioff" : "uiaion");
}

void TutorialCombatButtonsDialog::OnSelectAllButtonClick() {
    log.Info("OnSelectAllButtonClick. Can Trigger: ", mCanTriggerSelectAll);
    if (CombatView* view = mCanTriggerSelectAll ? View() : nullptr) view->Orders().ToggleSelectAll();
}

void TutorialCombatButtonsDialog::OnStopButtonClick() {
    log.Info("OnStopButtonClick. Can Trigger: ", mCanTriggerStop);
    if (CombatView* view = mCanTriggerStop ? View() : nullptr) view->Orders().CancelActionsOnSelectedShips();
}

bool TutorialCombatButtonsDialog::OnInputChanged(ACTION_TYPE action) {
    if (action != ACTION_TYPE::SelectAll || !SelectAllButton) return false;
    SelectAllButton->OnClick();
    return true;
}

}  // namespace qd
