#include "Game/UIControllers/Common/ClaimAmount.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Common/Controls/QuantityPicker.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr std::string_view SHOWN = "dialog.claimAmount";

static int MostToClaim(std::string_view prizePath) {
    const Context* prize = Context::Root().Exists(prizePath);
    return prize ? prize->GetValueOrElse("mostToClaim", 0) : 0;
}

static PriceQuote QuoteOf(std::string_view prizePath) {
    const Context* prize = Context::Root().Exists(prizePath);
    if (!prize) return {};
    return {prize->GetValueOrElse("reward.type", ""), {{"points", prize->GetValueOrElse("type.cost", 0)}}};
}

// ---- Prizes for which there is no room ----

// The tag of the popup that warns the player if their storage has no room for all items. Empty if there is room.
static std::string WarningFor(const Context& prize, int amount) {
    const int comes = prize.GetValueOrElse("type.numPerClaim", 1) * amount;
    const std::string tag = prize.GetValueOrElse("reward.tag", "");
    if (tag == "Resource" && prize.Exists("reward.instance"))
        return prize.GetValueOrElse("reward.instance.cur", 0) + comes > prize.GetValueOrElse("reward.instance.max", 0)
            ? "nesmiss"
            : "";
    return tag == "Consumable" && comes > GameContextUtils::GetRemainingInLife(prize.At("reward")) ? "ltcexd" : "";
}

// Takes the prize once the player has confirmed. The prize may have changed meanwhile.
static void Take(std::string_view prizePath, int amount, const PriceQuote& each, const Ref<CallWith<int>>& claim) {
    if (amount <= MostToClaim(prizePath) && each.Covers(QuoteOf(prizePath))) claim->Process(amount);
    else PriceQuote::ShowNothingBought("[/objects." + each.Item + ".name:X]");
}

static void OnAnswer(
    std::string_view button, std::string prizePath, int amount, PriceQuote each, Ref<CallWith<int>> claim) {
    if (button == "yes") Take(prizePath, amount, each, claim);
}

static void TakeOrWarn(
    std::string_view prizePath, int amount, const PriceQuote& each, const Ref<CallWith<int>>& claim) {
    const Context* prize = Context::Root().Exists(prizePath);
    const std::string warning = prize ? WarningFor(*prize, amount) : "";
    if (warning.empty()) return Take(prizePath, amount, each, claim);
    doors::Popups::Show({.Tag = warning,
        .Callback = PopupCall::Make<&OnAnswer>(nullptr, std::string(prizePath), amount, each, claim),
        .ContextPath = std::string(prizePath) + ".reward"});
}

void ClaimAmount::Claim(std::string_view prizePath, Ref<CallWith<int>> claim) {
    const int most = MostToClaim(prizePath);
    if (most == 1) return TakeOrWarn(prizePath, 1, QuoteOf(prizePath), claim);
    if (most < 1) return;
    const auto question = New<ClaimAmountInitData>(prizePath, std::move(claim));
    PutInFront(*question);
    UIManager::Inst().QueueDialog(question);
}

// ---- Choosing how many ----

class ClaimAmountDialog : public DialogController {
    DESCRIBED(ClaimAmountDialog, DialogController)
    REQUIRED_FIELD(WeakRef<QuantityPicker>, m_Quantity);
    METHOD(OnClaimClick);
    DESCRIBED_END
public:
    void InitDialog(ClaimAmountInitData& record) {
        mPrizePath = record.PrizePath;
        mClaim = record.OnClaim;
        mEach = QuoteOf(mPrizePath);
        ShowCost(1);
        Object().Get<ContextPathComponent>()->SetPath(mPrizePath);
        m_Quantity->OnQuantityChanged.Add<&ClaimAmountDialog::ShowCost>(this);
    }

    void OnClaimClick() {
        const int amount = m_Quantity->Quantity();
        Close();
        if (amount > 0) TakeOrWarn(mPrizePath, amount, mEach, mClaim);
    }
protected:
    void OnFrame() override {
        if (mClaim && MostToClaim(mPrizePath) < 1) Close();
    }
private:
    void ShowCost(int amount) const {
        const Context* prize = Context::Root().Exists(mPrizePath);
        if (!prize) return;
        const Ref<Context> shown = Context::Root().Get(SHOWN);
        shown->SetItem("cost", amount * prize->GetValueOrElse("type.cost", 0));
        shown->SetItem("comes", amount * prize->GetValueOrElse("type.numPerClaim", 1));
    }

    std::string mPrizePath;
    Ref<CallWith<int>> mClaim;
    PriceQuote mEach;  // the price and the contents of one prize, as the player has seen them
};
DESCRIBE(ClaimAmountDialog)

static const RegisteredDialog CLAIM_DIALOGS[] = {
    {"ClaimAmount", 45, 0, "UIAssets/UI/Popups/ClaimAmount.template",
        &RegisteredDialogs::Add<ClaimAmountDialog, ClaimAmountInitData>},
};
static const RegisteredDialogs CLAIM(CLAIM_DIALOGS);

}  // namespace qd
