/*
 * Links the names, C++ classes and numeric ids of stored objects. `Register` looks up a name's id
 * in the fixed list, then files a maker function under that id and the name under the class.
 * Writing goes from an object's class to its name and from there to its id, while reading goes
 * from an id to the maker, which builds an object whose fields are still to be read. All of this
 * shares one table that is built on first use. A type can only be read once a class has registered
 * for it.
 */
#include "Lib/Core/Data/SerializbleTypes.h"
#include "Lib/Core/Logger.h"
#include <array>
#include <typeindex>
#include <unordered_map>

namespace qd {

// The id of a type is its position in this list, counted from 1. Files contain these ids, so add new types at the end,
// and never remove any.
static constexpr std::string_view NAMES[] = {
    "FxPlacementDescr",
    "ValueIntContextNode",
    "ContextMap",
    "StringsContext",
    "ResourceObjectContext",
    "ModuleObjectContext",
    "ProductionObjectContext",
    "WeaponObjectContext",
    "PersistentWeaponObjectContext",
    "TechObjectContext",
    "ShieldComponentObjectContext",
    "HullObjectContext",
    "BoostComponentObjectContext",
    "ArmorComponentObjectContext",
    "ComponentObjectContext",
    "MissionObjectContext",
    "MissionItemObjectContext",
    "DialogObjectContext",
    "RarityObjectContext",
    "FactionObjectContext",
    "TierObjectContext",
    "RoleObjectContext",
    "CostContext",
    "CostMulContext",
    "TimeOnlyCostContext",
    "ValueFloatContextNode",
    "ValueStringContextNode",
    "GlobalRedirectedContextNode",
    "LevelObjectContext",
    "BlueprintObjectContext",
    "PrizeObjectContext",
    "LootItemObjectContext",
    "LootObjectContext",
    "ScriptTriggerObjectContext",
    "AttackableFleetLevelContext",
    "StatCategoryObject",
    "ConstantGlobalRedirectedContextNode",
    "FleetTemplateObjectContext",
    "EventObjectContext",
    "CommerceModuleObjectContext",
    "TimedSaleObjectContext",
    "DependencyObjectContext",
    "ConsumableObjectContext",
    "ContextList",
    "ContextListWithPrefix",
    "ContextStaticFloatList",
    "ContextStaticIntList",
    "ContextStaticStringList",
    "MysteryBoxObjectContext",
    "FleetLevelRange",
    "RecipeObjectContext",
    "RecipeIngredientObjectContext",
    "CategoryObjectContext",
    "ShipTemplateDefObjectContext",
    "CoinStorePackVisualObjectContext",
    "CoinStoreSaleThemeObjectContext",
    "CoinStoreNotificationThemeObjectContext",
    "CivilWarPrizeThemeObjectContext",
    "CivilWarPrizeTextThemeObjectContext",
    "ShipUpgradeObjectContext",
    "ResearchCategoryObjectContext",
    "TurretObjectContext",
    "ContextMapWithDefault",
    "ZezuRoduSectorActivityThemeObjectContext",
    "ZezuRoduLootDescriptionThemeObjectContext",
    "ZezuRoduLootTypeThemeObjectContext",
    "FleetObjectContext",
    "CivilWarObjectContext",
    "SaleTagThemeObjectContext",
    "ItemMarketItemThemeObjectContext",
    "ItemMarketCategoryThemeObjectContext",
    "ConsumableCostThemeObjectContext",
    "FleetThemeObjectContext",
    "FleetIconObjectContext",
    "FleetOverrideDefaultObjectContext",
    "JumpComponentObjectContext",
    "SkinComponentObjectContext",
    "ImmutableContextMap",
    "ReleaseNoteTypeThemeObjectContext",
    "EventCurrencyObjectContext",
    "EventImageThemeObjectContext",
    "EventTextThemeObjectContext",
    "NameObjectContext",
    "DescriptionObjectContext",
    "EventInfoPopupObjectContext",
    "EngagementImageThemeObjectContext",
    "EngagementTextThemeObjectContext",
    "ItemTitleObjectContext",
    "ItemPackDescriptionObjectContext",
    "ItemMarketItemPurchasedThemeObjectContext",
    "FWRRewardObjectContext",
    "MaintenanceNotificationThemeObjectContext",
    "MaintenancePopupThemeObjectContext",
    "ModifierObjectContext",
    "DamageTypeContext",
    "MetaEscalationTextThemeObjectContext",
    "MetaEscalationPhaseThemeObjectContext",
    "EventSoundThemeObjectContext",
    "StackingBonusesObjectContext",
    "ContextKeyAsValue",
    "ImmutableContextMapWithDefault",
    "StorePageObjectContext",
    "FirstWeekRetetionThemeObjectContext",
    "DamageTypeObjectContext",
    "DamageCategoryTypeObjectContext",
    "WeaponTypeObjectContext",
    "CivilWarTextThemeObjectContext",
    "CivilWarImageThemeObjectContext",
    "NonResidentialSectorThemeObjectContext",
    "TimeTokenObjectContext",
    "CoinStoreIAMTextThemeObjectContext",
    "AllianceWarObjectContext",
    "AllianceWarPrizeThemeObjectContext",
    "AllianceWarPrizeTextThemeObjectContext",
    "AllianceWarTextThemeObjectContext",
    "AllianceWarImageThemeObjectContext",
    "AllianceWarTierThemeObjectContext",
    "ConditionalTriggerObjectContext",
    "TLCAnnouncementThemeObjectContext",
    "TLCCampaignThemeObjectContext",
    "TLCTargetThemeObjectContext",
    "TLCRewardThemeObjectContext",
    "FleetCommanderObjectContext",
    "FleetCommanderBonusObjectContext",
    "FleetCommanderLevelContext",
    "FleetCommanderXPGainScaleContext",
    "FleetCommanderXPGainScaleData",
    "SpawnShipObjectContext",
    "HullSkinObjectContext",
    "ShipStatCategoryObject",
    "BonusNodeSpawnerObjectContext",
    "ValueLongContextNode",
    "ModuleSkinObjectContext",
    "AllianceCurrencyObjectContext",
};

// `Ids` is complete from the start, because it is filled from `NAMES`. The other two members grow
// with each registration, so a name can have an id while nothing can be created for it yet.
struct RecordTypes {
    // The keys are views of the literals in `NAMES`, which exist as long as the program runs.
    std::unordered_map<std::string_view, int> Ids;
    // Holds one name for each class, even if the class is registered for several types.
    std::unordered_map<std::type_index, std::string_view> Names;
    // Indexed directly by id. Ids start at 1, hence the extra element: slot 0 stays null, and so
    // does the slot of a name that no class has registered.
    std::array<SerializbleTypes::CreateSerializableInstance, std::size(NAMES) + 1> Makers{};
};

// The table is a local static because registrations are static objects in other .cpp files, and
// C++ doesn't fix the order in which those files are initialized. The first call builds the table,
// whichever file it comes from.
static RecordTypes& Types() {
    static RecordTypes types = [] {
        RecordTypes made;
        // "FxPlacementDescr" at index 0 gets the id 1, and "ContextMap" at index 2 gets 3.
        // Inserting a name in the middle would shift all ids after it, and existing files would be
        // read as the wrong types.
        for (size_t i = 0; i < std::size(NAMES); ++i) made.Ids[NAMES[i]] = static_cast<int>(i) + 1;
        return made;
    }();
    return types;
}

// A name that isn't in `NAMES` is reported and nothing is stored. Registering the same name again
// replaces its maker.
void SerializbleTypes::Register(std::string_view name, const std::type_info& type, CreateSerializableInstance make) {
    RecordTypes& types = Types();
    const auto id = types.Ids.find(name);
    if (id == types.Ids.end()) return DebugUtils::Break("the list of record types lacks ", name);
    types.Makers[id->second] = make;
    // Stores the key from `Ids` and not the parameter, whose characters may not outlive the call.
    // `emplace` keeps the first name of a class, so a class with several types must override
    // `RecordType` to be written under the others.
    types.Names.emplace(type, id->first);
}

// Looks for exactly this class: a derived class that isn't registered itself isn't found under the
// name of its base.
std::string_view SerializbleTypes::NameOf(const std::type_info& type) {
    const auto found = Types().Names.find(type);
    return found == Types().Names.end() ? std::string_view() : found->second;
}

// Needs only the list, so it also finds the id of a name that no class has registered. The result
// for an unknown name is -1 and not 0, since 0 stands for null in the data.
int SerializbleTypes::GetTypeId(std::string_view name) {
    const auto found = Types().Ids.find(name);
    const bool isKnown = found != Types().Ids.end();
    DebugUtils::Assert(isKnown, "trying to Serialize unregistered class with type (", name, ":", name,
        ") - possibly invalid data or class isn't registered");
    return isKnown ? found->second : -1;
}

Ref<ISerializable> SerializbleTypes::Create(int id) {
    // The id comes from the data and can be any number. The checks run from left to right, so
    // `Makers` is only indexed with an id that is in range, and the last one catches types without
    // a class.
    const bool isKnown = id > 0 && static_cast<size_t>(id) < Types().Makers.size() && Types().Makers[id];
    DebugUtils::Assert(isKnown, "trying to Deserialize unregistered class with type id (", id,
        ") - possibly invalid data or class isn't registered");
    return isKnown ? Types().Makers[id]() : nullptr;
}

}  // namespace qd
