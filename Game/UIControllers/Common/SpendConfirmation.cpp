#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view WARNING_SETTING = "base.enablecoinspendwarning";

static bool CanSwitchOff() {
    return doors::RootView::FeatureState(GameFeatureController::FLAG_COIN_SPEND_CONFIRMATION) != 0;
}

// ---- The request ----

Context& SpendConfirmInitData::Node() { return *Context::Root().Get("dialog.goldSpendConfirm"); }

SpendConfirmInitData::SpendConfirmInitData(
    int cost, Ref<Call> onConfirm, const SceneObject* source, std::string_view analyticsReason)
    : Cost(cost), OnConfirm(std::move(onConfirm)), SceneObjectPath(source ? source->Path() : "No Scene Object Path"),
      AnalyticsReason(analyticsReason) {
    Context& node = Node();
    node.SetItem("Coins", cost);
    for (const char* flag : {"hideCheckbox", "showZeroAsFree", "hideCancel"}) node.SetItem(flag, 0);
    SetText("title", "[/s.spend_confirmation_dialog_title]")
        .SetText("text", "[/s.spend_confirmation_dialog_cost_message]");
    SetText("cancelText", "[/s.common_cancel]").SetText("confirmText", "[/s.common_confirm]");
}

SpendConfirmInitData& SpendConfirmInitData::SetText(std::string_view key, std::string_view text) {
    Node().SetItem(key, Node().Process(text));
    return *this;
}

SpendConfirmInitData& SpendConfirmInitData::For(const Context& thing, std::string_view name) {
    Node().SetPlainText("title", StringUtil::StripHTML(thing.Process(name)));
    return *this;
}

void SpendConfirmInitData::SetHideCancel(bool isHidden) {
    HideCancel = isHidden;
    Node().SetItem("hideCancel", isHidden ? 1 : 0);
}

void SpendConfirmInitData::SetHideDisableCheckbox(bool isHidden) { Node().SetItem("hideCheckbox", isHidden ? 1 : 0); }

// While the server doesn't let players switch the question off, it is always asked.
bool SpendConfirmInitData::CanLoadDialog() {
    const bool isWanted = AlwaysShow
        || (Cost > 0 && (!CanSwitchOff() || ClientSettingsManager::Inst().GetSettingOrElse(WARNING_SETTING, true)));
    if ((Cost > 0 || ShowZeroAsFree) && isWanted) return DialogInitProperties::CanLoadDialog();
    if (OnConfirm) OnConfirm->Process();
    return false;
}

void SpendConfirmInitData::DialogWillBeQueued() {
    LogFunnel(AnalyticsFunnelPhases::PHASE_START, "open_dialog");
    DialogInitProperties::DialogWillBeQueued();
}

void SpendConfirmInitData::LogFunnel(std::string_view phase, std::string_view step) const {
    const Ref<ValueMap> about = New<ValueMap>();
    about->Set("uielement", SceneObjectPath);
    about->Set("coins", Cost);
    if (phase == AnalyticsFunnelPhases::PHASE_END)
        about->Set("show_warning", Node().GetValueOrElse("showWarning", 1) == 1);
    AnalyticsService::Inst().LogFunnel("spend_confirm", phase, step, AnalyticsReason, about);
}

// ---- The dialog ----

class SpendConfirmationPopupController : public DialogController {
    DESCRIBED(SpendConfirmationPopupController, DialogController)
    METHOD(OnConfirmClick);
    METHOD(OnCancelButtonClick);
    METHOD(OnWarningChange);
    DESCRIBED_END
public:
    void InitDialog(SpendConfirmInitData& record) {
        mData = &record;
        // another one may have been asked for while this one was loading
        SpendConfirmInitData::Node().SetItem("Coins", record.Cost);
        const bool isOn = !CanSwitchOff() || ClientSettingsManager::Inst().GetSettingOrElse(WARNING_SETTING, true);
        SpendConfirmInitData::Node().SetItem("showWarning", isOn ? 1 : 0);
        if (!CanSwitchOff()) record.SetHideDisableCheckbox(true);
    }

    void OnConfirmClick() {
        if (!EndFunnel("confirm_click")) return;
        if (CanSwitchOff())
            ClientSettingsManager::Inst().SetSetting(
                WARNING_SETTING, SpendConfirmInitData::Node().GetValueOrElse("showWarning", 1) == 1);
        const Ref<Call> confirm = mData->OnConfirm;
        Close();
        if (confirm) confirm->Process();
    }

    void OnCancelButtonClick() {
        if (EndFunnel("cancel_click")) BackButtonClose();
    }

    void OnWarningChange() {
        const Ref<ValueMap> about = New<ValueMap>();
        about->Set("show_warning", SpendConfirmInitData::Node().GetValueOrElse("showWarning", 1) == 1);
        about->Set("uielement", Object().Path());
        AnalyticsService::Inst().LogUI("enable_coin_spend_warning", about);
    }

    // Where the player can't say no and nothing is paid, leaving means yes.
    void BackButtonClose() override {
        const Ref<Call> answer = !mData            ? nullptr
            : mData->HideCancel && mData->Cost < 1 ? mData->OnConfirm
                                                   : mData->OnCancel;
        DialogController::BackButtonClose();
        if (answer) answer->Process();
    }
protected:
    void OnZelDestroy() override {
        EndFunnel("dialog_forced_closed");
        DialogController::OnZelDestroy();
    }
private:
    bool EndFunnel(std::string_view step) {  // once
        if (!mData || std::exchange(mHasEnded, true)) return false;
        mData->LogFunnel(AnalyticsFunnelPhases::PHASE_END, step);
        return true;
    }

    Ref<SpendConfirmInitData> mData;
    bool mHasEnded = false;
};
DESCRIBE(SpendConfirmationPopupController)

void RegisterSpendConfirmation(DialogRegistration& registration, const DialogRow& row) {
    DialogList::Add<SpendConfirmationPopupController, SpendConfirmInitData>(registration, row);
}

}  // namespace qd
