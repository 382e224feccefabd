#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include <map>

namespace qd {

class Context;

// A popup that asks the player before their coins are spent:
//     UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(
//         cost, Call::Make<&Store::Buy>(this, itemId), &Object(), "store_purchase_" + itemId));
// If there is nothing to pay, or if the player has switched these popups off, the call runs at once. If `At` was called
// with the path of the price, nothing is bought when the price has risen meanwhile. If such a popup is open already,
// the answer to the new question is "no".
struct SpendConfirmInitData : DialogInitProperties {
    SpendConfirmInitData(int cost, Ref<Call> onConfirm, const SceneObject* source, std::string_view analyticsReason);
    // Sets the item that the coins buy, and its name.
    SpendConfirmInitData& For(const Context& thing, std::string_view name = "[name]");
    // Sets the path of the price for one item, and how many are bought. Without this, `OnConfirm` must check the price
    // itself.
    SpendConfirmInitData& At(std::string_view price, int times = 1);
    // Names what is paid besides the coins, such as "900 Ore, 1 × Hull frame". `cost` is the whole price without items,
    // `parts` names the items, and `text` is the question. Does nothing if only coins are paid.
    SpendConfirmInitData& Besides(
        const Context* cost, std::string_view text = "[/s.order_now_question]", const std::string& parts = {});
    // The key is "title", "text", "cancelText", "confirmText", "playerId" (the player whom the popup is about) or
    // "ruins" (where the damaged buildings are listed).
    SpendConfirmInitData& SetText(std::string_view key, std::string_view text);
    void SetHideCancel(bool isHidden) { HideCancel = isHidden; }
    void SetHideDisableCheckbox(bool isHidden) { HideCheckbox = isHidden; }
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
    void OnDialogLoaded(DialogController* dialog) override;
    void Confirm() const;
    void LogFunnel(std::string_view phase, std::string_view step) const;
    // Writes the texts to "dialog.goldSpendConfirm". All popups of this kind use the same place.
    void Show() const;

    const int Cost;
    const Ref<Call> OnConfirm;
    Slot<int()> CostNow;   // returns the present price; only set for prices that can fall while the popup is open
    Ref<Disposable> Work;  // the popup closes when this object is disposed
    Ref<Call> OnCancel;    // also called for the Back key, but not when all dialogs close
    // called after `OnCancel` when the player opens the coin store
    Ref<Call> OnGetCoins;
    const std::string SceneObjectPath, AnalyticsReason;
    // `AlwaysShow`: the popup opens even if the player has switched these popups off. If `ShowZeroAsFree` is also set,
    // it opens for free items, too.
    bool AlwaysShow = false, ShowZeroAsFree = false;
    bool HideCancel = false, HideCheckbox = false;
    bool WarnsAgain = true;  // whether the player wants to see these popups in future
private:
    std::map<std::string, std::string, std::less<>> mTexts;
    std::string mPricePath;
    int mTimes = 1;
    bool mIsAnswered = false;
};

struct RegisteredDialog;
void RegisterSpendConfirmation(DialogRegistration& registration, const RegisteredDialog& row);

}  // namespace qd
