#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/ResearchRules.h"
#include "Game/Controllers/Base/Ships/BaseShipController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Controllers/Base/Ships/PersistentComponentController.h"
#include "Game/Data/GameState.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Utils/Stats/SlotRules.h"

namespace qd {
namespace {

bool Contains(const std::string& text, std::string_view part) { return text.find(part) != text.npos; }

}  // namespace

std::string PartCatalogue::CategoryOf(std::string_view itemType) {
    constexpr std::string_view REPLACEMENT = "RPL_";
    // the type without the level at its end
    std::string name(itemType.substr(0, itemType.size() - std::min<size_t>(itemType.size(), 3)));
    for (size_t at = name.find(REPLACEMENT); at != name.npos; at = name.find(REPLACEMENT))
        name.erase(at, REPLACEMENT.size());
    return name;
}

bool PartCatalogue::IsSeen(const std::string& itemType) {
    const Context* item = DefinitionOf(itemType);
    if (!item) return false;
    const Context& root = Context::Root();
    if (root.GetValueOrElse("objects.RES_" + itemType + ".techVersion", -1)
        > root.GetValueOrElse("instances.base.GameFeatures.tech", -1))
        return false;
    if (Contains(item->GetValueOrElse("dependsOn", ""), "Unobtainium")
        || (Contains(item->GetValueOrElse("tag", ""), "Weapon")
            && !item->GetValueOrElse("conditionalTrigger", "").empty()))
        return false;
    if (PersistentComponentController::IsPersistentComponent(*item))
        return PersistentComponentController::PlayerHasComponent(*item, false)
            && GameContextUtils::IsBaseModuleRestrictionMet(*item);
    return ConsumableController::HasToken(*item) || !BlueprintHelper::IsBlueprintOrCreatedByBlueprint(*item)
        || BlueprintHelper::GetNumPieces("BLU_" + item->GetValueOrElse("type", "")) > 0;
}

bool PartCatalogue::IsMadeFor(const Context& item, const BaseObjectController& object) {
    const Context* type = object.CurrentContext() ? object.Node().Exists("type") : nullptr;
    if (!type || SlotRules::FindFor(SlotRules::SlotsOf(*type), item) < 0) return false;
    const std::string restriction = item.GetValueOrElse("equipCategoryRestriction", ""),
                      category = type->GetValueOrElse("equipCategory", "");
    if (!restriction.empty() && !category.empty() && !Contains(restriction, category)) return false;
    if (const auto* ship = dynamic_cast<const BaseShipController*>(&object)) return ship->CheckEquipRestrictions(item);
    const auto* module = dynamic_cast<const ModuleController*>(&object);
    return module && (item.GetValueOrElse("equipSlotRestriction", "") != "MS" || module->CanEquipSkin(item));
}

std::vector<GenericCategory> PartCatalogue::Sort(std::vector<std::string> items) {
    const auto place = [](const std::string& type) {
        const Context* item = DefinitionOf(type);
        return item ? std::pair(item->GetValueOrElse("sortOrder", 0), item->GetValueOrElse("objectorder", 0))
                    : std::pair(0, 0);
    };
    std::ranges::stable_sort(items, {}, place);
    std::vector<GenericCategory> categories;
    for (const std::string& type : items) {
        const std::string name = CategoryOf(type);
        auto category = std::ranges::find(categories, name, &GenericCategory::Category);
        if (category == categories.end()) {
            const Context* item = DefinitionOf(type);
            category = categories.insert(
                category, {name, item ? TBarHelper::DetermineTabGroup(*item) : TBarHelper::None, {}});
        }
        category->Items.push_back(type);
    }
    return categories;
}

std::vector<GenericCategory> PartCatalogue::ListFor(const BaseObjectController& object) {
    const DefinitionLists& lists = GameState::CurrentLists();
    const auto& all = dynamic_cast<const BaseShipController*>(&object) ? lists.ShipEquipmentList
                                                                       : lists.ModuleComponentList;
    std::vector<std::string> items;
    for (const std::string& type : all)
        if (const Context* item = DefinitionOf(type); item && IsSeen(type) && IsMadeFor(*item, object))
            items.push_back(type);
    for (const EquipedComponent& entry : EquipmentOf(object))
        if (const std::string type = TypeNameOf(entry);
            DefinitionOf(type) && std::ranges::find(items, type) == items.end())
            items.push_back(type);
    return Sort(std::move(items));
}

PartCatalogue::ResearchState PartCatalogue::ResearchStateOf(const Context& item) {
    const Context& root = Context::Root();
    if (ConsumableController::HasToken(item)) return ResearchState::NotResearchable;
    const std::string type = item.GetValueOrElse("type", ""), research = "RES_" + type,
                      lab = item.GetValueOrElse("techType", "");
    const Context* known = DefinitionOf(research);
    const bool isMissing = item.GetValueOrElse("cb", 0) == 0,
               isOpen = isMissing && known && ResearchRules::CanBegin(*known);
    const Context* busy = lab.empty() ? nullptr : root.Exists("buildqueues.research_" + lab + ".building");
    const std::string running = busy ? busy->GetValueOrElse("researching.type", "") : "";
    if (!running.empty() && running == research) return ResearchState::Researching;
    if (isOpen) return running.empty() ? ResearchState::CanResearch : ResearchState::ResearchBusy;
    if (!isMissing || !BlueprintHelper::IsBlueprintOrCreatedByBlueprint(item)
        || !root.Exists("objects.BLU_" + type + ".instance"))
        return ResearchState::NotResearchable;
    const std::string needs = item.GetValueOrElse("dependsOn", "");
    const bool isMet = std::ranges::any_of(Split(needs, ','), [](std::string_view need) {
        const Context* other = DefinitionOf(need);
        return other && other->GetValueOrElse("cur", 0) == 1
            && !Contains(other->GetValueOrElse("filter", ""), "Blueprint");
    });
    return isMet ? ResearchState::CanResearch : ResearchState::NotResearchable;
}

const std::vector<EquipedComponent>& PartCatalogue::EquipmentOf(const BaseObjectController& object) {
    static const std::vector<EquipedComponent> NONE;
    if (const auto* ship = dynamic_cast<const BaseShipController*>(&object)) return ship->Equipment();
    const auto* module = dynamic_cast<const ModuleController*>(&object);
    return module ? module->EquipedComponents() : NONE;
}

bool PartCatalogue::CanEquip(const BaseObjectController& object, std::string_view itemType) {
    if (const auto* ship = dynamic_cast<const BaseShipController*>(&object)) return ship->CanEquipItem(itemType);
    const auto* module = dynamic_cast<const ModuleController*>(&object);
    return module && module->CanEquipItem(itemType);
}

const std::vector<std::string>& PartCatalogue::StockPartsIn(const BaseObjectController& object) {
    static const std::vector<std::string> NONE;
    if (const auto* hull = dynamic_cast<const EditHullController*>(&object)) return hull->EquipmentTokens();
    const auto* module = dynamic_cast<const EditModuleController*>(&object);
    return module ? module->EquipmentTokens() : NONE;
}

}  // namespace qd
