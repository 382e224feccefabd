#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include <map>

namespace qd {

class Context;

// Asks the player before their coins are spent:
//     UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(cost, Call::Make<&Store::Buy>(this, itemId), &Object(),
//     "store_purchase_" + itemId));
// The player never pays more than the price in the question: if the price at the path that `At` gives has risen by the
// time of the answer, nothing is bought, and a message says so. If there is no cost, or if the player has switched such
// questions off, the call runs at once. If another question of the same kind is open, the answer is "no".
struct SpendConfirmInitData : DialogInitProperties {
    SpendConfirmInitData(int cost, Ref<Call> onConfirm, const SceneObject* source, std::string_view analyticsReason);
    // What the coins buy, with its name.
    SpendConfirmInitData& For(const Context& thing, std::string_view name = "[name]");
    // The path of the price for one item, and how many are bought. Without this, the call must check the price itself.
    SpendConfirmInitData& At(std::string_view price, int times = 1);
    // The key is "title", "text", "cancelText", "confirmText", "playerId" for the player whom it is about, or "ruins"
    // for the place where damaged buildings are shown.
    SpendConfirmInitData& SetText(std::string_view key, std::string_view text);
    void SetHideCancel(bool isHidden) { HideCancel = isHidden; }
    void SetHideDisableCheckbox(bool isHidden) { HideCheckbox = isHidden; }
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
    void OnDialogLoaded(DialogController* dialog) override;
    void Confirm() const;
    void LogFunnel(std::string_view phase, std::string_view step) const;
    // Writes the texts to "dialog.goldSpendConfirm". All such questions share it, so this is repeated whenever this one
    // comes to the front.
    void Show() const;

    const int Cost;
    const Ref<Call> OnConfirm;
    Slot<int()> CostNow;   // returns the present price if it can fall while the question is open
    Ref<Disposable> Work;  // the question closes when this object is disposed
    Ref<Call> OnCancel;    // also called for the Back key, but not when all dialogs close
    // called after `OnCancel` when the player goes to the coin store, so that the question can be asked again
    Ref<Call> OnGetCoins;
    const std::string SceneObjectPath, AnalyticsReason;
    // `AlwaysShow`: the question is shown even if the player has switched such questions off. With `ShowZeroAsFree` as
    // well, it is also shown for free items.
    bool AlwaysShow = false, ShowZeroAsFree = false;
    bool HideCancel = false, HideCheckbox = false;
    bool WarnsAgain = true;  // whether the player wants such questions in future
private:
    std::map<std::string, std::string, std::less<>> mTexts;  // the filled texts by their keys
    std::string mPricePath;
    int mTimes = 1;
    bool mIsAnswered = false;
};

struct DialogRow;
void RegisterSpendConfirmation(DialogRegistration& registration, const DialogRow& row);

}  // namespace qd
