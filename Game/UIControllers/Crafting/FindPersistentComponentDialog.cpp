#include "Game/UIControllers/Crafting/FindPersistentComponentDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Views/Base/DoInBase.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(FindPersistentComponentDialogController)

void FindPersistentComponentDialogController::InitDialog(FindPersistentComponentInitData& record) {
    if (!doors::RootView::Base()) return Close();
    mComponentType = record.ComponentType;
    isToken = record.IsToken;
    Object().Get<ContextPathComponent>()->SetPath("/objects." + mComponentType);
    doors::RootView::OnBaseChanged.Add<&FindPersistentComponentDialogController::PopulateList>(this);
    PopulateList();
}

// Called again when the base changes.
void FindPersistentComponentDialogController::PopulateList() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (IsDisposed() || !base) return;
    ShowWhoCanBeRefitted(*base);
    std::vector<std::string> paths = isToken
        ? ComponentController::GetEquippedListOfType(*base, mComponentType)
        : PersistentComponentController::GetEquippedListOfPersistentType(*base, mComponentType);
    SortItemsList(paths);
    for (std::string& path : paths)
        if (!path.starts_with('/')) path.insert(0, "/");
    m_Table->ShowItems(paths);
}

// Sorts the list. Ships and buildings that can be refitted now come first.
void FindPersistentComponentDialogController::SortItemsList(std::vector<std::string>& paths) {
    std::ranges::stable_sort(paths, {}, [](const std::string& path) {
        const Context& root = Context::Root();
        return std::tuple(!root.GetValueOrElse(path + ".whyNoRefit", "").empty(),
            root.GetValueOrElse(path + ".type.sortOrder", 0), root.GetValueOrElse(path + ".type.objectorder", 0));
    });
}

// Sets "whyNoRefit" of each ship to the reason why the ship can't be refitted now.
void FindPersistentComponentDialogController::ShowWhoCanBeRefitted(const BaseController& base) {
    for (const auto& ship : base.FindAllObjectsOf<BaseShipController>())
        if (ship->CurrentContext()) ship->Node().SetItem("whyNoRefit", WhyNoWorkOn(*ship));
}

static void Refit(const std::string& id) {
    const Ref<BaseShipController> ship = FindInBase<BaseShipController>(id);
    const Ref<ModuleController> module = FindInBase<ModuleController>(id);
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    if (ship) OpenDialog<RefitShipInitData>(ship->Id());
    else if (module && module->IsPowered() && module->GetCurrentStateTag() == "idle") module->EditModule();
    else if (module) LocateModule(id);  // the building's menu says why the building can't be refitted
}

void FindPersistentComponentDialogController::OnRefitPressed() {
    const std::string id = Context::Root().GetValueOrElse(m_RightPanel->ChosenPath() + ".Id", "");
    if (!id.empty()) DoInBase(Call::Make<&Refit>(nullptr, id));
}

void FindPersistentComponentDialogController::OnFleetPressed() {
    const std::string id = Context::Root().GetValueOrElse(m_RightPanel->ChosenPath() + ".Id", "");
    if (const Ref<BaseShipController> ship = FindInBase<BaseShipController>(id)) ShowFleetOf(*ship);
}

void FindPersistentComponentDialogController::OnInfoPressed() {
    if (const std::string path = m_RightPanel->ChosenPath(); !path.empty()) OpenDialog<ItemPopupInitData>(path);
}

void FindPersistentComponentDialogController::OnHelpPressed() {
    if (!CheckAndTell(BaseWork::SHIPS)) return;
    CloseAll();
    OpenDialog<EditNewShipInitData>();
}

static const RegisteredDialog FIND_DIALOGS[] = {
    {"FindPersistentComponent", 45, 0, "UIAssets/Crafting/FindPersistentComponentDialog.template",
        &RegisteredDialogs::Add<FindPersistentComponentDialogController, FindPersistentComponentInitData>},
};
static const RegisteredDialogs FIND(FIND_DIALOGS);

}  // namespace qd
