#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Events/Activities/ActivityTargetMarks.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Controllers/Base/TimeTokenController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Controllers/Meta/FleetLocator.h"
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Stats/FleetForce.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static std::string TypeAt(std::string_view path) {
    return Context::Root().GetValueOrElse(std::string(path) + ".type", "");
}

static Ref<DialogInitProperties> InfoOf(const Context& item) {
    const std::string type = item.GetValueOrElse("type", ""), tag = item.GetValueOrElse("tag", "");
    if (tag == "MysteryBox") return New<MysteryBoxInfoInitData>(type);
    if (tag == "FleetCommander") return New<FleetCommanderInfoInitData>(type);
    if (tag == "LootTable") return New<PossibleLootInitData>(std::vector{std::string(type)});
    if (ExpressionManager::Inst().Lookup("ShouldShowItemInfoButton([invCategory])").Holds(item))
        return New<ItemPopupInitData>("/objects." + type);
    return nullptr;
}

bool ItemActions::HasInfo(const Context& item) { return InfoOf(item) != nullptr; }

void ItemActions::ShowInfo(const Context& item) {
    const Ref<DialogInitProperties> record = InfoOf(item);
    if (!record) {
        const std::string description = item.GetValueOrElse("description", "");
        if (!description.empty())
            doors::Popups::Show({.Tag = "item", .Title = item.GetValueOrElse("name", ""), .Message = description});
        return;
    }
    PutInFront(*record);
    UIManager::Inst().QueueDialog(record);
}

bool ItemActions::HasItems() {
    return FindInBase<BaseObjectController>([](const BaseObjectController& object) {
        if (object.IsDisposed()) return false;
        const auto* consumable = dynamic_cast<const ConsumableController*>(&object);
        return consumable
            ? consumable->HaveValidAmount()
            : dynamic_cast<const MysteryBoxController*>(&object) || dynamic_cast<const TimeTokenController*>(&object)
                || dynamic_cast<const PersistentComponentController*>(&object);
    });
}

static OPEN_TO_TAB WorkshopTabOf(std::string_view type) {
    const Context* item = DefinitionOf(type);
    if (!item) return OPEN_TO_TAB::MATERIALS;
    const std::string tag = item->GetValueOrElse("tag", ""),
                      category = tag == "TimeToken" ? tag : item->GetValueOrElse("invCategory", "");
    return category.empty() ? OPEN_TO_TAB::INVENTORY : WorkshopController::DetermineWorkshopTab(category);
}

void ItemActions::ShowHeld(OPEN_TO_TAB page, std::string_view type) {
    const auto workshop = New<CraftingInitData>(page == OPEN_TO_TAB::DONT_CARE ? WorkshopTabOf(type) : page);
    const auto isOfType = [&](const ObjectController& one) {
        return one.CurrentContext() && one.Node().GetValueOrElse("type.type", "") == type;
    };
    const auto* item = type.empty() ? nullptr : FindInBase<ObjectController>(isOfType);
    const bool isListed = item && !dynamic_cast<const PersistentComponentController*>(item);
    if (isListed) workshop->Item = item->Path();
    // reusable parts and consumables are selected by their definition
    else if (!type.empty()) workshop->Item = "/objects." + std::string(type);
    UIManager::Inst().QueueDialog(workshop);
}

// ---- The workshop ----

Ref<WorkshopController> ItemActions::Workshop() { return FindInBase<WorkshopController>(); }

void ItemActions::Craft(std::string_view recipeType, bool isInstant) {
    if (const Ref<WorkshopController> workshop = Workshop(); workshop && !recipeType.empty())
        doors::RootView::BaseComms()->CraftItem(workshop->Id(), recipeType, isInstant);
}

void ItemActions::BuyResourcesAndCraft(std::string_view recipeType) {
    if (const Ref<WorkshopController> workshop = Workshop(); workshop && !recipeType.empty())
        doors::RootView::BaseComms()->PurchaseResourcesAndCraft(workshop->Id(), recipeType);
}

// ---- Boxes ----

MysteryBoxController* ItemActions::BoxOf(std::string_view path) {
    const std::string type = TypeAt(path);
    return !type.empty() ? FindInBase<MysteryBoxController>([&](const MysteryBoxController& box) {
        return !box.IsDisposed() && box.Node().GetValueOrElse("type.type", "") == type;
    })
                         : nullptr;
}

void ItemActions::OpenBoxes(MysteryBoxController& box, int count, std::string_view openedFrom) {
    if (count > 1) OpenDialog<MysteryUnboxAllInitData>(box.Id(), count);
    else OpenDialog<MysteryUnboxInitData>(box.Id(), openedFrom);
}

void ItemActions::ShowBoxes(const MysteryBoxController& box) {
    const auto inventory = New<CraftingInitData>(OPEN_TO_TAB::INVENTORY);
    inventory->Item = box.Path();
    UIManager::Inst().QueueDialog(inventory);
}

void ItemActions::OpenAllBoxes() { OpenDialog<MysteryUnboxAllInitData>(); }

void ItemActions::ShowBoxInfo(std::string_view path) {
    if (const std::string type = TypeAt(path); !type.empty()) OpenDialog<MysteryBoxInfoInitData>(type);
}

// ---- Time tokens ----

std::string ItemActions::BuildingFor(std::string_view tokenPath) {
    const bool canBeUsed = !tokenPath.empty() && TimeTokens::AreReleased();
    const Context* type = canBeUsed ? Context::Root().Exists(std::string(tokenPath) + ".type") : nullptr;
    return type ? TimeTokens::FindBuildingFor(*type) : "";
}

void ItemActions::UseTimeToken(std::string_view tokenPath) {
    const std::string building = BuildingFor(tokenPath);
    const Ref<BaseController> base = doors::RootView::Base();
    if (building.empty() || !base) return;
    // the queue for repairs of fleets, which can run while the building does other work
    constexpr std::string_view REPAIR = "repairfleet";
    if (Context::Root().GetValueOrElse(std::string(tokenPath) + ".type.queue", "") == REPAIR)
        base->Queues().ShowWorkOf(BaseNames::BUILD_QUEUE_REPAIR);
    else if (Context::Root().GetValueOrElse(building + ".activeProcess.tag", "") == REPAIR)
        base->Queues().ShowWorkOf(BaseNames::BUILD_QUEUE_BUILD);
    OpenDialog<TimeTokensUsageDialogInitData>(building, tokenPath);
}

// ---- Reusable parts ----

// Some reusable parts are made from a token. For them, this returns the token's definition.
static const Context* TokenOrItem(std::string_view path) {
    const Context* item = Context::Root().Exists(path);
    const std::string tag = item ? item->GetValueOrElse("tag", "") : "";
    const bool isReusable = (tag == "Weapon" || tag == "Component") && item->GetValueOrElse("isPersistent", 0) != 0;
    const Context* token = isReusable ? item->Exists("consumableContext.type") : nullptr;
    return token && !token->GetValueOrElse("type", "").empty() ? token : item;
}

static bool IsToken(const Context& item) { return item.GetValueOrElse("tag", "") == "Consumable"; }

bool ItemActions::IsReusable(const Context& item) {
    const std::string tag = item.GetValueOrElse(IsToken(item) ? "productType.tag" : "tag", "");
    return tag.find("Persistent") != tag.npos
        || (IsToken(item) ? tag == "Weapon" || tag == "Component" : item.GetValueOrElse("isPersistent", 0) != 0);
}

void ItemActions::FindComponent(std::string_view path) {
    if (const Context* item = TokenOrItem(path))
        OpenDialog<FindPersistentComponentInitData>(
            item->GetValueOrElse(IsToken(*item) ? "productType.type" : "type", ""), IsToken(*item));
}

void ItemActions::ScrapComponent(std::string_view path) {
    if (const Context* item = TokenOrItem(path))
        UIManager::Inst().QueueDialog(
            New<ScrapPersistentComponentInitData>(item->GetValueOrElse("type", ""), IsToken(*item)));
}

// ---- Tokens that upgrade a ship ----

bool ItemActions::IsHullToken(const Context& item) {
    return IsToken(item) && item.GetValueOrElse("part1Type.tag", "") == "Hull"
        && item.GetValueOrElse("consumableInstance.displayCount", 0) > 0;
}

void ItemActions::EquipToken(const Context& item) {
    OpenDialog<HullTokenEquipInitData>(item.GetValueOrElse("part1Type.type", ""));
}

// ---- Cores, which are extracted from ships ----

// whether there is a kind of ship from which a core of this type can be taken
static bool IsExtractableFromShips(const std::string& coreType) {
    const auto& hulls = GameState::CurrentLists().CoreLookupDictionary;
    const auto found = hulls.find(coreType);
    return found != hulls.end() && !found->second.empty();
}

bool ItemActions::CanExtractCore(const Context& item) {
    return item.GetValueOrElse("invCategory", "") == "Core"
        && doors::RootView::FeatureState(GameFeatureController::FLAG_CORE_EXTRACTION) != 0
        && IsExtractableFromShips(item.GetValueOrElse("type", ""));
}

void ItemActions::ExtractCore(const Context& item) {
    OpenDialog<CoreExtractionInitData>(item.GetValueOrElse("type", ""));
}

// ---- Recycling items ----

bool ItemActions::CanRecycle(const Context& item) {
    if (!IsToken(item) || IsReusable(item) || item.GetValueOrElse("consumableInstance.displayCount", 0) < 1)
        return false;
    return std::ranges::any_of(BaseNames::RESOURCE_TYPES_MAIN, [&](std::string_view resource) {
        // the refund is in the item's definition, or in the player's own item
        const std::string refund = "refund." + std::string(resource);
        return item.GetValueOrElse(refund, 0) > 0
            || item.GetValueOrElse("consumableInstance." + refund + ".cost", 0) > 0;
    });
}

void ItemActions::Recycle(const Context& item) {
    if (const std::string id = item.GetValueOrElse("consumableInstance.Id", ""); !id.empty())
        BaseOrders::AskToRecycle(id);
}

// ---- Fleets that carry the item ----

// The fleets that usually carry an item are in its definition. That of a blueprint has none, so this returns the
// weakest fleet that may drop a piece. Returns an empty text if there is none.
static std::string UsualFleetWith(const Context& item) {
    const Context* objects = Context::Root().Exists("objects");
    if (item.GetValueOrElse("tag", "") != "Blueprint" || !objects) return item.GetValueOrElse("fleetShowType", "");
    const std::string type = item.GetValueOrElse("type", "");
    const auto isPiece = [&](const Ref<Context>& entry) { return entry->GetValueOrElse("type.type", "") == type; };
    std::string weakest;
    int least = INT_MAX;
    for (const std::string_view name : objects->Keys()) {
        const Context* fleet = objects->Exists(name);
        if (!fleet || fleet->GetValueOrElse("tag", "") != "FleetTemplate") continue;
        const int rank = fleet->GetValueOrElse("rank", 0);
        if (rank < least && std::ranges::any_of(LootEntriesOf(*fleet), isPiece)) weakest = name, least = rank;
    }
    return weakest;
}

bool ItemActions::CanFindFleet(const Context& item) {
    return item.GetValueOrElse("inZezuRoduCount", 0) > 0 || !UsualFleetWith(item).empty();
}

static bool CouldBeBeaten(std::string_view fleetType) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    FleetForce enemy;
    enemy.AddFleet(DefinitionOf(fleetType));
    return !fleets || fleets->CouldBeStrongEnoughFor(enemy);
}

// Finds a fleet from which the player can get the item, in a sector that is open only at times. If the player can also
// get the item elsewhere (`isElsewhere`), fleets that are much too strong are left out.
static std::string FindFleetWithItem(const Context& item, bool isElsewhere) {
    const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
    const int count = item.GetValueOrElse("inZezuRoduCount", 0);
    for (const int i : ContextUtils::NumberedKeys(item.Exists("inZezuRoduList"), count)) {
        const std::string target = item.GetValueOrElse(fmt::format("inZezuRoduList.{}", i), "");
        const size_t end = target.find(':');
        const int sector = FleetLocator::SectorOfActivity(std::string_view(target).substr(0, end));
        const bool isOpen = !sectors || sector == 0 || sectors->StateOf(sector) == SectorState::OPEN;
        if (!target.empty() && isOpen && (!isElsewhere || CouldBeBeaten(std::string_view(target).substr(end + 1))))
            return target;
    }
    return {};
}

void ItemActions::FindFleet(const Context& item) {
    const std::string usual = UsualFleetWith(item);
    std::string target = FindFleetWithItem(item, !usual.empty());
    // If all sectors with the item are closed, `LocatePeakFleet` gets one of them, and shows when it opens.
    if (target.empty() && usual.empty()) target = item.GetValueOrElse("inZezuRoduList.0", "");
    const std::string type = item.GetValueOrElse("type", "");
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    if (!target.empty()) return doors::Maps::LocatePeakFleet(target);
    const Context* wanted = DefinitionOf(usual);
    if (wanted && wanted->GetValueOrElse("tag", "") == "FleetTemplate")
        doors::Maps::LocateFleet(FleetQuery::OfType(usual), 0);
    else
        doors::Maps::LocateFleet({.SoughtBy = FleetQuery::By::MISSION, .Type = usual, .MissionId = "CRAFT:" + type}, 0);
}

}  // namespace qd
