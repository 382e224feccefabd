#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"
#include <map>

namespace qd {

class Context;

// The question before the player's coins are spent:
//     UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(cost, Call::Make<&Store::Buy>(this, itemId), &Object(),
//     "store_purchase_" + itemId));
// What is asked about is what is paid at most: `At` says where its price stands, and if that has risen before the
// player says yes, nothing is ordered, and they read so. Where nothing is to be asked, the call runs at once: without a
// cost, or once the player has switched the question off. Each is answered once at most; one that can't be asked, as
// another of its kind is open, is answered "no".
struct SpendConfirmInitData : DialogInitProperties {
    SpendConfirmInitData(int cost, Ref<Call> onConfirm, const SceneObject* source, std::string_view analyticsReason);
    // what the coins buy, by its own name
    SpendConfirmInitData& For(const Context& thing, std::string_view name = "[name]");
    // where in the data tree the price of one stands, and how many are bought; without this the call checks the price
    // itself
    SpendConfirmInitData& At(std::string_view price, int times = 1);
    // "title", "text", "cancelText", "confirmText", "playerId" of whom it is about, "ruins" where the damaged buildings
    // are to be seen
    SpendConfirmInitData& SetText(std::string_view key, std::string_view text);
    void SetHideCancel(bool isHidden) { HideCancel = isHidden; }
    void SetHideDisableCheckbox(bool isHidden) { HideCheckbox = isHidden; }
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
    void OnDialogLoaded(DialogController* dialog) override;
    void Confirm() const;
    void LogFunnel(std::string_view phase, std::string_view step) const;
    // into "dialog.goldSpendConfirm", which all questions share: so whenever this one comes to the front
    void Show() const;

    const int Cost;
    const Ref<Call> OnConfirm;
    Slot<int()> CostNow;   // of what gets cheaper while the question is there
    Ref<Disposable> Work;  // the question goes once this has ended
    Ref<Call> OnCancel;    // also by the Back key; not when all dialogs close
    Ref<Call> OnGetCoins;  // after `OnCancel`, on the way to the coin store: asks for a new offer
    const std::string SceneObjectPath, AnalyticsReason;
    bool AlwaysShow = false, ShowZeroAsFree = false;  // both: also what costs nothing is asked
    bool HideCancel = false, HideCheckbox = false;
    bool WarnsAgain = true;  // as the player has ticked it
private:
    std::map<std::string, std::string, std::less<>> mTexts;  // by their keys, filled
    std::string mPricePath;
    int mTimes = 1;
    bool mIsAnswered = false;
};

struct DialogRow;
void RegisterSpendConfirmation(DialogRegistration& registration, const DialogRow& row);

}  // namespace qd
