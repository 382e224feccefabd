#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/CostLine.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/ResourceStorage.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Asks the player before a building is recycled. If the building stores resources, the dialog says how much of them
// will be lost.
class RecycleModuleController : public DialogController {
    DESCRIBED(RecycleModuleController, DialogController)
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, RecycleInfoText);
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, RefundPath);
    REQUIRED_FIELD(WeakRef<CostLine>, Refunds);
    METHOD(OnRecycleClicked);
    DESCRIBED_END
public:
    void InitDialog(RecycleModuleInitData& record);
    void OnRecycleClicked();
private:
    void Refresh();
    std::string mModuleId;
    bool mRefundLost = false;
};
DESCRIBE(RecycleModuleController)

void RecycleModuleController::InitDialog(RecycleModuleInitData& record) {
    const auto* module = FindInBase<ModuleController>(record.ModuleId);
    if (!module) return Close();
    mModuleId = record.ModuleId;
    const Context& node = module->Node();
    Object().Get<ContextPathComponent>()->SetPath(module->Path());
    // for a mine, the player also gets the resources that are stored in it
    if (node.Exists("prod.prodRefund")) {
        Refunds->m_Cost = "prodRefund";
        RefundPath->SetPath("prod");
    }
    doors::RootView::OnBaseChanged.Add<&RecycleModuleController::Refresh>(this);
    Refresh();
}

// Called when anything in the base has changed.
void RecycleModuleController::Refresh() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (IsDisposed() || !base) return;
    const auto* module = base->FindObj<ModuleController>(mModuleId);
    if (!module) return Close();
    const Context& node = module->Node();
    const bool isMine = node.Exists("prod.prodRefund") != nullptr;
    mRefundLost = false;
    const int storage = node.GetValueOrElse("type.globalStorage", 0);
    const bool isVoidStorage = node.GetValueOrElse("type.globalStorageType", "") == "Void";
    const std::string produces = node.GetValueOrElse("type.produces", "");
    // how much the player will lose, because there is less storage room without this building
    int overflow = 0;
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_MAIN) {
        const bool isStoredHere = (resource == BaseNames::RESOURCE_VOID) == isVoidStorage;
        ResourceStorage store(resource);
        if (isStoredHere) store.Most -= storage;
        if (isStoredHere && storage > 0 && (produces.empty() || produces == resource))
            overflow += std::max(store.Held - store.Most, 0);
        const std::string place = (isMine ? "prod.prodRefund." : "type.refund.") + std::string(resource);
        const int refund = node.GetValueOrElse(place, 0);
        if (Refund(refund, store).Lost > 0) mRefundLost = true;
    }
    // reusable parts go back to the inventory
    const bool hasParts = std::ranges::any_of(module->EquipedComponents(), [](const EquipedComponent& part) {
        const Context* type = DefinitionOf(TypeNameOf(part));
        return type && !PersistentComponentController::IsPersistentComponentWithToken(*type);
    });
    const char* text = hasParts ? "[/s.recycledialog_fitted]" : "[/s.recycledialog_standard]";
    if (node.Exists("prod")) text = "[/s.recycledialog_miner]";
    if (storage > 0 && isVoidStorage && overflow > 0) text = "[/s.recycledialog_antimatter_full]";
    if (storage > 0 && !isVoidStorage)
        text = overflow > 0 ? "[/s.recycledialog_storage_full]" : "[/s.recycledialog_storage]";
    const Ref<Context> about = Context::Root().Get("dialog.recycle");
    about->SetItem("name", node.GetValueOrElse("type.name", ""));
    about->SetItem("resAmount", overflow);
    RecycleInfoText->SetText(about->Process(text));
    Context::Root().ClearData("dialog.recycle");
}

void RecycleModuleController::OnRecycleClicked() {
    CloseAll();
    BaseOrders::RecycleBuilding(
        mModuleId, mRefundLost ? BaseOrders::LossWarning::NEEDED : BaseOrders::LossWarning::NOT_NEEDED);
}

static const RegisteredDialog RECYCLE_DIALOG[] = {
    {"Recycle Module", 50, 10, "UIAssets/Construct/RecycleModuleDialog.template",
        &RegisteredDialogs::Add<RecycleModuleController, RecycleModuleInitData>},
};
static const RegisteredDialogs RECYCLE(RECYCLE_DIALOG);

}  // namespace qd
