/*
 * Follows the player's way through the store's dialogs as one analytics funnel. Opening a dialog
 * puts its tag on a stack, and the first one starts the funnel; while it is active, further
 * openings, back steps and purchases go through `Send`, which adds the session id and the stack.
 * Going back from the last dialog or closing them all ends it. `Send` reads the stack, so the end
 * is sent before the stack is emptied.
 */
#include "Game/UIControllers/Common/StoreFlow.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(StoreFlowDialogController)
DESCRIBE(StoreFlowScrollingCardDialogController)

static constexpr std::string_view STORE_FLOW_ANALYTICS_NAME = "store_flow";

std::string StoreFlowAnalyticsManager::GetCurrentDialogStack() const {
    std::string text;
    // The test comes before the decrement, so the unsigned index stops after 0, and an empty stack
    // gives an empty text.
    for (size_t i = mDialogStack.size(); i-- > 0;) text += (text.empty() ? "" : "::") + mDialogStack[i];
    return text;
}

void StoreFlowAnalyticsManager::Send(
    Text phase, Text step, Text reason, const More& data, const AnalyticsPurchaseData* bought) {
    const auto about = New<ValueMap>();
    about->Items = {{"store_session_id", mStoreSessionId}, {"dialog_stack", GetCurrentDialogStack()}};
    if (bought) {
        about->Set("purchaseCategory", bought->PurchaseCategory);
        about->Set("type", bought->Type);
        about->Set("cost", bought->Cost);
        about->Set("quantity", bought->Quantity);
    }
    // Extra values only fill names that are still free, so they can't replace the session id, the
    // stack or the purchase.
    if (data)
        for (const auto& [name, value] : data->Items)
            if (!about->Find(name)) about->Set(name, value);
    const std::string shown = mDialogStack.empty() ? "" : mDialogStack.back();
    AnalyticsService::Inst().LogFunnel(
        STORE_FLOW_ANALYTICS_NAME, phase, step, shown + "::" + std::string(reason), about);
}

void StoreFlowAnalyticsManager::End(Text reason, const More& data) {
    // The flag is cleared in the same step, so a second call sends nothing until a new funnel
    // starts.
    if (std::exchange(mIsFunnelActive, false))
        Send(AnalyticsFunnelPhases::PHASE_END, "ui_flow_concluded", reason, data);
}

void StoreFlowAnalyticsManager::PerformedDialogOpen(Text tag, const More& data) {
    mDialogStack.emplace_back(tag);
    if (mIsFunnelActive) return Send(AnalyticsFunnelPhases::PHASE_STEP, "dialog_open", "subsequent_open", data);
    if (const Context* market = Context::Root().Exists("instances.base.ItemMarket")) {
        // The id is read before the server is asked to raise it, and the whole flow keeps it.
        // Without market data the previous id stays.
        mStoreSessionId = market->GetValueOrElse("storeSessionId", -1);
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
            comms->RequestIncrementStoreSessionId();
    }
    mIsFunnelActive = true;
    Send(AnalyticsFunnelPhases::PHASE_START, "new_flow_started", "new_open", data);
}

void StoreFlowAnalyticsManager::PerformedDialogBackAction(Text tag, const More& data) {
    static constexpr Logger log = Log::GetLoggerForClass<StoreFlowAnalyticsManager>();
    if (mDialogStack.empty()) return;
    if (mDialogStack.size() == 1) End("dialog_closed", data);
    else if (mIsFunnelActive) Send(AnalyticsFunnelPhases::PHASE_STEP, "dialog_back", "back_button_selected", data);
    // The front tag is removed even if it differs from `tag`; a mismatch is logged and skips the
    // last event.
    const std::string closed = std::move(mDialogStack.back());
    mDialogStack.pop_back();
    if (closed != tag)
        return log.Remote("ERROR.StoreFlowAnalyticsManager.PerformedDialogBackAction",
            "Dialog tag for the back button analytics event does not match the expected dialog in the current stack. "
            "Expected: ",
            tag, " Actual: ", closed);
    // With StoreMenu and MarketItem on the stack, closing MarketItem sends
    // "MarketItem::back_button_selected" and then "StoreMenu::subsequent_open".
    if (mIsFunnelActive) Send(AnalyticsFunnelPhases::PHASE_STEP, "dialog_open", "subsequent_open", data);
}

void StoreFlowAnalyticsManager::PerformedDialogCloseAll(const More& data) {
    End("all_closed", data);
    mDialogStack.clear();
}

void StoreFlowAnalyticsManager::PerformPurchaseWithinDialog(const AnalyticsPurchaseData& bought, const More& data) {
    if (mIsFunnelActive) Send(AnalyticsFunnelPhases::PHASE_STEP, "purchase", "purchase", data, &bought);
}

void StoreFlowAnalyticsManager::Forget(Text tag) {
    const auto found = std::find(mDialogStack.rbegin(), mDialogStack.rend(), tag);
    // `base()` points one element past the one found, hence `next`. Of two equal tags, the one
    // nearer the front dialog goes. The funnel stays active.
    if (found != mDialogStack.rend()) mDialogStack.erase(std::next(found).base());
}

void StoreFlowAnalyticsManager::SendPlain(Text step, Text key, Text value) {
    const auto data = New<ValueMap>();
    data->Items = {{"name", STORE_FLOW_ANALYTICS_NAME}, {"step", step}, {std::string(key), value}};
    AnalyticsService::Inst().LogEvent(STORE_FLOW_ANALYTICS_NAME, *data);
}

}  // namespace qd
