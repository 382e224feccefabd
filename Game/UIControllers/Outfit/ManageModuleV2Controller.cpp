#include "Game/UIControllers/Outfit/ManageModuleV2Controller.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include <fmt/format.h>

namespace qd {

DESCRIBE(ManageModuleV2Controller)

void ManageModuleV2Controller::InitDialog(ManageModuleInitData& record) {
    const Ref<BaseController> base = doors::RootView::Base();
    auto* design = base ? base->FindObj<EditModuleController>(record.DesignId) : nullptr;
    if (!design) return Close();
    base->OnNewEditModule.Add<&ManageModuleV2Controller::ReloadDialogFromController>(this);
    doors::RootView::OnBaseChanged.Add<&ManageModuleV2Controller::ResponseOnChange>(this);
    m_Area->OnOrdersChanged.Add<&ManageModuleV2Controller::Refresh>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&ManageModuleV2Controller::ResponseOnCombat>(this);
    ReloadDialogFromController(*design);
}

void ManageModuleV2Controller::ReloadDialogFromController(EditModuleController& design) {
    if (mEditModuleController.Get() == &design) return;
    mEditModuleController = &design;
    mModuleId = design.Node().GetValueOrElse("_inherits.Id", "");
    m_BuildPathComponent->SetPath(design.Path());
    m_Area->SetDesign(&design);
    m_Area->m_Slots->OnPaperdollSlotsLoadedComplete.Remove<&ManageModuleV2Controller::SuggestWeapon>(this);
    m_Area->m_Slots->OnPaperdollSlotsLoadedComplete.Add<&ManageModuleV2Controller::SuggestWeapon>(this);
    m_Stats->CacheStatsList();
    Refresh();
}

// If the present mission requires a weapon that fits here, adds it to the design. The player can still choose another
// weapon.
void ManageModuleV2Controller::SuggestWeapon() {
    if (!Design() || m_Area->m_Slots->Slots().empty() || !std::exchange(mMaySuggest, false)) return;
    const std::string gun = m_Area->WeaponFor(Context::Root().GetValueOrElse("hud.missionTarget", ""));
    if (!gun.empty()) m_Area->Suggest(gun);
}

EditModuleController* ManageModuleV2Controller::Design() const {
    const Ref<EditModuleController> design = mEditModuleController.Hold();
    return design && !design->IsDisposed() ? design.Get() : nullptr;
}

void ManageModuleV2Controller::BackButtonClose() {
    m_Area->LeaveFor("[/s.outfit_leave]", Call::Make<&ManageModuleV2Controller::Close>(this));
}

void ManageModuleV2Controller::OnZelDestroy() {
    if (EditModuleController* design = Design()) design->Cancel();
    DialogController::OnZelDestroy();
}

// ---- Ordering the refit ----

static ModuleController* ModuleBeingRefitted() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->Queues().GetCurrentBuildingModule(BaseNames::BUILD_QUEUE_EDIT) : nullptr;
}

void ManageModuleV2Controller::ResponseOnChange() {
    const bool isThere = mModuleId.empty() || FindInBase<ModuleController>(mModuleId);
    if (Design() && isThere) Refresh();
    else Close();  // the server has closed the design, or the building no longer exists
}

// Returns a text for the player that says why the building can't be refitted now, for example because it is being
// upgraded. Empty if it can.
static std::string ReasonAgainstRefit(std::string_view moduleId) {
    const auto* module = FindInBase<ModuleController>(moduleId);
    const ProgressWithCostProcess* work = module ? module->CurrentProcess() : nullptr;
    if (module && WaitsForRepair(*module)) return Context::Root().Process("[/s.outfit_damaged]");
    if (!work || work->IsPaused() || module->GetCurrentStateTag() == "unpow") return {};
    return module->Node().Process(fmt::format("[/s.base_page_state_{}]", module->GetCurrentStateTag()));
}

void ManageModuleV2Controller::Refresh() {
    EditModuleController* design = Design();
    const std::string work = ReasonAgainstRefit(mModuleId);
    Context::Root().SetItem("dialog.outfit.work", work);
    const bool isPossible = design && design->Node().GetValueOrElse("changed", 0) == 1 && design->IsMassOk()
        && !m_Area->IsOrdering() && !ModuleBeingRefitted() && work.empty() && !doors::RootView::BaseInCombat();
    if (design)
        m_Order->SetOrder({.Item = design->Path(),
            .Worker = design->Node().GetValueOrElse("_inherits.Id", ""),
            .Reason = "editmodule",
            .Send = Order::Sender::Make<&ManageModuleV2Controller::Refit>(this, design),
            .IsPossible = isPossible,
            .AskFirst = CallWith<Ref<Call>>::Make<&OutfitArea::AskAboutLoss>(m_Area.Get())});
}

void ManageModuleV2Controller::Refit(Order::Way way, Ref<EditModuleController> design) {
    if (design.Get() != Design()) return PriceQuote::ShowNothingBought("[/s.outfit_module_refit]");
    if (way == Order::Way::BUYS_MISSING) return design->BuyResourcesAndRefit();
    mEditModuleController = nullptr;
    m_Area->SetDesign(nullptr);
    OutfitArea::NoteChangesOrdered(design->Id());
    design->RefitModule(way == Order::Way::AT_ONCE);
}

// ---- While another building is being refitted ----

void ManageModuleV2Controller::OnExistingProcessInstantPressed() {
    FinishWorkIn(BaseNames::BUILD_QUEUE_EDIT, &Object(), "edit_accelerateblocker");
}

void ManageModuleV2Controller::OnExistingProcessCancelPressed() {
    if (ModuleController* busy = ModuleBeingRefitted())
        BaseOrders::OnCancelProcess(*busy, BuildQueues::TagOfWorkIn(BaseNames::BUILD_QUEUE_EDIT));
}

static const RegisteredDialog MANAGE_DIALOG[] = {
    {"Manage Module", 50, 10, "UIAssets/Outfit/ManageModuleV2Dialog.template",
        &RegisteredDialogs::Add<ManageModuleV2Controller, ManageModuleInitData>},
};
static const RegisteredDialogs MANAGE(MANAGE_DIALOG);

}  // namespace qd
