#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view WARNING_SETTING = "base.enablecoinspendwarning";

static constexpr const char* PICTURES[] = {
    "largeIconSprite", "rootPath", "iconSprite", "tag"};  // the keys that say which picture to show

static bool CanDisableWarning() {
    return doors::RootView::FeatureState(GameFeatureController::FLAG_COIN_SPEND_CONFIRMATION) != 0;
}

static Context& Node() { return *Context::Root().Get("dialog.goldSpendConfirm"); }

// ---- What the popup shows, and when it opens ----

SpendConfirmInitData::SpendConfirmInitData(
    int cost, Ref<Call> onConfirm, const SceneObject* source, std::string_view analyticsReason)
    : Cost(cost), OnConfirm(std::move(onConfirm)), SceneObjectPath(source ? source->Path() : "No Scene Object Path"),
      AnalyticsReason(analyticsReason) {
    for (const char* picture : PICTURES) mTexts.insert_or_assign(picture, "");
    mTexts.insert({{"playerId", ""}, {"ruins", ""}});
    SetText("title", "[/s.spend_confirmation_dialog_title]")
        .SetText("text", "[/s.spend_confirmation_dialog_cost_message]");
    SetText("cancelText", "[/s.common_cancel]").SetText("confirmText", "[/s.common_confirm]");
}

SpendConfirmInitData& SpendConfirmInitData::SetText(std::string_view key, std::string_view text) {
    const Ref<Context> own = New<ContextMap>();
    own->SetItem("Coins", Cost);
    mTexts.insert_or_assign(std::string(key), own->Process(text));
    return *this;
}

SpendConfirmInitData& SpendConfirmInitData::For(const Context& thing, std::string_view name) {
    const std::string title = StringUtil::StripHTML(thing.Process(name));
    // without a title, the popup keeps its usual one
    if (!Trimmed(title).empty()) mTexts.insert_or_assign("title", title);
    const Context* type = &thing;
    for (const char* place : {"type", "researchItem"})
        if (const Context* own = thing.Exists(place); own && own->Item("type")) type = own;
    for (const char* picture : PICTURES) mTexts.insert_or_assign(picture, type->GetValueOrElse(picture, ""));
    return *this;
}

SpendConfirmInitData& SpendConfirmInitData::Besides(
    const Context* cost, std::string_view text, const std::string& parts) {
    std::string others = cost ? PriceInWords(*cost) : "";
    others += (others.empty() || parts.empty() ? "" : ", ") + parts;
    return others.empty() ? *this : SetText("text", Context::Filled(text, {others}));
}

SpendConfirmInitData& SpendConfirmInitData::At(std::string_view price, int times) {
    mPricePath = price;
    mTimes = times;
    return *this;
}

void SpendConfirmInitData::Confirm() const {
    constexpr int NO_PRICE = std::numeric_limits<int>::max();
    const int64_t one = mPricePath.empty() ? 0 : Context::Root().GetValueOrElse(mPricePath, NO_PRICE),
                  now = mPricePath.empty() ? Cost : one * mTimes;
    const bool isOff = now < 0 || now > Cost || (OnConfirm && OnConfirm->IsCallbackTargetDisposed());
    const Ref<Call> answer = isOff ? OnCancel : OnConfirm;
    if (isOff) PriceQuote::ShowNothingBought(mTexts.at("title"));
    if (answer) answer->Process();
}

void SpendConfirmInitData::Show() const {
    Context& node = Node();
    node.SetItem("Coins", Cost);
    node.SetItem("hideCheckbox", HideCheckbox || !CanDisableWarning() ? 1 : 0);
    node.SetItem("hideCancel", HideCancel ? 1 : 0);
    node.SetItem("showZeroAsFree", 0);
    node.SetItem("showWarning", WarnsAgain ? 1 : 0);
    for (const auto& [key, text] : mTexts) node.SetPlainText(key, text);
}

static bool HasCoins(int cost) {
    return cost <= Context::Root().GetValueOrElse("instances.base.Coins.cur", std::numeric_limits<int>::max());
}

// Players are always asked if they lack coins, or if the server doesn't let them switch these popups off.
bool SpendConfirmInitData::CanLoadDialog() {
    const bool isWanted = AlwaysShow || !HasCoins(Cost)
        || (Cost > 0
            && (!CanDisableWarning() || ClientSettingsManager::Inst().GetSettingOrElse(WARNING_SETTING, true)));
    if ((Cost > 0 || ShowZeroAsFree) && isWanted) return DialogInitProperties::CanLoadDialog();
    mIsAnswered = true;
    if (OnConfirm) OnConfirm->Process();
    return false;
}

void SpendConfirmInitData::OnDialogLoaded(DialogController* dialog) {
    if (!dialog && !std::exchange(mIsAnswered, true) && OnCancel) OnCancel->Process();
}

void SpendConfirmInitData::DialogWillBeQueued() {
    LogFunnel(AnalyticsFunnelPhases::PHASE_START, "open_dialog");
    DialogInitProperties::DialogWillBeQueued();
}

void SpendConfirmInitData::LogFunnel(std::string_view phase, std::string_view step) const {
    const Ref<ValueMap> about = New<ValueMap>();
    about->Set("uielement", SceneObjectPath);
    about->Set("coins", Cost);
    if (phase == AnalyticsFunnelPhases::PHASE_END) about->Set("show_warning", WarnsAgain);
    AnalyticsService::Inst().LogFunnel("spend_confirm", phase, step, AnalyticsReason, about);
}

// ---- The popup ----

class SpendConfirmationPopupController : public DialogController {
    DESCRIBED(SpendConfirmationPopupController, DialogController)
    METHOD(OnConfirmClick);
    METHOD(OnCancelButtonClick);
    METHOD(OnGetCoinsClick);
    METHOD(OnWarningChange);
    DESCRIBED_END
public:
    void InitDialog(SpendConfirmInitData& record) {
        mData = &record;
        record.WarnsAgain = !CanDisableWarning()
            || ClientSettingsManager::Inst().GetSettingOrElse(WARNING_SETTING, true);
        record.Show();
    }

    // Another popup of this kind may have replaced the texts while it was in front.
    void OnGainFocus() override {
        if (mData) mData->Show();
        DialogController::OnGainFocus();
    }

    void OnConfirmClick() {
        if (!EndFunnel("confirm_click")) return;
        if (CanDisableWarning()) ClientSettingsManager::Inst().SetSetting(WARNING_SETTING, mData->WarnsAgain);
        const Ref<SpendConfirmInitData> data = mData;
        mIsAnswered = true;
        Close();
        data->Confirm();
    }

    void OnCancelButtonClick() {
        if (EndFunnel("cancel_click")) BackButtonClose();
    }

    void OnGetCoinsClick() {
        const Ref<Call> onGetCoins = mData ? mData->OnGetCoins : nullptr;
        OnCancelButtonClick();
        OpenDialog<CoinStoreInitData>();
        if (onGetCoins) onGetCoins->Process();
    }

    void OnWarningChange() {
        if (!mData) return;
        mData->WarnsAgain = Node().GetValueOrElse("showWarning", 1) == 1;
        const Ref<ValueMap> about = New<ValueMap>();
        about->Set("show_warning", mData->WarnsAgain);
        about->Set("uielement", Object().Path());
        AnalyticsService::Inst().LogUI("enable_coin_spend_warning", about);
    }

    // If the popup has no "no" button and nothing is paid, closing it means "yes".
    void BackButtonClose() override {
        if (std::exchange(mIsAnswered, true) || !mData) return DialogController::BackButtonClose();
        const Ref<Call> answer = mData->HideCancel && mData->Cost < 1 ? mData->OnConfirm : mData->OnCancel;
        DialogController::BackButtonClose();
        if (answer) answer->Process();
    }
protected:
    void OnFrame() override {
        if (mData && mData->Work && mData->Work->IsDisposed()) return OnCancelButtonClick();
        if (mData && mData->CostNow && !HiddenByUIManager())
            Node().SetItem("Coins", std::min(mData->CostNow(), mData->Cost));
    }
    void OnZelDestroy() override {
        EndFunnel("dialog_forced_closed");
        DialogController::OnZelDestroy();
    }
private:
    bool EndFunnel(std::string_view step) {  // only the first call counts
        if (!mData || std::exchange(mHasEnded, true)) return false;
        mData->LogFunnel(AnalyticsFunnelPhases::PHASE_END, step);
        return true;
    }

    Ref<SpendConfirmInitData> mData;
    bool mHasEnded = false, mIsAnswered = false;
};
DESCRIBE(SpendConfirmationPopupController)

void RegisterSpendConfirmation(DialogRegistration& registration, const RegisteredDialog& row) {
    RegisteredDialogs::Add<SpendConfirmationPopupController, SpendConfirmInitData>(registration, row);
}

}  // namespace qd
