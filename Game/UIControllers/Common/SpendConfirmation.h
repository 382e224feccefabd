#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

class Context;

// The question before the player's coins are spent:
//     UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(cost, Call::Make<&Store::Buy>(this, itemId), &Object(),
//     "store_purchase_" + itemId));
// Where nothing is to be asked, the call runs at once: without a cost, or once the player has switched the question
// off. Make it right before it is asked: all share one place in the data tree.
struct SpendConfirmInitData : DialogInitProperties {
    SpendConfirmInitData(int cost, Ref<Call> onConfirm, const SceneObject* source, std::string_view analyticsReason);
    // what the coins buy, by its own name
    SpendConfirmInitData& For(const Context& thing, std::string_view name = "[name]");
    // "title", "text", "cancelText" or "confirmText"
    SpendConfirmInitData& SetText(std::string_view key, std::string_view text);
    void SetHideCancel(bool isHidden);
    void SetHideDisableCheckbox(bool isHidden);
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
    void LogFunnel(std::string_view phase, std::string_view step) const;

    const int Cost;
    const Ref<Call> OnConfirm;
    Ref<Call> OnCancel;  // also by the Back key; not when all dialogs close
    const std::string SceneObjectPath, AnalyticsReason;
    bool AlwaysShow = false, ShowZeroAsFree = false;  // both: also what costs nothing is asked
    bool HideCancel = false;
    static Context& Node();
};

struct DialogRow;
void RegisterSpendConfirmation(DialogRegistration& registration, const DialogRow& row);

}  // namespace qd
