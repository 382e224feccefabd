#include "Game/UIControllers/Crafting/ConsumableRecycleDialog.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Prices/ResourceStorage.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ConsumableRecycleController)

static constexpr std::string_view DIALOG = "dialog.TimeTokensRecycle";

void ConsumableRecycleController::InitDialog(ConsumableRecycleInitData& record) {
    const Ref<ConsumableController> consumable = FindInBase<ConsumableController>(record.ConsumableId);
    if (!consumable || consumable->IsDisposed()) return Close();
    mController = consumable.Get();
    consumable->OnDisposed.Add<&ConsumableRecycleController::Close>(this);
    Context::Root().ClearData(DIALOG);
    Context::Root().Get(DIALOG)->SetItem("type", ">!/" + consumable->FullContextStr() + ".type");
    CalculateCost(1);
    Object().Get<ContextPathComponent>()->SetPath("/" + std::string(DIALOG));
    m_Quantity->SetMost(consumable->Count());
    m_Quantity->OnQuantityChanged.Add<&ConsumableRecycleController::CalculateCost>(this);
    doors::RootView::OnBaseChanged.Add<&ConsumableRecycleController::Refresh>(this);
}

// Called when anything in the base has changed.
void ConsumableRecycleController::Refresh() {
    const Ref<ConsumableController> consumable = mController.Hold();
    if (IsDisposed() || !consumable || consumable->IsDisposed()) return;
    m_Quantity->SetMost(consumable->Count());
    CalculateCost(m_Quantity->Quantity());
}

void ConsumableRecycleController::CalculateCost(int quantity) {
    const Ref<ConsumableController> consumable = mController.Hold();
    if (!consumable || !consumable->CurrentContext()) return;
    const Context& item = consumable->Node();
    const Ref<Context> dialog = Context::Root().Get(DIALOG);
    int lost = 0;
    for (const std::string_view type : BaseNames::RESOURCE_TYPES_MAIN) {
        const std::string resource(type);
        const int each = item.GetValueOrElse(
            "refund." + resource + ".cost", item.GetValueOrElse("type.refund." + resource, 0));
        if (each == 0) continue;
        const Refund refund(each * quantity, ResourceStorage(resource));
        const Ref<Context> shown = dialog->Get("refund." + resource);
        shown->SetItem("type", ">!/objects." + resource);
        shown->SetItem("cost", refund.Gained);
        shown->SetItem("waste", refund.Lost);
        lost += refund.Lost;
    }
    dialog->SetItem("count", quantity);
    dialog->SetItem("resAmount", lost);
    dialog->SetItem("name", item.GetValueOrElse("type.name", ""));
    mRefundLost = lost > 0;
    RecycleInfoText->SetText(dialog->Process(
        mRefundLost ? "[/s.recycle_consumable_storage_full]" : "[/s.recycle_consumable_dialog_storage]"));
}

static void Recycle(std::string_view id, int quantity) {
    AudioEngine::PlayBank("uimodulerecycle");
    PendingOrder::Send(
        fmt::format("[/instances.base.{}.count]", id), [&] { doors::RootView::BaseComms()->Scrap(id, quantity); });
}

static void OnLossConfirmed(std::string_view button, std::string_view id, int quantity) {
    if (button == "ok" || button == "yes") Recycle(id, quantity);
}

void ConsumableRecycleController::OnRecycleClicked() {
    const Ref<ConsumableController> consumable = mController.Hold();
    const int quantity = m_Quantity->Quantity();
    Close();
    if (!consumable || consumable->IsDisposed() || quantity < 1) return;
    if (!mRefundLost) return Recycle(consumable->Id(), quantity);
    doors::Popups::Add(
        {.Tag = "scraprefundloss", .Callback = PopupCall::Make<&OnLossConfirmed>(nullptr, consumable->Id(), quantity)});
}

static const RegisteredDialog RECYCLE_DIALOGS[] = {
    {"Recycle TimeToken", 45, 0, "UIAssets/Crafting/RecycleConsumableDialog.template",
        &RegisteredDialogs::Add<ConsumableRecycleController, ConsumableRecycleInitData>},
};
static const RegisteredDialogs RECYCLE(RECYCLE_DIALOGS);

}  // namespace qd
