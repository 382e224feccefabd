#include "Game/UIControllers/Crafting/ScrapPersistentComponentDialog.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Prices/ResourceStorage.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ScrapPersistentComponentDialogController)

static constexpr std::string_view SCRAP_DIALOG = "dialog.scrapPersistentComp";

void ScrapPersistentComponentDialogController::InitDialog(ScrapPersistentComponentInitData& record) {
    mItemId = record.ItemType;
    isToken = record.IsToken;
    Context& root = Context::Root();
    const Context* item = root.Exists("objects." + mItemId);
    if (!item) return Close();
    root.ClearData(SCRAP_DIALOG);
    const Ref<Context> dialog = root.Get(SCRAP_DIALOG);
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_MAIN) {
        const std::string type = "instances.base." + std::string(resource) + ".type.";
        const Ref<Context> shown = dialog->Get(resource);
        shown->SetItem("name", root.GetValueOrElse(type + "name", ""));
        shown->SetItem("icon", root.GetValueOrElse(type + "resIcon", ""));
        shown->SetItem("worth", GetRefundVal(resource));
        if (GetRefundVal(mSelectedRestype) < 1) mSelectedRestype = resource;
    }
    m_Resources->SelectButtonByIdentifier(mSelectedRestype);
    dialog->SetItem("name", item->GetValueOrElse("name", ""));
    dialog->SetItem("rarity", item->GetValueOrElse("rarity", 0));
    dialog->SetItem("imagePath", item->GetValueOrElse("rootPath", ""));
    m_Quantity->OnQuantityChanged.Add<&ScrapPersistentComponentDialogController::SetAmount>(this);
    m_Resources->OnItemSelected.Add<&ScrapPersistentComponentDialogController::OnSelectResources>(this);
    Object().Get<ContextPathComponent>()->SetPath("/" + std::string(SCRAP_DIALOG));
    doors::RootView::OnBaseChanged.Add<&ScrapPersistentComponentDialogController::Refresh>(this);
    Refresh();
}

// Called when anything in the base has changed.
void ScrapPersistentComponentDialogController::Refresh() {
    const Context* item = Context::Root().Exists("objects." + mItemId);
    if (IsDisposed() || !item) return;
    const int most = item->GetValueOrElse(isToken ? "consumableInstance.count" : "numFreeTotal", 0);
    Context::Root().SetItem(std::string(SCRAP_DIALOG) + ".max", most);
    m_Quantity->SetMost(most);
    SetAmount(m_Quantity->Quantity());
}

int ScrapPersistentComponentDialogController::GetRefundVal(std::string_view resource) const {
    return Context::Root().GetValueOrElse(
        "objects." + mItemId + (isToken ? ".productType.refund." : ".refund.") + std::string(resource), 0);
}

void ScrapPersistentComponentDialogController::SetAmount(int amount) {
    const Ref<Context> dialog = Context::Root().Get(SCRAP_DIALOG);
    dialog->SetItem("amount", amount);
    for (const std::string_view resource : BaseNames::RESOURCE_TYPES_MAIN) {
        const Ref<Context> shown = dialog->Get(resource);
        const ResourceStorage store(resource);
        const Refund refund(GetRefundVal(resource) * amount, store);
        shown->SetItem("max", store.Most);
        shown->SetItem("original", store.Held);
        shown->SetItem("gain", refund.Gained);
        shown->SetItem("lost", refund.Lost);
        shown->SetItem("cur", refund.Stored);
    }
    OnSelectResources(mSelectedRestype);
}

void ScrapPersistentComponentDialogController::OnSelectResources(std::string_view resource) {
    mSelectedRestype = resource;
    const Ref<Context> dialog = Context::Root().Get(SCRAP_DIALOG);
    dialog->SetItem("selected", mSelectedRestype);
    dialog->SetItem("gainRes", dialog->GetValueOrElse(mSelectedRestype + ".name", ""));
    dialog->SetItem("gainAmount", dialog->GetValueOrElse(mSelectedRestype + ".gain", 0));
    dialog->SetItem("lostAmount", dialog->GetValueOrElse(mSelectedRestype + ".lost", 0));
}

void ScrapPersistentComponentDialogController::OnConfirm() {
    const Ref<Context> dialog = Context::Root().Get(SCRAP_DIALOG);
    if (dialog->GetValueOrElse("max", 0) < 1) return;
    const int lost = dialog->GetValueOrElse("lostAmount", 0);
    const std::string kind = lost < 1 ? "confirm" : "warning";
    const std::string text = "[/s.scrap_persistent_" + kind;
    doors::Popups::Add({.Tag = kind == "confirm" ? "scrapPersistentConfirm" : "scrapPersistentWarning",
        .Title = text + "_title]",
        .Message = dialog->Process(text + "_message]"),
        .Buttons = {{"[/s.scrap_keep]", "no"}, {"[/s.crafting_scrap]", "yes", ButtonType::Red}},
        .Callback = PopupCall::Make<&ScrapPersistentComponentDialogController::OnConfirmScrap>(this, lost)});
}

void ScrapPersistentComponentDialogController::OnConfirmScrap(std::string_view button, int toldLost) {
    const Ref<WorkshopController> workshop = ItemActions::Workshop();
    if (button != "yes" || !workshop) return;
    if (Context::Root().GetValueOrElse(std::string(SCRAP_DIALOG) + ".lostAmount", 0) > toldLost)
        // The storage is fuller than before, so the player would lose more than the popup has said. It opens again with
        // the new amount.
        return OnConfirm();
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    const char* held = isToken ? "consumableInstance.count" : "numFreeTotal";
    PendingOrder::Send(fmt::format("[/objects.{}.{}]", mItemId, held), [&] {
        if (isToken) comms->ScrapTokenConfirm(workshop->Id(), mItemId, mSelectedRestype, m_Quantity->Quantity());
        else comms->ScrapRIConfirm(workshop->Id(), mItemId, mSelectedRestype, m_Quantity->Quantity());
    });
    Close();
}

static const RegisteredDialog SCRAP_DIALOGS[] = {
    {"ScrapPersistentComponent", 45, 0, "UIAssets/Crafting/ScrapPersistentComponentDialog.template",
        &RegisteredDialogs::Add<ScrapPersistentComponentDialogController, ScrapPersistentComponentInitData>},
};
static const RegisteredDialogs SCRAP(SCRAP_DIALOGS);

}  // namespace qd
