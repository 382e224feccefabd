// The sections of the JSON files with the game's definitions, in the order in which they are read. Also the parsers of
// those sections that have a form of their own.
#include "Game/Data/DefinitionCreation.h"
#include "Game/Data/DefinitionParser.h"
#include "Game/Data/Records.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// For each section: its name, its path in the data tree, the key that holds a record's id, and the schema. Without a
// schema in this table, the record's tag decides which one is used.
const DefinitionParser::Section DefinitionParser::SECTIONS[] = {
    // clang-format off
    {"objects", "objects", "type", ""},
    {"damage.matrix", "damage.matrix", "category", "", &DefinitionParser::ParseDamageMatrix},
    {"global.vars", "global.vars", "key", "", &DefinitionParser::ParseGlobalVars},
    {"dialog.messagebox", "dialog.messagebox", "id", "DialogObjectContext"},
    {"dialog.speakers", "dialog.speakers", "id", ""},
    {"people", "people", "id", ""},  // the pictures of players, by their ids
    {"dialog.coinStoreMsg", "dialog.coinStoreMsg", "id", "DialogObjectContext"},
    {"dialog.bragMessages", "dialog.bragMessages", "id", "DialogObjectContext"},
    {"dialog.stats", "dialog.stats", "tag", "ContextStaticStringList"},
    {"dialog.statsCategories", "dialog.statsCategories", "key", "StatCategoryObject"},
    {"dialog.shipStats", "dialog.shipStats", "tag", "ContextStaticStringList"},
    {"dialog.shipStatCategories", "dialog.shipStatCategories", "key", "ShipStatCategoryObject"},
    {"eventfactions", "eventfactions", "type", ""},
    {"missions", "missions", "missionId", "MissionObjectContext", &DefinitionParser::ParseMissions},
    {"coinStorePackVis", "dialog.coinStorePackVis", "type", "CoinStorePackVisualObjectContext"},
    {"coinStoreSaleTheme", "dialog.coinStoreSaleTheme", "type", "CoinStoreSaleThemeObjectContext"},
    {"coinStoreSaleNotificationTheme", "dialog.coinStoreSaleNotificationTheme", "type", "CoinStoreNotificationThemeObjectContext"},
    {"iamTextTheme", "dialog.iamTextTheme", "type", "CoinStoreIAMTextThemeObjectContext"},
    {"firstWeekRetentionTheme", "dialog.firstWeekRetentionTheme", "type", "FirstWeekRetetionThemeObjectContext"},
    {"civilWarPrizeTheme", "dialog.civilWarPrizeTheme", "type", "CivilWarPrizeThemeObjectContext"},
    {"civilWarTextTheme", "themes.civilWarTextTheme", "type", "CivilWarTextThemeObjectContext"},
    {"civilWarImageTheme", "themes.civilWarImageTheme", "type", "CivilWarImageThemeObjectContext"},
    {"civilWarPrizeTextTheme", "dialog.civilWarPrizeTextTheme", "type", "CivilWarPrizeTextThemeObjectContext"},
    {"metaEscalationTextThemes", "themes.metaEscalation.textThemes", "type", "MetaEscalationTextThemeObjectContext"},
    {"metaEscalationPhaseThemes", "themes.metaEscalation.phaseThemes", "type", "MetaEscalationTextThemeObjectContext"},
    {"saleTags", "dialog.saleTagThemes", "type", "SaleTagThemeObjectContext"},
    {"marketItemTheme", "dialog.marketItemTheme", "type", "ItemMarketItemThemeObjectContext"},
    {"marketItemPurchTheme", "dialog.marketItemPurchTheme", "type", "ItemMarketItemPurchasedThemeObjectContext"},
    {"consumableCostTheme", "dialog.consumableCostTheme", "type", "ConsumableCostThemeObjectContext"},
    {"marketCategoryThemes", "dialog.marketCategoryThemes", "type", "ItemMarketCategoryThemeObjectContext"},
    {"missionItems", "missionItems", "item", "MissionItemObjectContext"},
    {"levels", "gamelevels", "level", "LevelObjectContext"},
    {"fleetlevels", "fleetlevels", "level", "LevelObjectContext"},
    {"thresholds", "attackThresholds", "", "", &DefinitionParser::ParseThresholds},
    {"attackableFleetLevel", "attackThresholds.attackableFleetLevel", "playerFleetMaxLevel", "AttackableFleetLevelContext"},
    {"fleetCommanderLevel", "fleetcommanderlevel", "level", "FleetCommanderLevelContext"},
    {"fleetCommanderXPGainScale", "fleetcommanderxpgainscale", "levelDiffMax", "FleetCommanderXPGainScaleContext"},
    {"loot", "lootTables", "", "LootObjectContext", &DefinitionParser::ParseLoot},
    {"lootTableProperties", "lootTables", "type", "LootObjectContext", &DefinitionParser::ParseLootProperties},
    {"boxloot", "objects", "", "", &DefinitionParser::ParseMysteryBoxLoot},
    {"prize", "prizes", "index", "PrizeObjectContext", &DefinitionParser::ParsePrizes},
    {"scriptTriggers", "scriptTriggers", "type", "ScriptTriggerObjectContext", &DefinitionParser::ParseScriptTriggers},
    {"timedSales", "objects", "type", "TimedSaleObjectContext", &DefinitionParser::ParseTimedSales},
    {"rarities", "rarities", "level", "RarityObjectContext"},
    {"factions", "factions", "type", "FactionObjectContext"},
    {"tiers", "tiers", "type", "TierObjectContext"},
    {"roles", "roles", "type", "RoleObjectContext"},
    {"categories", "categories", "id", "CategoryObjectContext"},
    {"hullSkins", "objects", "id", "HullSkinObjectContext", &DefinitionParser::ParseSkins},
    {"moduleSkins", "objects", "id", "ModuleSkinObjectContext", &DefinitionParser::ParseSkins},
    {"researchCategories", "researchCategories", "id", "ResearchCategoryObjectContext"},
    {"zezuRoduSectorActivityTheme", "dialog.zezuRoduSectorActivityTheme", "type", "ZezuRoduSectorActivityThemeObjectContext"},
    {"zezuRoduLootDescription", "dialog.zezuRoduLootDescription", "type", "ZezuRoduLootDescriptionThemeObjectContext"},
    {"zezuRoduLootType", "dialog.zezuRoduLootType", "type", "ZezuRoduLootTypeThemeObjectContext"},
    {"fleetTheme", "fleetThemes", "type", "FleetThemeObjectContext"},
    {"fleetIcon", "fleetThemes", "type", "FleetIconObjectContext"},
    {"fleetDefaultOverride", "fleetThemes", "type", "FleetOverrideDefaultObjectContext"},
    {"releaseNoteTheme", "dialog.releaseNoteTheme", "type", "ReleaseNoteTypeThemeObjectContext"},
    {"maintNotifTheme", "themes.maint.notif", "type", "MaintenanceNotificationThemeObjectContext"},
    {"maintPopupTheme", "themes.maint.popup", "type", "MaintenancePopupThemeObjectContext"},
    {"eventCurrency", "themes.evt.currencies", "type", "EventCurrencyObjectContext", &DefinitionParser::ParseEventCurrency},
    {"eventImageTheme", "themes.evt.imageThemes", "type", "EventImageThemeObjectContext"},
    {"eventTextTheme", "themes.evt.textThemes", "type", "EventTextThemeObjectContext"},
    {"eventSoundThemes", "themes.evt.soundThemes", "type", "EventSoundThemeObjectContext"},
    {"eventPrizeSubheading", "themes.evt.prizeSubheadings", "type", "NameObjectContext"},
    {"eventPrizeGroupDescription", "themes.evt.prizeGroupDescriptions", "type", "DescriptionObjectContext"},
    {"eventInfoPopup", "themes.evt.infoPopups", "type", "EventInfoPopupObjectContext"},
    {"engagementImg", "dialog.engagementImageTheme", "type", "EngagementImageThemeObjectContext"},
    {"engagementTxt", "dialog.engagementTextTheme", "type", "EngagementTextThemeObjectContext"},
    {"itemTitle", "dialog.itemTitle", "type", "ItemTitleObjectContext"},
    {"itemPackDescription", "dialog.itemPackDescription", "type", "ItemPackDescriptionObjectContext"},
    {"storePages", "dialog.storePages", "type", "StorePageObjectContext"},
    {"damageTypes", "damageTypes", "type", "DamageTypeObjectContext"},
    {"damageCategoryType", "damageTypes", "type", "DamageCategoryTypeObjectContext"},
    {"weaponTypes", "weaponTypes", "type", "WeaponTypeObjectContext"},
    {"sectorThemes", "sectorThemes", "type", "NonResidentialSectorThemeObjectContext"},
    {"allianceWarPrizeTheme", "dialog.allianceWarPrizeTheme", "type", "AllianceWarPrizeThemeObjectContext"},
    {"allianceWarTextTheme", "themes.allianceWarTextTheme", "type", "AllianceWarTextThemeObjectContext"},
    {"allianceWarImageTheme", "themes.allianceWarImageTheme", "type", "AllianceWarImageThemeObjectContext"},
    {"allianceWarPrizeTextTheme", "dialog.allianceWarPrizeTextTheme", "type", "AllianceWarPrizeTextThemeObjectContext"},
    {"allianceWarTierTheme", "themes.allianceWarTierTheme", "type", "AllianceWarTierThemeObjectContext"},
    {"allianceCurrency", "themes.evt.currencies", "type", "AllianceCurrencyObjectContext"},
    {"conditionalTriggers", "conditionalTriggers", "type", "ConditionalTriggerObjectContext"},
    {"tlcAnnouncementTheme", "themes.triggeredEncounter.tlcAnnouncementTheme", "type", "TLCAnnouncementThemeObjectContext"},
    {"tlcCampaignTheme", "themes.triggeredEncounter.tlcCampaignTheme", "type", "TLCCampaignThemeObjectContext"},
    {"tlcTargetTheme", "themes.triggeredEncounter.tlcTargetTheme", "type", "TLCTargetThemeObjectContext"},
    {"tlcRewardTheme", "themes.triggeredEncounter.tlcRewardTheme", "type", "TLCRewardThemeObjectContext"},
    {"spawnShips", "spawnShips", "type", "SpawnShipObjectContext"},
    {"bonusSpawners", "bonusNodeSpawners", "type", "BonusNodeSpawnerObjectContext"},
    // clang-format on
};

// Makes two passes. The first looks for names in the document that SECTIONS doesn't know. The
// second goes through SECTIONS and runs the parser of each section that the document has. The
// order of reading is therefore that of the table, whatever the order in the document. ParseLoot,
// ParseMysteryBoxLoot and ParseSkins depend on this, because they look up records that earlier
// sections have written.
void DefinitionParser::ParseData(const Json& document) {
    // The tests run from left to right, so `document["root"]` is read only once it is known to be
    // there.
    if (!document.is_object() || !document.contains("root") || !document["root"].is_object())
        throw BadRecord("'root' with its sections is missing");
    const Json& root = document["root"];
    // An unknown name is reported and doesn't throw here, so a misspelt section doesn't keep the
    // others from being read.
    for (const auto& [name, value] : root.items())
        if (std::ranges::find(SECTIONS, std::string_view(name), &Section::Name) == std::end(SECTIONS))
            Report("there is no such section", name);
    // A section is found in the document by its Name, while its Path says where it goes in the
    // tree. The two can differ: "levels" is written to "gamelevels", and "timedSales" and
    // "hullSkins" both write to "objects".
    for (const Section& section : SECTIONS)
        if (root.contains(section.Name))
            Try(section.Name, [&] { (this->*section.Parse)(section, root[section.Name]); });
}

// The `maxVersion` of a record that names none. It is the largest 32-bit int, so no int version
// lies above it.
static constexpr int VERSION_MAX = INT32_MAX;

// ---- Damage, global numbers, missions ----

// The damage category "A_B" is a variant of "A". For each value of a variant, this function also writes the difference
// from the same value of "A". For each value of "A" itself, it writes the difference from 1.
void DefinitionParser::ParseDamageMatrix(const Section& section, const Json& list) {
    // All categories of the list are written before any difference is worked out, so a variant may
    // stand before its base in the list.
    ForRecords(section, list, [&](const Json& record) {
        const std::string category = TextAt(record, section.IdKey);
        mRecord = fmt::format("{}.{}", section.Path, ValidateKey(category));
        ParseObject(*Context::Root().Get(mRecord), record);
    });
    // This pass covers every category that is now in the tree, not only those of this list. If
    // only "A" has changed, the differences of an "A_B" that was there before are worked out again
    // too.
    const Ref<Context> matrix = Context::Root().Get(section.Path);
    constexpr std::string_view DIFFERENCE = "_diffBase";
    for (std::string_view category : matrix->Keys()) {
        mRecord = fmt::format("{}.{}", section.Path, category);
        const Ref<Context> values = matrix->Exists(category);
        const size_t underscore = category.find('_');
        // Only the first underscore counts: "A_B_C" is a variant of "A", not of "A_B". A name that
        // begins with an underscore has nothing before it that could be a base, so it is treated
        // as a base itself.
        const bool isVariant = underscore != std::string_view::npos && underscore > 0;
        const Context* base = isVariant ? matrix->Exists(category.substr(0, underscore)) : nullptr;
        // Such a category has to be skipped as a whole. With a null `base` it would go on as if it
        // were a base category, and get its differences from 1.
        if (isVariant && !base) {
            Report(fmt::format("Missing base damagematrix entry \"{}\" expected from override damagematrix \"{}\"",
                category.substr(0, underscore), category));
            continue;
        }
        // The names are copied before the loop below, because that loop adds items to the same
        // `values` whose keys are walked here.
        std::vector<std::string> keys;
        // The id isn't a value to compare. Differences from an earlier run are left out as well,
        // or they would get differences of their own, with the ending twice.
        for (std::string_view key : values->Keys())
            if (key != section.IdKey && !key.ends_with(DIFFERENCE)) keys.emplace_back(key);
        for (const std::string& key : keys) {
            float value = 0;
            // One bad value costs only its own difference; the other keys of the category are
            // still handled.
            if (!values->TryGetValue(key, value)) {
                Report("the value isn't a number", key);
                continue;
            }
            // For a variant, rounding to three decimals removes the noise of float subtraction:
            // 1.2 and 1.1 give about 0.10000002, times 1000 is rounded to 100, and the result is
            // 0.1. A key that the base lacks counts as 0 there, so the difference is the whole
            // value. A base category isn't rounded: 1.25 gives 0.25.
            const float difference = base ? std::round((value - base->GetValueOrElse(key, 0.0f)) * 1000) / 1000
                                          : value - 1;
            values->SetItem(key + std::string(DIFFERENCE), difference);
        }
    }
}

// Unlike most parsers here, this one makes no object for a record. Each record becomes a single
// float, directly under its key.
void DefinitionParser::ParseGlobalVars(const Section& section, const Json& list) {
    const Ref<Context> values = Context::Root().Get(section.Path);
    ForRecords(section, list, [&](const Json& record) {
        const std::string key = TextAt(record, section.IdKey);
        mRecord = fmt::format("{}.{}", section.Path, ValidateKey(key));
        // The function passed here supplies the value that the tree has now, or 0 for a new key.
        // It has to run before SetItem below replaces that value.
        const std::string text = Modified(
            TextAt(record, "value"), [&] { return ContextValue(values->GetValueOrElse(key, 0.0f)); });
        double number = 0;
        // The text has to be a number as a whole for the tree to change; otherwise the old value
        // stays. It is read as a double but kept as a float, so large whole numbers lose digits:
        // 16777217 becomes 16777216.
        if (!ReadNumber(text, number)) throw BadRecord("'" + text + "' isn't a number");
        values->SetItem(key, static_cast<float>(number));
    });
}

void DefinitionParser::ParseMissions(const Section& section, const Json& list) {
    // ParseRecord gets the address of this counter, so one count runs through all records of the
    // list. It starts at 0 again with each call.
    int order = 0;
    ForRecords(section, list, [&](const Json& record) {
        const std::string id = TextAt(record, section.IdKey);
        // The version is part of the path, so records with the same id and different versions
        // stand side by side: id "M" with `enableVersion` 3 goes to "missions.M.3".
        ParseRecord(fmt::format("{}.{}.{}", section.Path, ValidateKey(id), TextAt(record, "enableVersion")), id, record,
            section.Schema, &order);
    });
}

void DefinitionParser::ParseThresholds(const Section& section, const Json& record) {
    // This section is one object and not a list, so there is no id, and its members go straight
    // into the object at the section's path. The section "attackableFleetLevel" later writes below
    // the same path.
    if (!record.is_object()) throw BadRecord("one record is expected");
    mRecord = section.Path;
    ParseObject(*Context::Root().Get(section.Path), record);
}

// ---- What can be won ----

static const Json& NeedObject(const Json& value) {
    if (!value.is_object()) throw BadRecord("an object is expected, with a member for each table");
    // This is the caller's own value and not a copy, so `NeedObject(x).items()` can stand in a
    // range-based for as long as `x` outlives the loop.
    return value;
}

// ParseLoot and ParseLootProperties both get their tables here, with the same form of path and the
// same schema, so what they write about a table ends up in one object.
static Ref<Context> LootTable(std::string_view path, std::string_view schema) {
    return Context::Root().Get<ObjectContext>(path, schema);
}

// The name of each member becomes the id of a table, and its value is the list of items that can
// be won from it. Titles and other properties come later, from ParseLootProperties; until then the
// defaults written here hold.
void DefinitionParser::ParseLoot(const Section& section, const Json& tables) {
    for (const auto& [name, value] : NeedObject(tables).items()) {
        const std::string path = fmt::format("{}.{}", section.Path, name);
        Try(path, [&] {
            const Ref<Context> table = LootTable(path, section.Schema);
            table->SetItem("type", ValidateKey(name));
            table->SetItem("tag", "LootTable");
            // A path that is already there is kept. Otherwise the table "x" gets
            // "dialog/blueprint/x".
            if (table->GetValueOrElse("rootPath", "").empty()) table->SetItem("rootPath", "dialog/blueprint/" + name);
            // These two get an empty text only if they have no value at all, so that a title or
            // icon from before isn't lost.
            for (std::string_view key : {"iconName", "tableTitle"})
                if (!table->GetRawValue(key)) table->SetItem(key, "");
            const Ref<ContextList> items = table->Get<ContextList>("items");
            ForRecords(section, value, [&](const Json& record) {
                // Problems with an item are attributed to its table, since the items have no path
                // of their own.
                mRecord = path;
                const std::string id = TextAt(record, "type"), category = TextAt(record, "category", "");
                const auto item = New<ObjectContext>("LootItemObjectContext");
                // An id that is known as a mission item wins over a definition with the same id:
                // "X" becomes ">!/missionItems.X" if that exists, and Definition("X") if not. This
                // needs "missionItems" to stand before "loot" in SECTIONS.
                item->SetItem(
                    "type", Context::Root().Exists("missionItems." + id) ? ">!/missionItems." + id : Definition(id));
                // An item without versions gets the range from 0 to VERSION_MAX, which excludes no
                // version from 0 up. Note that `oneOf` defaults to 1, unlike the other numbers.
                item->SetItem("minVersion", IntAt(record, "minVersion", 0));
                item->SetItem("maxVersion", IntAt(record, "maxVersion", VERSION_MAX));
                item->SetItem("tier", IntAt(record, "tier", 0));
                item->SetItem("most", IntAt(record, "most", 0));
                item->SetItem("oneOf", IntAt(record, "oneOf", 1));
                // An item without a category gets no such entry, rather than an empty one.
                if (!category.empty()) item->SetItem("category", category);
                items->SetItem("NEW", item);
            });
        });
    }
}

// Changes only what a record names. The default for each key is the value that the table has now,
// so a record that has only a `tableTitle` leaves the icon and the path as ParseLoot wrote them.
void DefinitionParser::ParseLootProperties(const Section& section, const Json& list) {
    ForRecords(section, list, [&](const Json& record) {
        const std::string name = TextAt(record, section.IdKey);
        mRecord = fmt::format("{}.{}", section.Path, ValidateKey(name));
        const Ref<Context> table = LootTable(mRecord, section.Schema);
        // A number that neither the record nor the table has is written as 0, so both keys exist
        // afterwards.
        for (std::string_view key : {"minimumProgressRequired", "isForLootTableOverride"})
            table->SetItem(key, IntAt(record, key, table->GetValueOrElse(key, 0)));
        for (std::string_view key : {"tableTitle", "iconName", "rootPath"})
            table->SetItem(key, TextAt(record, key, table->GetValueOrElse(key, "")));
    });
}

// Replaces the contents of boxes that the section "objects" has already defined; it never creates
// a box. For that reason "boxloot" has to come after "objects" in SECTIONS.
void DefinitionParser::ParseMysteryBoxLoot(const Section& section, const Json& boxes) {
    const Ref<Context> objects = Context::Root().Get(section.Path);
    for (const auto& [name, value] : NeedObject(boxes).items()) {
        Try(fmt::format("{}.{}", section.Path, name), [&] {
            const Ref<Context> box = objects->Exists(name);
            // The tag is tested too, because "objects" holds many other kinds of definitions, and
            // a wrong id would otherwise give one of them contents.
            if (!box || box->GetValueOrElse("tag", "") != "MysteryBox") throw BadRecord("there is no such mystery box");
            // Such a box keeps the contents it has. The return leaves only the function for this
            // box, and the loop goes on with the next one.
            if (box->GetValueOrElse("adminPanelBox", 0) != 0) return;
            const Ref<ContextList> contents = box->Get<ContextList>("contents");
            // The list is emptied so that contents from an earlier reading don't mix with the new
            // ones. This comes after the checks, so a box that is refused or left out keeps its
            // old list.
            contents->Clear();
            ForRecords(section, value, [&](const Json& record) {
                const std::string id = TextAt(record, "type");
                mRecord = fmt::format("{}.{}", section.Path, name);
                // The id is looked up first, so that the box never refers to an object that isn't
                // in the tree.
                if (!objects->Exists(id)) throw BadRecord("it may contain '" + id + "', which isn't defined before it");
                contents->SetItem("NEW_DISTINCT", Definition(id));
            });
        });
    }
}

void DefinitionParser::ParsePrizes(const Section& section, const Json& groups) {
    for (const auto& [name, value] : NeedObject(groups).items()) {
        // The path of the group is made once, when the function is created, and then serves all
        // its records: index 3 in the group "g" goes to "prizes.g.3".
        ForRecords(
            section, value, [&, group = fmt::format("{}.{}", section.Path, ValidateKey(name))](const Json& record) {
                const std::string index = TextAt(record, section.IdKey), prize = TextAt(record, "instanceType");
                // ParseRecord gets the whole record, including the plain id in `instanceType`. The
                // reference to the definition has to be written afterwards, or the plain id could
                // take its place.
                ParseRecord(group + "." + index, index, record, section.Schema, nullptr)
                    ->SetItem("instanceType", Definition(prize));
            });
    }
}

// ---- Scripts, sales, event points ----

void DefinitionParser::ParseScriptTriggers(const Section& section, const Json& list) {
    // A trigger that is switched off is left out before its id or anything else is read, so it
    // gets no entry in the tree from this record.
    ForRecords(section, list, [&](const Json& record) {
        const std::string enabled = TextAt(record, "enabled");
        if (EqualIgnoringCase(enabled, "false")) return;
        // Upper and lower case don't matter, so "TRUE" is accepted. Texts such as "1" or "yes" are
        // refused instead of being taken for one of the two.
        if (!EqualIgnoringCase(enabled, "true"))
            throw BadRecord("'enabled' is '" + enabled + "', neither true nor false");
        const std::string id = TextAt(record, section.IdKey);
        Context* trigger = ParseRecord(
            fmt::format("{}.{}", section.Path, ValidateKey(id)), id, record, section.Schema, nullptr);
        // Written after ParseRecord, so that both limits are there as ints even if the record
        // names none. The range is then 0 to VERSION_MAX.
        trigger->SetItem("minVersion", IntAt(record, "minVersion", 0));
        trigger->SetItem("maxVersion", IntAt(record, "maxVersion", VERSION_MAX));
    });
}

// Counts the ships in a text such as "2*HUL_A,slot:EQ_B,slot:EQ_C", which has their number, their hull and their parts.
static void WriteSaleShips(Context& sale, const Json& record) {
    // With "2*HUL_A,slot:EQ_B,slot:EQ_C" as `ship0` and "3*HUL_D" as `ship1`, `shipCount` becomes
    // 5, `leadShip` refers to HUL_A and `equippedList` is "EQ_B,EQ_C".
    int total = 0;
    // The numbering must have no gaps: the loop ends at the first number that is missing, so
    // `ship3` isn't seen without `ship2`. A member that is there but empty is passed over, and the
    // loop goes on.
    for (int i = 0; record.contains("ship" + ToText(i)); ++i) {
        const std::string text = TextAt(record, "ship" + ToText(i));
        if (text.empty()) continue;
        const size_t star = text.find('*');
        // A text without a number before a star stands for one ship, so "HUL_A,slot:EQ_B" adds 1.
        const bool isCounted = star != std::string::npos && star > 0;
        int count = 1;
        if (isCounted && !FromText(std::string_view(text).substr(0, star), count))
            throw BadRecord("'" + text + "' doesn't begin with a number of ships");
        total += count;
        // Only `ship0` describes the lead ship. The others just add to the total, so they need no
        // equipment. If `ship0` is empty, no lead ship is written.
        if (i > 0) continue;
        const std::string_view ship = std::string_view(text).substr(isCounted ? star + 1 : 0);
        const auto parts = Split(ship, ',');
        // The first part is the hull, so fewer than two parts means that nothing is equipped.
        if (parts.size() < 2) throw BadRecord("'" + text + "' names no equipment");
        std::string equipped;
        for (std::string_view part : std::span(parts).subspan(1)) {
            // Only the text after the first colon is kept: "slot:EQ_B" gives "EQ_B". A part
            // without a colon is taken whole.
            const size_t colon = part.find(':');
            equipped.append(equipped.empty() ? "" : ",")
                .append(colon == std::string_view::npos ? part : part.substr(colon + 1));
        }
        sale.SetItem("leadShip", Definition(parts[0]));
        sale.SetItem("equippedList", equipped);
    }
    sale.SetItem("shipCount", total);
}

void DefinitionParser::ParseTimedSales(const Section& section, const Json& list) {
    int order = 0;
    ForRecords(section, list, [&](const Json& record) {
        const std::string id = TextAt(record, section.IdKey);
        // ParseRecord runs first, as the argument, and returns the object of the sale. The values
        // derived from the ships are then added to that object.
        WriteSaleShips(
            *ParseRecord(fmt::format("{}.{}", section.Path, ValidateKey(id)), id, record, section.Schema, &order),
            record);
    });
}

void DefinitionParser::ParseEventCurrency(const Section& section, const Json& list) {
    ForRecords(section, list, [&](const Json& record) {
        const std::string id = TextAt(record, section.IdKey);
        Context* currency = ParseRecord(
            fmt::format("{}.{}", section.Path, ValidateKey(id)), id, record, section.Schema, nullptr);
        // These three are the same for all event currencies. They are written after ParseRecord,
        // so they replace whatever the record says under these keys.
        currency->SetItem("tag", "EventPoint");
        currency->SetItem("invCategory", "EventPointGeneric");
        currency->SetItem("invCategoryData", ">!/categories.EventPointGeneric");
    });
}

// ---- Skins ----

static int CountKeys(const Context& context) {
    int count = 0;
    for ([[maybe_unused]] std::string_view key : context.Keys()) ++count;
    return count;
}

// Reads how skins look on a hull or module, and writes this into the data tree below that hull or module.
void DefinitionParser::ParseSkins(const Section& section, const Json& list) {
    // One parser serves both sections, and the name of the section decides which keys are read and
    // what the skin inherits. Any name other than "hullSkins" is handled as modules.
    const bool isHull = section.Name == "hullSkins";
    const std::string_view itemKey = isHull ? "equipment" : "skinComponentType",
                           ownerKey = isHull ? "hull" : "moduleType";
    ForRecords(section, list, [&](const Json& record) {
        // Uses the section's Name, because the Path is "objects" for both kinds of skins and
        // wouldn't tell them apart. The skin isn't stored under this path.
        mRecord = fmt::format("{}.{}", section.Name, ValidateKey(TextAt(record, section.IdKey)));
        const std::string itemId = TextAt(record, itemKey), ownerId = TextAt(record, ownerKey);
        // Both have to be in the tree already: the item that gives the skin, and the hull or
        // module that wears it. The skin is written into the second and linked from the first.
        const Ref<Context> item = Context::Root().Exists("objects." + itemId),
                           owner = Context::Root().Exists("objects." + ownerId);
        if (!item) throw BadRecord("the skin item '" + itemId + "' isn't defined before it");
        if (!owner) throw BadRecord("'" + ownerId + "', which it is for, isn't defined before it");
        // no player can get this skin
        if (item->GetValueOrElse("dependsOn", "").find("Unobtainium") != std::string::npos) return;

        // The skin's key is the id of the item, not that of the record:
        // "objects.<owner>.skins.<item>". Two records with the same owner and item therefore write
        // to the same skin. It is created only after all checks, so a refused record leaves no
        // empty skin behind.
        const Ref<Context> skins = owner->Get("skins"), skin = skins->Get<ObjectContext>(itemId, section.Schema);
        // Takes the record's text, or that of the hull or module if the record has none or an
        // empty one, so a skin needs to name only what differs.
        const auto copy = [&](std::string_view key) {
            const std::string own = TextAt(record, key, "");
            skin->SetItem(key, own.empty() ? owner->GetValueOrElse(key, "") : own);
        };
        copy("descriptor");
        if (isHull) {
            copy("template");
            copy("skin");
        } else {
            // Unlike the texts above, this one isn't inherited from the module; without its own,
            // it is empty.
            skin->SetItem("rotateddescriptor", TextAt(record, "rotateddescriptor", ""));
        }
        // For a hull this reads back the descriptor that `copy` has just written, so it has to
        // come after it. A hull skin without a descriptor thus gets the hull's.
        skin->SetItem("rootPath", isHull ? skin->GetValueOrElse("descriptor", "") : TextAt(record, "moduleIconPath"));
        skin->SetItem("tag", isHull ? "HullSkin" : "ModuleSkin");
        skin->SetItem("type", Definition(itemId));
        skin->SetItem("isDefault", 0);

        const std::string name = owner->GetValueOrElse("name", "");
        // The level is that of the hull or module. The rarity comes from the hull for a hull skin,
        // but from the skin item for a module skin.
        const int level = owner->GetValueOrElse("level", 0),
                  rarity = (isHull ? owner : item)->GetValueOrElse("rarity", 0);
        // The section "rarities" comes before the skins in SECTIONS, so its colours are there by
        // now. If a rarity has none, the names stay plain text.
        const std::string colour = Context::Root().GetValueOrElse(fmt::format("rarities.{}.color", rarity), "");
        const auto coloured = [&](const std::string& text) {
            return colour.empty() ? text : fmt::format("<font color = '{}'>{}</font>", colour, text);
        };
        skin->SetItem("name", coloured(name));
        // With the name "N" and level 5, the text is "N [/returnKey.5:L]". Below level 1 it is the
        // name alone. The colour goes around the whole text.
        skin->SetItem("nameAndLevel", coloured(level >= 1 ? fmt::format("{} [/returnKey.{}:L]", name, level) : name));
        skin->SetItem("level", level);
        skin->SetItem("rarity", rarity);
        skin->SetItem("rarityType", fmt::format(">!/rarities.{}", rarity));

        // Counted anew from the keys instead of adding 1, so reading the same skin twice doesn't
        // raise the number.
        owner->SetItem("skinCount", CountKeys(*skins));
        // The way back from the item to the skin. The entry is under the owner's id, so one item
        // can serve several hulls or modules.
        item->Get(isHull ? "hulls" : "modules")
            ->SetItem(ownerId, fmt::format(">!/objects.{}.skins.{}", ownerId, itemId));
    });
}

}  // namespace qd
