#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/BaseFleetController.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Meta/Fleets/ShipTransfers.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/UIControllers/Common/DetailPane.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/TableSort/TableSortComponent.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Fleets/FleetDialogs.h"
#include "Game/UIControllers/Fleets/FleetRules.h"
#include "Game/Utils/Stats/HullMarks.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Motion.h"

namespace qd {

// Lists the player's ships, from which they choose one for a place in a fleet. One page shows the ships that were used
// last, the other all ships.
class DynamicHullSelectorController : public DialogController {
    DESCRIBED(DynamicHullSelectorController, DialogController)
public:
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<DetailPane>, m_RightPanel);
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Tabs);
    REQUIRED_FIELD(WeakRef<TableSortComponent>, m_SortComponent);
    METHOD(OnFleetButtonPressed);
    METHOD(OnBuildClick);
    METHOD(OnRefitButtonPressed);
    METHOD(OnScrapButtonPressed);
    METHOD(OnInfoPressed);
    METHOD(OnFinishPressed);
    METHOD(OnStopPressed);
    DESCRIBED_END
    void InitDialog(ShipSelectorInitData& record);
    void OnFleetButtonPressed();

    void OnRefitButtonPressed() {
        if (const Ref<BaseShipController> ship = Chosen()) OpenDialog<RefitShipInitData>(ship->Id());
    }

    void OnScrapButtonPressed() {
        if (const Ref<BaseShipController> ship = Chosen()) BaseOrders::AskToRecycle(ship->Id());
    }

    void OnBuildClick();
    // opens a dialog about the ship, in which the player can also upgrade it to the next version
    void OnInfoPressed();
    void OnFinishPressed();
    void OnStopPressed();
protected:
    void OnLoseFocus() override;
    void OnZelDestroy() override;
private:
    static constexpr std::string_view TAB_SETTING = "hull_selector_tab", PLACE_SETTING = "hull_selector_position";

    // If no order is possible, the text `why` is shown in place of the buttons.
    static void Write(const ShipOrders& orders, const std::string& why = {}, std::string_view whyNoRefit = {}) {
        const Ref<Context> shown = Context::Root().Get("dialog.hullSelector");
        shown->WriteTypeReflected(&orders);
        shown->SetItem("why", Context::Root().Process(why));
        shown->SetItem("whyNoRefit", Context::Root().Process(whyNoRefit));
        shown->SetItem("hasOrders", !orders.IsInFactory && why.empty() ? 1 : 0);
    }

    Ref<BaseShipController> Chosen() const;
    void ShowOrders();
    void UpdateTable(DynamicZelTableComponent::Keep keep);
    void ResponseOnBase();

    bool IsRecent() const { return m_Tabs->GetSelectedTab() && m_Tabs->GetSelectedTab()->mTabId == "recent"; }

    void ResponseOnTab();

    void ResponseOnShips() { UpdateTable(DynamicZelTableComponent::Keep::POSITION); }

    void ResponseOnRemoved(ObjectController& object) {
        if (object.Id() == m_RightPanel->ChosenId()) mLostShip = object.Id();
        ResponseOnShips();
    }

    void ResponseOnShipUpgraded(BaseShipController& ship, std::string_view oldId);

    void ResponseOnDoublePress() { OnFleetButtonPressed(); }

    void ResponseOnMoved(bool isDone) { isDone ? Close() : ShowOrders(); }

    std::string mFleetId;
    std::vector<std::string> mFreeShips;  // the ships that belonged to no fleet when the list was filled
    std::string mLostShip;                // if the chosen ship no longer exists, its id
    std::string mWanted;  // the dialog was opened for this ship, which is selected as soon as it is in the list
    int mSlot = 0;
    float mStartPlace = 0;  // the list's scroll position when the dialog was last closed
    const Ref<ShipTransfers> mTransfers = New<ShipTransfers>();
};

// The ships that were used last, the latest first. Ships that are in a fleet again are left out.
static std::vector<const BaseShipController*> RecentShips(const BaseController& base) {
    std::vector<const BaseShipController*> ships;
    for (const std::string& id : ClientSettingsManager::Inst().GetRecentHulls())
        if (const auto* ship = base.FindObj<BaseShipController>(id);
            ship && ship->CurrentContext() && ship->IsAvailableShip() && !ship->IsInFleet())
            ships.insert(ships.begin(), ship);
    return ships;
}

// If the player can have only a limited number of ships, the title shows this limit.
static void WriteTitle() {
    Context& root = Context::Root();
    const int most = doors::RootView::FeatureState(GameFeatureController::FLAG_MAX_HULLS);
    root.SetItem("dialog.hullSelectorTitle",
        Context::Filled(most < 1 ? "[/s.hull_selector]" : "[/s.hull_selector_with_limit]",
            {most < root.GetValueOrElse("hud.numShips", 0) ? "#FF6B57" : "#F1F7FC"}));
}

void DynamicHullSelectorController::InitDialog(ShipSelectorInitData& record) {
    WriteTitle();
    Write(ShipOrders());
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base || !base->FindObj<BaseFleetController>(record.FleetId)) return Close();
    mFleetId = record.FleetId;
    mSlot = record.Slot;
    mWanted = record.ShipId;
    m_SortComponent->ignoreDefaultFilterContextLookups = true;
    m_SortComponent->AddCustomFilter({.Filter = "SIFleet",
        .DisplayName = Context::Root().Process("[/s.fleet_manager_sort_hide_fleet]"),
        .Matches = [](const Context& ship) { return ship.GetValueOrElse("Fleet.index", -1) >= 0; },
        .FilterImage = "ui_icons_hud_fleetmgr_mono",
        .ShowCustomFilter = false});
    m_SortComponent->OnFiltersChanged.Add<&DynamicHullSelectorController::ResponseOnShips>(this);
    base->OnNewShipController.Add<&DynamicHullSelectorController::ResponseOnShips>(this);
    base->OnShipUpgraded.Add<&DynamicHullSelectorController::ResponseOnShipUpgraded>(this);
    base->OnObjectRemoved.Add<&DynamicHullSelectorController::ResponseOnRemoved>(this);
    m_Table->OnItemDoublePress.Add<&DynamicHullSelectorController::ResponseOnDoublePress>(this);
    mTransfers->OnEnded.Add<&DynamicHullSelectorController::ResponseOnMoved>(this);
    mTransfers->OnNoAnswerShown.Add<&DynamicHullSelectorController::ShowOrders>(this);
    m_RightPanel->OnChosen.Add<&DynamicHullSelectorController::ShowOrders>(this);
    doors::RootView::OnBaseChanged.Add<&DynamicHullSelectorController::ResponseOnBase>(this);
    m_Tabs->OnTabSelectedEvent.Add<&DynamicHullSelectorController::ResponseOnTab>(this);
    const ClientSettingsManager& settings = ClientSettingsManager::Inst();
    const bool isRecent = mWanted.empty() && !RecentShips(*base).empty()
        && settings.GetSessionValueOrElse(TAB_SETTING, false);
    m_Tabs->SetStartTab(isRecent ? "recent" : "all");
    mStartPlace = settings.GetSessionValueOrElse(PLACE_SETTING, 0.f);
}

void DynamicHullSelectorController::ResponseOnTab() {
    UpdateTable(DynamicZelTableComponent::Keep::NOTHING);
    const float place = std::exchange(mStartPlace, 0.f);
    if (const std::string ship = std::exchange(mWanted, {}); !ship.empty())
        m_Table->Choose(Value("/instances.base." + ship));
    else if (place > 0) m_Table->SetScrollPosition(place);
}

// When the dialog is destroyed, the list no longer has its scroll position, so it is saved here.
void DynamicHullSelectorController::OnLoseFocus() {
    ClientSettingsManager::Inst().SetSessionValue(PLACE_SETTING, m_Table->ScrollPosition());
    DialogController::OnLoseFocus();
}

void DynamicHullSelectorController::OnZelDestroy() {
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    settings.SetSessionValue(TAB_SETTING, IsRecent());
    m_SortComponent->SaveSettings();
    mTransfers->FinishInBackground();
    DialogController::OnZelDestroy();
}

static std::vector<std::string> FreeShips(const BaseController& base) {
    std::vector<std::string> ids;
    for (const auto& ship : base.FindAllObjectsOf<BaseShipController>())
        if (ship->IsAvailableShip() && !ship->IsInFleet()) ids.push_back(ship->Id());
    return ids;
}

void DynamicHullSelectorController::ResponseOnBase() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (base && !mTransfers->IsUnderWay()) {  // while this dialog moves a ship, the list doesn't change
        const Ref<BaseFleetController> fleet = base->FindObj<BaseFleetController>(mFleetId);
        // If the fleet has left, or its place is taken, the dialog closes.
        if (!ShipTransfers::CanChange(fleet.Get()) || ShipTransfers::IsTaken(*fleet, mSlot)) return Close();
        if (FreeShips(*base) != mFreeShips) UpdateTable(DynamicZelTableComponent::Keep::POSITION);
    }
    ShowOrders();
}

// After an upgrade the ship has another id. For the player it is the same ship, so it is selected again.
void DynamicHullSelectorController::ResponseOnShipUpgraded(BaseShipController& ship, std::string_view oldId) {
    ResponseOnShips();
    const Value path(ship.Path());
    if (oldId != mLostShip || !m_Table->Choose(path)) return;
    if (const DynamicZelTableItem* row = m_Table->GetVisualWithData(path)) Motion::Pulse(row->Object());
    AudioEngine::PlayBank("uishipupgrade");
}

void DynamicHullSelectorController::UpdateTable(DynamicZelTableComponent::Keep keep) {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return Close();
    WriteTitle();
    mFreeShips = FreeShips(*base);
    std::vector<std::string> ships;
    const bool isRecent = IsRecent();
    const std::vector<const BaseShipController*> recent = RecentShips(*base);
    Context::Root().SetItem("dialog.hullSelectorRecent", recent.empty() ? 0 : 1);
    if (isRecent && recent.empty()) return m_Tabs->SelectTabByString("all");  // there are no ships left on this page
    if (isRecent) {
        for (const BaseShipController* ship : recent) ships.push_back(ship->Path());
    } else {
        for (const auto& ship : base->FindAllObjectsOf<BaseShipController>())
            if (ship->CurrentContext() && ship->IsAvailableShip()) ships.push_back(ship->Path());
        // Ships of other fleets aren't counted, since the list shows them only if the player wants to see them.
        m_Table->SetTotalNonFilteredItems(ToInt(mFreeShips.size()));
        m_SortComponent->ScrapeFilters(ships);
        ships = m_SortComponent->SortList(ships);
    }
    m_SortComponent->ToggleSort(!isRecent);
    m_Table->Clear();
    for (const std::string& path : ships) m_Table->AddItem(Value(path));
    const std::string last = m_RightPanel->ChosenPath();
    m_Table->OnDataUpdated(keep);
    // A ship of another fleet isn't selected automatically, so that the player doesn't move it without noticing.
    const Ref<BaseShipController> ship = Chosen();
    if (!ship || !ship->IsInFleet() || m_RightPanel->ChosenPath() == last) return;
    const auto spare = std::ranges::find_if(ships, [this](const std::string& path) {
        return std::ranges::find(mFreeShips, path.substr(path.rfind('.') + 1)) != mFreeShips.end();
    });
    if (spare != ships.end()) m_Table->Choose(Value(*spare));
}

// ---- The selected ship ----

static void OpenUpgradePopup(std::string_view ship) { OpenDialog<HullVersionsInitData>(ship); }

Ref<BaseShipController> DynamicHullSelectorController::Chosen() const {
    return FindInBase<BaseShipController>(m_RightPanel->ChosenId());
}

void DynamicHullSelectorController::ShowOrders() {
    const Ref<BaseShipController> ship = Chosen();
    ShipOrders orders = ship ? ShipOrders::Of(*ship) : ShipOrders();
    std::string why = ship && !orders.IsInFactory ? WhyNoWorkOn(*ship) : "";
    // this text says that a damaged ship can be repaired in a fleet
    if (orders.CanMove && !why.empty()) why = "[/s.hull_token_damaged_free]";
    orders.CanMove = orders.CanMove && !mTransfers->IsAwaited();
    Write(orders, why, WhyNoRefit(ship.Get()));
}

void DynamicHullSelectorController::OnInfoPressed() {
    const Ref<BaseShipController> ship = Chosen();
    if (!ship) return;
    const std::string path = ship->Path();
    const auto record = New<ItemPopupInitData>(path);
    if (HullMarks::AvailableOf(ship->ShipType()).size() > 1)
        record->Actions = {{"[/s.fleets_marks]", Call::Make<&OpenUpgradePopup>(nullptr, path), "button.second"}};
    UIManager::Inst().QueueDialog(record);
}

// Adds the chosen ship to the fleet, even if it belongs to another one.
void DynamicHullSelectorController::OnFleetButtonPressed() {
    const Ref<BaseFleetController> fleet = FindInBase<BaseFleetController>(mFleetId);
    const Ref<BaseShipController> ship = Chosen();
    if (!fleet || !ship || !mTransfers->Put(*ship, *fleet, mSlot)) return;
    AudioEngine::PlayBank("uifleetshipadd");
    ShowOrders();
}

// Finishes the factory's work on the chosen ship for coins.
void DynamicHullSelectorController::OnFinishPressed() {
    FinishWorkIn(BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION, &Object(), "constructship_accelerate");
}

void DynamicHullSelectorController::OnStopPressed() {
    if (const Ref<ModuleController> factory = MainInBase<ModuleController>(BaseNames::TAG_SHIPFACTORY))
        BaseOrders::OnCancelProcess(*factory, BuildQueues::TagOfWorkIn(BaseNames::BUILD_QUEUE_SHIP_CONSTRUCTION));
}

void DynamicHullSelectorController::OnBuildClick() {
    if (!CheckAndTell(BaseWork::SHIPS)) return;
    Close();
    OpenDialog<EditNewShipInitData>();
}

static const RegisteredDialog HULL_DIALOGS[] = {
    {"Hull Selector", 50, 7, "UIAssets/Fleets/DynamicHullSelector.template",
        &RegisteredDialogs::Add<DynamicHullSelectorController, ShipSelectorInitData>},
};
static const RegisteredDialogs HULLS(HULL_DIALOGS);

DESCRIBE(DynamicHullSelectorController)

}  // namespace qd
