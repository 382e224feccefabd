/*
 * Turns the JSON record of a game definition into a node of the data tree, in two steps.
 * CreateDefinition finds a row in one of two constant tables, by the record's tag or by the schema
 * that the caller names, and writes that row's start values. Once the caller has written the
 * record's own values, DeriveFromRecord picks a function by the name of the object's schema, which
 * adds keys computed from other ones. The order matters, as derived values overwrite start values
 * and values of the record.
 */
#include "Game/Data/DefinitionCreation.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/Records.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

bool IsModuleTag(std::string_view tag) { return BaseNames::IsIn(BaseNames::MODULE_TAGS_ALL, tag); }

// ---- What each kind starts with ----

struct Preset {
    std::string_view Key;
    ContextValue Value;  // in a text, "{}" stands for the id
};

struct DefinitionDefaults {
    // In `BY_TAG`, this is the tag of the definitions that get these start values. In `BY_SCHEMA`, it is the name of
    // their schema.
    std::string_view Name;
    // The schema of the new object. It is empty in `BY_SCHEMA`, where the caller has already given
    // it. "ComponentObjectContext" is not final: CreateDefinition narrows it down by the id.
    std::string_view Schema;
    std::vector<Preset> Presets = {};
};

// References in the form of text. `SELF` leads to the definition's own entry: for the id "ARM_1"
// it becomes ">!/objects.ARM_1". `CONSUMABLE` has no "{}", so it is the same for each id.
static constexpr std::string_view SELF = ">!/objects.{}", CONSUMABLE = ">!/static.consumable";
// `PERSISTENT` repeats the values of `ITEM` and adds two, so a change to the common ones has to be
// made in both. These lists must stay above `BY_TAG`, which copies them at start-up: such objects
// in one file are initialised from top to bottom.
static const std::vector<Preset> MODULE = {{"internalSlotsCount", 0}, {"max", 1}, {"finalItemType", SELF},
                                     {"skinCount", 0}},
                                 ITEM = {{"consumableContext", CONSUMABLE}, {"numEquipped", 0}, {"numFree", 0},
                                     {"numFreeTotal", 0}, {"finalItemType", SELF}, {"completedItem", SELF},
                                     {"curPersistent", 0}},
                                 PERSISTENT = {{"consumableContext", CONSUMABLE}, {"numEquipped", 0}, {"numFree", 0},
                                     {"numFreeTotal", 0}, {"finalItemType", SELF}, {"completedItem", SELF},
                                     {"curPersistent", 0}, {"max", 300}, {"invCategory", "Persistent"}},
                                 RESOURCE = {{"instance", ">!/static.resource"}, {"finalItemType", SELF}};

static const DefinitionDefaults BY_TAG[] = {
    // clang-format off
    {"Module", "ModuleObjectContext", MODULE}, {"Outpost", "ModuleObjectContext", MODULE}, {"Research", "ModuleObjectContext", MODULE},
    {"RepairYard", "ModuleObjectContext", MODULE}, {"ShipFactory", "ModuleObjectContext", MODULE}, {"Academy", "ModuleObjectContext", MODULE},
    {"Workshop", "ModuleObjectContext", MODULE}, {"Bookmark", "ModuleObjectContext"},
    {"Production", "ProductionObjectContext", MODULE}, {"GoldMine", "CommerceModuleObjectContext", MODULE},
    // `intenalSlotsCount` is spelled like this in the schema
    {"Hull", "HullObjectContext", {{"consumableContext", CONSUMABLE}, {"intenalSlotsCount", 0}, {"skinCount", 0}}},
    {"Component", "ComponentObjectContext", ITEM}, {"PersistentComponent", "ComponentObjectContext", PERSISTENT},
    {"PersistentWeapon", "PersistentWeaponObjectContext", PERSISTENT},
    {"Weapon", "WeaponObjectContext", {{"consumableContext", CONSUMABLE}, {"finalItemType", SELF}, {"completedItem", SELF}, {"curPersistent", 0}}},
    {"Resource", "ResourceObjectContext", RESOURCE}, {"Coins", "ResourceObjectContext", RESOURCE},
    {"Blueprint", "BlueprintObjectContext", {{"instance", ">!/static.blueprint"}}},
    // clang-format on
    {"TimeToken", "TimeTokenObjectContext",
        {{"finalItemType", SELF}, {"completedItem", SELF}, {"filter", "TimeTokens"}, {"nameAndLevel", "{}"},
            {"instanceId", ""}}},
    {"FleetCommander", "FleetCommanderObjectContext",
        {{"max", 1}, {"numBonusConditions", 1}, {"finalItemType", SELF}, {"completedItem", SELF},
            {"nameAndLevel", "{}"}}},
    {"MysteryBox", "MysteryBoxObjectContext",
        // clang-format off
        {{"cur", 0}, {"contentsTitleNormal", "[/s.mystery_box_contents_title]"}, {"contentsTitleWithSubtitles", "[/s.mystery_box_contents_title_with_subtitles]"},
            {"contentsAlwaysSubtitle", "[/s.mystery_box_will_contain]"}, {"contentsFirstGroupSubtitle", "[/s.mystery_box_first_group_title]"},
            {"contentsRemainingGroupSubtitle", "[/s.mystery_box_remaining_group_title]"}}},
    {"Consumable", "ConsumableObjectContext", {{"description", "[description@finalItemType]"}}},
    {"NPCAttackPlayerBaseEvent", "EventObjectContext", {{"hasFactionSelector", 0}}}, {"DestroyCargoEvent", "EventObjectContext", {{"hasFactionSelector", 0}}},
    {"Dependency", "DependencyObjectContext", {{"cur", 0}, {"cb", 0}}},
    {"CivilWarEvent", "CivilWarObjectContext"}, {"AllianceWarEvent", "AllianceWarObjectContext"}, {"Tech", "TechObjectContext"}, {"Recipe", "RecipeObjectContext"},
    {"FleetTemplate", "FleetTemplateObjectContext"}, {"Fleet", "FleetObjectContext"}, {"FleetCommanderBonus", "FleetCommanderBonusObjectContext"},
    {"ShipTemplateDef", "ShipTemplateDefObjectContext"}, {"DamageType", "DamageTypeObjectContext"}, {"StackingBonus", "StackingBonusesObjectContext"},
    {"RetentionReward", "FWRRewardObjectContext"}, {"TimedSale", "TimedSaleObjectContext"}, {"TurretInfo", "TurretObjectContext"},
    {"Modifier", "ModifierObjectContext"},
    // clang-format on
};

// The start values of definitions whose kind is given by their schema, not by a tag. Kinds that aren't listed start
// empty.
static const DefinitionDefaults BY_SCHEMA[] = {
    {"StatCategoryObject", "", {{"statString", "[/s.{}]"}}},
    {"FactionObjectContext", "", {{"id", "{}"}}},
    {"CategoryObjectContext", "", {{"typeDescription", ""}}},
    {"CoinStoreNotificationThemeObjectContext", "", {{"title", ""}, {"description", ""}, {"timerDescription", ""}}},
    {"PrizeObjectContext", "", {{"subHeading", ""}, {"maxClaim", 1}, {"numPerClaim", 1}}},
};

// The tests run from top to bottom, so the first hit decides: an id with both "SHI_" and "ARM_" is
// a shield. The parts may stand anywhere in the id, except "DEF_", which counts only at its start.
// Without a hit, the general component schema remains.
static std::string_view ComponentSchema(std::string_view id) {
    const auto has = [id](std::string_view part) { return id.find(part) != std::string_view::npos; };
    if (has("SHI_") || id.starts_with("DEF_")) return "ShieldComponentObjectContext";
    if (has("ARM_")) return "ArmorComponentObjectContext";
    if (has("TAC_")) return "BoostComponentObjectContext";
    if (has("JMP_")) return "JumpComponentObjectContext";
    return has("SKN_") ? "SkinComponentObjectContext" : "ComponentObjectContext";
}

// The id of a blueprint is the id of what it makes, with a prefix of four characters.
static std::string_view WithoutPrefix(std::string_view id) {
    if (id.size() <= 4) throw BadRecord(fmt::format("'{}' has no name behind the four characters of its kind", id));
    return id.substr(4);
}

static void CompleteBlueprint(Context& object, const Json& record, std::string_view id) {
    object.SetItem("completedItem", Definition(WithoutPrefix(id)));
    object.SetItem("finalItemType", Definition(WithoutPrefix(id)));
    const std::string type = TextAt(record, "blueprintType", "");
    // The kind is the four characters from index 19 to 22, so the text needs at least 23. A record
    // without the field counts as an empty text and is refused as well. What follows the kind is
    // ignored.
    if (type.size() < 23)
        throw BadRecord("'blueprintType' is '" + type + "', which has no kind at its characters 20 to 23");
    object.SetItem("blueprintTypeStr", type.substr(19, 4));
}

Ref<Context> CreateDefinition(const Json& record, std::string_view id, std::string_view schema) {
    if (schema == "ContextStaticStringList") return New<ContextStaticStringList>("row", 1);
    const bool isTagged = schema.empty();
    const std::string tag = isTagged ? TextAt(record, "tag", "") : std::string(schema);
    const std::span<const DefinitionDefaults> kinds = isTagged ? std::span<const DefinitionDefaults>(BY_TAG)
                                                               : std::span<const DefinitionDefaults>(BY_SCHEMA);
    const auto kind = std::ranges::find(kinds, tag, &DefinitionDefaults::Name);
    // This has to come before the next line, which reads from `kind`. A schema without a row isn't
    // an error: it gives an object without start values further down.
    if (isTagged && kind == kinds.end()) return New<ContextMap>();
    // A component's exact schema comes from its id. This also holds for "PersistentComponent", as
    // its row names the same schema. With "SHI_" in its id, it gets the shield schema but keeps
    // the start values of its tag.
    if (isTagged) schema = kind->Schema == "ComponentObjectContext" ? ComponentSchema(id) : kind->Schema;

    const auto object = New<ObjectContext>(schema);
    if (kind == kinds.end()) return object;
    for (const Preset& preset : kind->Presets) {
        // Values without "{}" are passed on unchanged, so numbers stay numbers. In the others, the
        // first "{}" is replaced by the id: "[/s.{}]" becomes "[/s.SPEED]" for the id "SPEED".
        const size_t place = preset.Value.Text().find("{}");
        if (place == std::string_view::npos) object->SetItem(preset.Key, preset.Value);
        else object->SetItem(preset.Key, std::string(preset.Value.Text()).replace(place, 2, id));
    }
    // Must follow the start values, as it replaces the `max` of 300 that a "PersistentComponent"
    // has from `PERSISTENT`.
    if (isTagged && tag.ends_with("Component") && TextAt(record, "isUnlockItem", "") == "1") object->SetItem("max", 1);
    if (isTagged && tag == "Blueprint") CompleteBlueprint(*object, record, id);
    return object;
}

// ---- What each kind derives from its record ----

// Copies numbers of a definition to other keys. Reads them from `object`, as the record of an A/B test has only the
// values that the test changes.
static void CopyNumbers(Context& object, std::string_view from, std::string_view to, std::string_view names) {
    // With `from` "damageResist_bonusResist_" and `to` "damageResist", the name "Assault" copies
    // "damageResist_bonusResist_assault" to "damageResistAssault". Only the source key is in lower
    // case. If `object` has no such source, 0 is written, also over an older number.
    for (std::string_view name : Split(names, ' ')) {
        std::string key(from);
        for (char letter : name) key += static_cast<char>(std::tolower(letter));
        object.SetItem(std::string(to).append(name), object.GetValueOrElse(key, 0.0f));
    }
}

// Copies only if the record itself has the value. Otherwise the target key stays as it is, while
// CopyNumbers alone would set it to 0.
static void DeriveSpawnedShipResistance(Context& object, const Json& record) {
    if (record.contains("damageResist_bonusResist_spawnedship"))
        CopyNumbers(object, "damageResist_bonusResist_", "damageResist", "SpawnedShip");
}

// The six names are copied whether or not the record has them, so a missing number ends up as 0 in
// its target key.
static void DeriveComponent(ObjectContext& object, const Json& record) {
    DeriveSpawnedShipResistance(object, record);
    CopyNumbers(object, "damageResist_bonusResist_", "damageResist",
        "Assault Interceptor Juggernaut Linebreaker Gunship Skirmisher");
}

// DeriveFromRecord runs a single function for a schema, so this one has to call DeriveComponent
// itself. Without that, a boost would lack the resistances written there.
static void DeriveBoost(ObjectContext& object, const Json& record) {
    DeriveComponent(object, record);
    CopyNumbers(object, "damageResist_bonusResist_", "damageResist", "QuantumEnforcers");
    CopyNumbers(object, "passiveBonus_bonusDmg_", "passivePercDamage",
        "Corvette Frigate Cruiser Destroyer Battleship Cutter Carrier Battlecruiser Rogue Fighter Titan Ranger Dreadnought SpawnedShip QuantumEnforcers "
        "Interceptor Juggernaut Assault Linebreaker Gunship Skirmisher");
    if (record.contains("weaponBoost_damagePerShotPercent"))
        object.SetItem("passiveBonus_dpsBoost", object.GetValueOrElse("weaponBoost_damagePerShotPercent", 0.0f));
    object.SetItem("passiveLifeStealHealRatio", object.GetValueOrElse("lifeStealArmor_healRatio", 0));
}

static void DeriveHull(ObjectContext& object, const Json& record) {
    if (const std::string refund = TextAt(record, "refundConsumable", ""); !refund.empty())
        object.SetItem("refundConsumableType", Definition(refund));
    if (!object.Exists("upgradeInfo")) object.SetItem("upgradeInfo", ">!/shipUpgrades.NOUPGRADE");
    object.SetItem("finalItemType", Definition(object.GetValueOrElse("type", "")));
    DeriveSpawnedShipResistance(object, record);
}

static void DeriveModule(ObjectContext& object, const Json& record) {
    // Counts "max1", "max2" and so on up to the first gap. With "max1", "max2" and "max4", `last`
    // is 2 and `maxMax` gets the number of "max2". Without "max1", `maxMax` isn't written.
    int last = 0;
    while (record.contains("max" + ToText(last + 1))) ++last;
    if (last > 0) object.SetItem("maxMax", IntAt(record, "max" + ToText(last), 0));
    object.SetItem("internalSlotsCount", 0);
}

static void DeriveMission(ObjectContext& object, const Json& record) {
    const std::string item = TextAt(record, "item", "");
    // "GOLD:5" gives the type GOLD and the count 5. A text with no colon or with several is passed
    // over without an error, and both keys stay as they are. A single colon without a number
    // behind it is an error.
    if (std::ranges::count(item, ':') == 1) {
        const size_t colon = item.find(':');
        int count = 0;
        if (!FromText(std::string_view(item).substr(colon + 1), count))
            throw BadRecord("'item' is '" + item + "', where ITEM:COUNT is expected");
        object.SetItem("itemType", Definition(item.substr(0, colon)));
        object.SetItem("itemCount", count);
    }
    const std::string commander = object.GetValueOrElse("fleetCommander", "");
    object.SetItem("fleetCommanderType", commander.empty() ? ">!/static.emptyFleetCommander" : Definition(commander));
}

static void FillList(ObjectContext& object, std::string_view key, std::string_view ids) {
    // A record that doesn't have the key leaves the list alone. This matters for the record of an
    // A/B test, which has only changed values. With ids, the old list is cleared first, so they
    // replace the earlier ones.
    if (ids.empty()) return;
    const Ref<ContextList> list = object.Get<ContextList>(key);
    list->Clear();
    for (std::string_view id : Split(ids, ',')) list->SetItem("NEW", Definition(id));
}

static void DeriveModifier(ObjectContext& object, const Json& record) {
    FillList(object, "operatorsArray", TextAt(record, "operators", ""));
}

static void DeriveFleetIcon(ObjectContext& object, const Json& record) {
    FillList(object, "iconList", TextAt(record, "iconDefinitions", ""));
}

static void DeriveTech(ObjectContext& object, const Json&) {
    const std::string recipe = object.GetValueOrElse("discoverRecipes", "");
    // Without a recipe, the item's id is the type of the tech minus four characters: "TEC_LASER"
    // leads to LASER, and a type that is too short throws. With a recipe, `item` leads to the
    // recipe.
    const std::string item = recipe.empty() ? Definition(WithoutPrefix(object.GetValueOrElse("type", "")))
                                            : Definition(recipe);
    object.SetItem("researchItem", item);
    object.SetItem("completedItem", item);
    // A recipe isn't the end of the chain, so this reference goes one step further, to the
    // `finalItemType` of the recipe. Without a recipe, the item itself is the end.
    object.SetItem("finalItemType", recipe.empty() ? item : item + ".finalItemType");
}

static void DeriveFleetTemplate(ObjectContext& object, const Json& record) {
    if (object.GetValueOrElse("ppActivityCount", -1) == -1) object.SetItem("ppActivityCount", 0);
    if (record.contains("iconType")) object.SetItem("fleetType", Definition(TextAt(record, "iconType")));
    if (record.contains("fleetTheme")) object.SetItem("theme", ">!/fleetThemes." + TextAt(record, "fleetTheme"));
}

static void DeriveFleetCommander(ObjectContext& object, const Json&) {
    object.SetItem("rootPath", object.GetValueOrElse("imagePath", ""));
}

static void DeriveShipTemplate(ObjectContext& object, const Json& record) {
    const std::string ship = TextAt(record, "shipTemplateString", "");
    const size_t comma = ship.find(',');
    // Takes the id in front of the first comma: "HULL_A,x,y" leads to HULL_A. A text without a
    // comma, or with nothing before it, leaves `completedItem` alone.
    if (comma != std::string::npos && comma > 0) object.SetItem("completedItem", Definition(ship.substr(0, comma)));
}

static void DeriveEvent(ObjectContext& object, const Json& record) {
    std::vector<std::string_view> factions;
    // `factions` has views into this text, so the text must live until the last loop is done.
    const std::string text = TextAt(record, "factions", "");
    for (std::string_view faction : Split(text, ','))
        if (!faction.empty()) factions.push_back(faction);
    if (factions.empty()) return;
    object.SetItem("hasFactionSelector", 1);
    // The list is emptied from the front. The loop ends because the remaining entries move up, so
    // that the next one has the key "0".
    const Ref<ContextStaticStringList> list = object.Get<ContextStaticStringList>("factionList");
    while (list->ListCount() > 0) list->RemoveKey(ContextKey("0"));
    for (std::string_view faction : factions) list->SetItem("NEW", faction);
}

// Values that depend on the product's definition are written later, when all definitions are there.
static void DeriveConsumable(ObjectContext& object, const Json&) {
    const std::string product = object.GetValueOrElse("product", ""), type = object.GetValueOrElse("type", ""),
                      part = object.GetValueOrElse("part1", "");
    if (!product.empty() || !type.empty()) object.SetItem("productType", Definition(product.empty() ? type : product));
    // "ORE:20" leads to ORE. Without a colon, `find` gives npos and the whole text is the id.
    if (!part.empty()) object.SetItem("part1Type", Definition(part.substr(0, part.find(':'))));
    if (!object.GetRawValue("consumableInstance")) object.SetItem("consumableInstance", CONSUMABLE);
    object.SetItem("inMarketCount", 0);
    object.SetItem("inZezuRoduCount", 0);
}

static void DeriveRecipe(ObjectContext& object, const Json& record) {
    const std::string type = object.GetValueOrElse("type", "??"), product = object.GetValueOrElse("product", "");
    if (!product.empty()) object.SetItem("productType", Definition(product));
    // Without "part1" the list isn't touched. With it, the list is built anew and ends at the
    // first gap, so a "part4" without a "part3" is ignored.
    if (record.contains("part1")) {
        const Ref<ContextList> parts = object.Get<ContextList>("parts");
        parts->Clear();
        for (int i = 1; record.contains("part" + ToText(i)); ++i) {
            const std::string part = TextAt(record, "part" + ToText(i));
            const size_t colon = part.find(':');
            int quantity = 0;
            // "IRON:2" gives the ingredient IRON with the quantity 2. A missing colon and a
            // quantity that isn't a number are both refused.
            if (colon == std::string::npos || !FromText(std::string_view(part).substr(colon + 1), quantity))
                throw BadRecord(fmt::format(
                    "Recipe {} has a badly formatted part, Expected: something:quantity (e.g. blah:2), got {} in part{}",
                    type, part, i));
            const auto ingredient = New<ObjectContext>("RecipeIngredientObjectContext");
            ingredient->SetItem("typeName", part.substr(0, colon));
            ingredient->SetItem("type", Definition(part.substr(0, colon)));
            ingredient->SetItem("quantity", quantity);
            parts->SetItem("NEW", ingredient);
        }
    }
    const Context* cost = record.contains("cost") ? object.Exists("cost") : nullptr;
    if (!cost) return;
    // These remain if no key of the cost fits: a recipe that costs nothing but time gets 0 Ore.
    std::string_view resource = "Ore";
    int amount = 0;
    std::string kept;
    for (std::string_view key : cost->Keys()) {
        int found = 0;
        // Takes the first key that isn't "Time" and has a whole number other than 0. From Time 60,
        // Ore 0 and Gas 500, this picks Gas and 500. Resources after that one are not looked at.
        if (key == "Time" || !cost->GetRawValue(key).Read(found) || found == 0) continue;
        // `resource` is a view that is used after the loop. It therefore points to the copy in
        // `kept`, and not to `key`, whose text may end with the list that Keys returns.
        resource = kept = key;
        amount = found;
        break;
    }
    object.SetItem("singleCostType", Definition(resource));
    object.SetItem("singleCostAmount", fmt::format("[/objects.{}.cost.{}]", type, resource));
    object.SetItem("singleCostValue", amount);
}

static void DeriveMysteryBox(ObjectContext& object, const Json&) {
    if (const std::string type = object.GetValueOrElse("type", ""); !type.empty())
        object.SetItem("productType", Definition(type));
    object.SetItem("inMarketCount", 0);
    object.SetItem("inZezuRoduCount", 0);
}

static void DeriveReward(ObjectContext& object, const Json& record) {
    const std::string ship = TextAt(record, "Ship0", ""), box = TextAt(record, "Box0", "");
    // A ship counts only if its text has a comma, and its id is what comes before. A box takes
    // precedence, and its reference is then written to the key `ship` too.
    const size_t comma = ship.find(',');
    if (box.empty() && comma == std::string::npos) return;
    const std::string reward = Definition(box.empty() ? ship.substr(0, comma) : box);
    object.SetItem("rewardType", reward);
    object.SetItem("ship", reward);
}

static void FillEmpty(ObjectContext& object, std::string_view key) {
    if (object.GetValueOrElse(key, "").empty()) object.SetItem(key, " ");
}

static void DeriveName(ObjectContext& object, const Json&) { FillEmpty(object, "name"); }

static void DeriveDescription(ObjectContext& object, const Json&) { FillEmpty(object, "description"); }

// One function runs, or none if the schema's name isn't in the table. A schema that needs the
// steps of another one must therefore call them in its own function.
void DeriveFromRecord(ObjectContext& object, const Json& record) {
    static constexpr struct {
        std::string_view Schema;
        void (*Derive)(ObjectContext& object, const Json& record);
    } ROWS[] = {
        // clang-format off
        {"ModuleObjectContext", DeriveModule}, {"MissionObjectContext", DeriveMission}, {"ModifierObjectContext", DeriveModifier},
        {"TechObjectContext", DeriveTech}, {"ComponentObjectContext", DeriveComponent}, {"BoostComponentObjectContext", DeriveBoost},
        {"HullObjectContext", DeriveHull}, {"FleetTemplateObjectContext", DeriveFleetTemplate}, {"FleetIconObjectContext", DeriveFleetIcon},
        {"FleetCommanderObjectContext", DeriveFleetCommander}, {"ShipTemplateDefObjectContext", DeriveShipTemplate}, {"EventObjectContext", DeriveEvent},
        {"ConsumableObjectContext", DeriveConsumable}, {"RecipeObjectContext", DeriveRecipe}, {"MysteryBoxObjectContext", DeriveMysteryBox},
        {"FWRRewardObjectContext", DeriveReward}, {"NameObjectContext", DeriveName}, {"DescriptionObjectContext", DeriveDescription},
        // clang-format on
    };

    const auto row = std::ranges::find(
        ROWS, object.GetSchema().Name(), &std::remove_reference_t<decltype(ROWS[0])>::Schema);
    if (row != std::end(ROWS)) row->Derive(object, record);
}

}  // namespace qd
