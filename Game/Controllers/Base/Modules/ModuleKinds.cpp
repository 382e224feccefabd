#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BonusNodeController.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/BaseProcesses.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/StringFormat.h"

namespace qd {

// Returns the menu's tag that `tags` has for `value`, or `orElse` if there is none.
static std::string MenuTagFor(std::string_view value,
    std::initializer_list<std::pair<std::string_view, std::string_view>> tags, std::string_view orElse) {
    const auto found = std::ranges::find(tags, value, [](const auto& tag) { return tag.first; });
    return std::string(found == tags.end() ? orElse : found->second);
}

// ---- Production ----

void ProductionModuleController::Init() {
    ModuleController::Init();
    if (!Node().Exists("prod")) {
        ProgressProcess::WriteDefaultData(*Node().Get("prod"));
        Node().SetItem("prod.amount", 0.f);  // the mine's storage is shown even before the mine is finished
    }
    Node().SetItem("prod.hourly", Node().GetValueOrElse("type.rate", 0));
    OnPositionUpdated.Add<&ProductionModuleController::FindDeposit>(this);
    OnGridSizeUpdated.Add<&ProductionModuleController::FindDeposit>(this);
}

const LineTable<ProductionModuleController> ProductionModuleController::EVENTS(
    {
        // how much was moved from the mine to the player's storage
        {decltype(EVENTS)::On<&ProductionModuleController::ResponseOnBanked>("b")},
    },
    2);

bool ProductionModuleController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || ModuleController::DispatchEvent(line);
}

std::string ProductionModuleController::GetContextMenuTag() const {
    const std::string produces = CurrentContext() ? Node().GetValueOrElse("type.produces", "") : std::string();
    return MenuTagFor(produces, {{"Ore", "Bank_Ore"}, {"Rads", "Bank_Helium3"}}, "Production");
}

void ProductionModuleController::OnInitialBaseDataLoaded() {
    FindDeposit();
    ModuleController::OnInitialBaseDataLoaded();
}

// Returns on which side of a building a cell is, or `None` if the cell doesn't touch the building. `cell` is relative
// to the building's first cell, and `ground` is the building's size in cells.
static MiningArmDirection SideAt(const Vector2& cell, const Vector2& ground) {
    const bool isAhead = cell.x >= 0 && cell.x < ground.x, isAside = cell.y >= 0 && cell.y < ground.y;
    if (isAhead && cell.y == ground.y) return MiningArmDirection::LeftTop;
    if (isAhead && cell.y == -1) return MiningArmDirection::RightBottom;
    if (isAside && cell.x == -1) return MiningArmDirection::RightTop;
    if (isAside && cell.x == ground.x) return MiningArmDirection::LeftBottom;
    return MiningArmDirection::None;
}

void ProductionModuleController::UpdateMiningArm(bool isActive) {
    const auto cellOf = [](const IGridPositionableController& object) {
        return Vector2(std::nearbyint(object.GridPos().x), std::nearbyint(object.GridPos().y));
    };
    if (const Ref<BonusNodeController> last = mDeposit.Hold())
        last->OnDisposed.Remove<&ProductionModuleController::FindDeposit>(this);
    mDeposit = nullptr;
    auto direction = MiningArmDirection::None;
    const Ref<BaseController> base = Controller();
    if (!base || IsDisposed()) return;
    const Ref<BonusNodeController> deposit = base->FindObj<BonusNodeController>([&](const BonusNodeController& node) {
        const auto side = SideAt(cellOf(node) - cellOf(*this), max(GridSize(), Vector2(1)));
        if (node.IsDisposed() || side == MiningArmDirection::None) return false;
        direction = side;
        return true;
    });
    if (deposit) {
        mDeposit = deposit.Get();
        deposit->OnDisposed.Add<&ProductionModuleController::FindDeposit>(this);
    }
    const bool isSame = direction == mMiningArmDirection && isActive == mMiningArmActive;
    mMiningArmDirection = direction;
    mMiningArmActive = isActive;
    if (!isSame) OnMiningArmDirectionChanged.Raise(direction, isActive);
}

// ---- Gold mine ----

void GoldMineController::Init() {
    ModuleController::Init();
    const Ref<Context> node = CurrentContext();
    node->SetItem("canUpgrade", 0);
    node->SetItem("requiredPoints", node->GetValueOrElse("type.upgradesTo.requiredUpgradePoints", -1));
    node->SetItem("upgradePoints", 0.f);
    ShowUpgradePoints();
    GoldProductionProcess::WriteDefaultData(*node->Get("prod"));
    for (const char* key : {"prod.full", "prod.paused"}) node->SetItem(key, 0);
    node->SetItem("prod.hourly", node->GetValueOrElse("type.rate", 0));
}

const LineTable<GoldMineController> GoldMineController::LINES{
    // what the mine is doing, and how much of this work is done
    {decltype(LINES)::On<&GoldMineController::ResponseOnGoldMineActivity>("gma")},
};
const LineTable<GoldMineController> GoldMineController::EVENTS(
    {
        // how much was moved from the mine to the player's storage
        {decltype(EVENTS)::On<&GoldMineController::ResponseOnBanked>("b")},
    },
    2);

bool GoldMineController::Dispatch(Tokens line) {
    return LINES.Dispatch(*this, line) || ModuleController::Dispatch(line);
}

bool GoldMineController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || ModuleController::DispatchEvent(line);
}

void GoldMineController::ResponseOnGoldMineActivity(
    LineSubject, std::string_view tag, double elapsed, int duration, bool paused) {
    ResponseOnInstanceActivity(tag, duration, tag == "prod" && duration > 0 ? elapsed / duration : elapsed, paused);
}

Ref<ProgressProcess> GoldMineController::MakeProduction() { return New<GoldProductionProcess>(CurrentContext()); }

void GoldMineController::OnPropertySet(std::string_view name, const Value& value) {
    int canUpgrade = 0;
    if (const Ref<BaseController> base = Controller(); base && name == "canUpgrade" && value.Read(canUpgrade))
        base->OnGoldMineReadyForUpgrade.Raise(*this, canUpgrade == 1);
    const bool isPoints = name == "upgradePoints" || name == "requiredPoints";
    if (isPoints) ShowUpgradePoints();
    ModuleController::OnPropertySet(name, value);
    if (isPoints) TriggerContextMenuStateChange();
}

void GoldMineController::ShowUpgradePoints() {
    Context& node = *CurrentContext();
    const float points = node.GetValueOrElse("upgradePoints", 0.f),
                required = node.GetValueOrElse("requiredPoints", 0.f);
    const float percent = required > 0 ? std::clamp(points / required * 100, 0.f, 100.f) : 0;
    node.SetItem("displayPerc", StringUtil::FormatPercentageStrInt(percent));
}

// ---- Laboratories, the bridge, minefields and workshops ----

std::string ResearchModuleController::GetContextMenuTag() const {
    const std::string field = CurrentContext() ? Node().GetValueOrElse("type.techType", "") : std::string();
    return MenuTagFor(field,
        {{"NAL", "Research_Ship"}, {"TAL", "Research_Tech"}, {"WEL", "Research_Weapon"},
            {"ACA", "Research_Base_Officer"}},
        "Research");
}

void ResearchModuleController::TriggerContextMenuStateChange() {
    const std::string_view state = GetCurrentStateTag();
    if (Context* node = CurrentContext()) {
        const bool isAvailable = IsPowered()
            && (state == "idle" ? !node->GetValueOrElse("type.techType", "").empty() : state == "research");
        node->SetItem("labAvailable", isAvailable ? 1 : 0);
    }
    ModuleController::TriggerContextMenuStateChange();
}

void OutpostController::Init() {
    ModuleController::Init();
    UpdateMaxLevel();
}

void OutpostController::UpdateMaxLevel() {
    if (CurrentContext()) Node().SetItem("isMaxLevel", IsMaxLevel() ? 1 : 0);
}

void OutpostController::ResponseOnUpgradeComplete(LineSubject subject, std::string_view oldType) {
    const auto readLevel = [this] { return CurrentContext() ? CurrentContext()->GetValueOrElse("type.level", 0) : 0; };
    const int level = readLevel();
    ModuleController::ResponseOnUpgradeComplete(subject, oldType);
    if (readLevel() != level) FireBaseEvents::LogBridgeLevelAchieved(readLevel());
    UpdateMaxLevel();
}

bool MinefieldController::DispatchEvent(Tokens line) {
    if (line.size() < 3 || line[2] != "d") return ModuleController::DispatchEvent(line);
    Dispose();
    return true;
}

void WorkshopController::Init() {
    ModuleController::Init();
    Node().SetItem("crafting", "static.consumable");
    Node().SetItem("craftingRecipe", "");
    Node().SetItem("hasAdjacent", 1);
}

void WorkshopController::OnPropertySet(std::string_view name, const Value& value) {
    if (name == "craftingRecipe") Node().SetItem("crafting", ">!/objects." + std::string(value.Text()));
    ModuleController::OnPropertySet(name, value);
}

std::vector<ModuleController*> WorkshopController::GetPreferredAdjacentPlacementTargets() const {
    std::vector<ModuleController*> factories;
    if (const Ref<BaseController> base = Controller())
        for (const auto& factory : base->FindAllObjectsOf<ShipFactoryController>()) factories.push_back(factory.Get());
    return factories;
}

bool WorkshopController::CanOpenCrafting() {
    return doors::RootView::FeatureState(GameFeatureController::FLAG_CRAFTING) != 0;
}

OPEN_TO_TAB WorkshopController::DetermineWorkshopTab(std::string_view invCategory) {
    if (invCategory.empty()) return OPEN_TO_TAB::CRAFTING;
    if (invCategory == "TimeToken" && doors::RootView::FeatureState(GameFeatureController::FLAG_TIME_TOKENS) != 0)
        return OPEN_TO_TAB::TIME_TOKENS;
    const bool isMaterial = invCategory == "Element" || ConsumableController::IsCraftingMaterial(invCategory);
    return isMaterial ? OPEN_TO_TAB::MATERIALS : OPEN_TO_TAB::INVENTORY;
}

}  // namespace qd
