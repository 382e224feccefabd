#include "Game/UIControllers/Ships/FleetsDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseFleetController.h"
#include "Game/Controllers/Base/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/FleetLaunch.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(FleetsDialog)
DESCRIBE(FleetShipCard)

static Ref<BaseFleetController> FindFleet(std::string_view id) {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->FindObj<BaseFleetController>(id) : nullptr;
}
static std::string IdIn(std::string_view path) { return std::string(path.substr(path.rfind('.') + 1)); }

void FleetsDialog::Open() { UIManager::Inst().QueueDialog("FleetManager", "UIAssets/Templates/Ships/FleetsDialog.template", DialogLoadCall::EmptyCall(), 50, 10); }
bool FleetsDialog::CanOpen() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base && base->GetMainBaseObject(BaseNames::TAG_REPAIRYARD) && !doors::RootView::BaseInCombat();
}

void FleetsDialog::OnCreated() {
    DialogController::OnCreated();
    if (!CanOpen()) return Close();
    doors::RootView::OnBaseCombatStateChanged.Add<&FleetsDialog::ResponseOnCombat>(this);
    const Ref<BaseController> base = doors::RootView::Base();
    base->OnFleetConfigurationChanged.Add<&FleetsDialog::ResponseOnChange>(this);
    base->OnNewShipController.Add<&FleetsDialog::ResponseOnChange>(this);
    m_Fleets->OnItemSelected.Add<&FleetsDialog::ResponseOnFleet>(this);
    m_Ships->OnItemSelected.Add<&FleetsDialog::ResponseOnShip>(this);
    std::vector<Ref<BaseFleetController>> fleets = base->FindAllObjectsOf<BaseFleetController>();
    std::ranges::stable_sort(fleets, {}, [](const Ref<BaseFleetController>& fleet) { return fleet->Node().GetValueOrElse("index", 0); });
    for (const auto& fleet : fleets) m_Fleets->AddItem(Value("/" + fleet->FullContextStr()));
    m_Fleets->OnDataUpdated();
    if (!fleets.empty()) ResponseOnFleet({}, fleets.front()->FullContextStr());
}
void FleetsDialog::OnZelDestroy() {
    mMoves->Dispose();
    DialogController::OnZelDestroy();
}

void FleetsDialog::ResponseOnFleet(const Value& /*item*/, std::string_view path) {
    if (path.empty()) return;
    mFleetId = IdIn(path);
    m_Fleet->SetPath("/instances.base." + mFleetId);
    mHasChanged = true;
}
// Into the first free place.
void FleetsDialog::ResponseOnShip(const Value& /*item*/, std::string_view path) {
    const Ref<BaseFleetController> fleet = FindFleet(mFleetId);
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<BaseShipController> ship = base && !path.empty() ? base->FindObj<BaseShipController>(IdIn(path)) : nullptr;
    if (!fleet || !ship) return;
    const auto ships = fleet->GetFleetShips();
    for (int slot = 0; slot < BaseFleetController::MAX_SHIPS; ++slot)
        if (const auto found = ships.find(slot); found == ships.end() || !found->second->IsAvailableShip()) return void(mMoves->Put(*ship, *fleet, slot));
}
void FleetsDialog::TakeOut(int slot) {
    const Ref<BaseFleetController> fleet = FindFleet(mFleetId);
    if (!fleet) return;
    const auto ships = fleet->GetFleetShips();
    if (const auto found = ships.find(slot); found != ships.end() && found->second->IsAvailableShip()) mMoves->TakeOut(*found->second);
}

void FleetsDialog::OnFrame() {
    if (!std::exchange(mHasChanged, false) && !TimeManager::TimeFifthSecondPassed) return;
    Refresh();
}
void FleetsDialog::Refresh() {
    const Ref<BaseFleetController> fleet = FindFleet(mFleetId);
    const Ref<BaseController> base = doors::RootView::Base();
    if (!fleet || !base) return;
    const auto ships = fleet->GetFleetShips();
    int slot = 0;
    for (const auto& child : m_Slots->Children())
        if (auto* card = child->Get<FleetShipCard>()) {
            const auto found = ships.find(slot);
            card->Show(found != ships.end() && found->second->IsAvailableShip() ? "/" + found->second->FullContextStr() : "", slot);
            ++slot;
        }
    std::vector<std::string> free;
    for (const auto& ship : base->FindAllObjectsOf<BaseShipController>())
        if (!ship->IsInFleet() && ShipMoves::WhyNot(ship.Get()) == ShipMoves::Obstacle::NONE) free.push_back("/" + ship->FullContextStr());
    if (std::exchange(mFree, free) != free) {
        m_Ships->Clear();
        for (const std::string& path : free) m_Ships->AddItem(Value(path));
        m_Ships->OnDataUpdated();
    }
    m_Repair->SetButtonEnabled(fleet->GetState() == BaseFleetController::STATE_DAMAGED);
    m_Recall->SetActive(!fleet->IsDocked());
    m_Launch->Object().SetActive(fleet->IsDocked());
    m_Launch->SetButtonEnabled(FleetLaunch::WhyNot(fleet.Get()) == FleetLaunch::Obstacle::NONE);
}

void FleetsDialog::OnRepairClick() {
    const Ref<BaseFleetController> fleet = FindFleet(mFleetId);
    if (fleet) fleet->RepairFleet(doors::RootView::Base()->GetMainBaseObject(BaseNames::TAG_REPAIRYARD)->Id(), false);
}
void FleetsDialog::OnLaunchClick() { (void)FleetLaunch::LaunchFleet(FindFleet(mFleetId).Get()); }
void FleetsDialog::OnRecallClick() {
    if (const Ref<BaseFleetController> fleet = FindFleet(mFleetId)) fleet->RecallFleet();
}

// ---- A place ----

void FleetShipCard::Show(const std::string& shipPath, int slot) {
    mSlot = slot;
    m_Empty->SetActive(shipPath.empty());
    m_Ship->Object().SetActive(!shipPath.empty());
    if (!shipPath.empty() && m_Ship->Path() != shipPath) m_Ship->SetPath(shipPath);
}
void FleetShipCard::OnShipClick() {
    if (auto* dialog = Object().GetAbove<FleetsDialog>()) dialog->TakeOut(mSlot);
}

}  // namespace qd
