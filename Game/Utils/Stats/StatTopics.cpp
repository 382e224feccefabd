/*
 * Builds the content of the stat popups: a title, an explanation, an icon and a list of rows. The
 * builders at the end take paths into the data tree, resolve them to objects, fill the words from
 * the stat's text keys and then append rows through the helpers in the unnamed namespace. Names,
 * icons and ready-made rows come from StatRules, while the entries under "dialog.statsCategories"
 * tell which value of an item belongs to a stat. Rows hold paths and placeholders more than
 * finished values, so that labels can fill them in. The builders for conditional items also pair
 * an item with the one it is compared with. Nothing is kept between calls; the results depend on
 * the data tree and the current GameState.
 */
#include "Game/Utils/Stats/StatTopics.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/GameState.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd::StatTopics {

using Text = std::string_view;

namespace {

constexpr Logger topicLog("StatTopics");

// Null for an empty path as well as for one that doesn't exist, so a caller can pass "" to say
// that there is no object.
const Context* At(const std::string& path) { return path.empty() ? nullptr : Context::Root().Exists(path); }

// The reverse of StatRules::KeyOf: "stats_dps" becomes "[/s.stats_dps]".
std::string InBrackets(Text key) { return "[/s." + std::string(key) + "]"; }

// Reads one property of a stat's entry, such as "genericStatType", the key of the item's value
// that the stat stands for. Empty if the stat has no entry or the entry lacks the property.
std::string CategoryText(Text stat, Text key) {
    return Context::Root().GetValueOrElse("dialog.statsCategories." + std::string(stat) + "." + std::string(key), "");
}

// Null if the key is missing and also if it holds something other than a list, because
// dynamic_cast passes a null pointer through.
const IContextList* ListAt(const Context& item, const std::string& key) {
    return dynamic_cast<const IContextList*>(item.Exists(key));
}

std::string PlainName(const Context& item) { return StringUtil::StripHTML(item.GetValueOrElse("name", "")); }

// Returns the title, explanation and icon of a stat. The key of the explanation begins with "statinfo_" in place of
// "stats_".
StatTopic DescribeStat(Text stat, const Context& item) {
    StatTopic topic;
    topic.Title = item.Process(StatRules::NameAndValue(InBrackets(stat)).first);
    // "stats_dps" gives "[/s.statinfo_dps]". A key without the prefix is kept whole, so "range"
    // gives "[/s.statinfo_range]".
    topic.Text = item.Process("[/s.statinfo_" + std::string(stat.substr(stat.starts_with("stats_") ? 6 : 0)) + "]");
    topic.Icon = StatRules::IconOf(stat, item);
    return topic;
}

// ---- Groups ----

// Some stats only apply to certain ships or items, which are listed at `key`. Adds a row for each ship or item.
void AddRestrictions(
    std::vector<StatRow>& rows, const std::string& path, const Context& item, Text stat, const std::string& key) {
    if (const IContextList* list = ListAt(item, key))
        for (int i = 0; i < list->ListCount(); ++i) {
            // Each row points at the list entry, not at the item, so that placeholders such as
            // "[name]" are filled from the ship or item that the entry describes.
            const std::string place = path + "." + key + "." + std::to_string(i);
            const Context* entry = At(place);
            if (!entry) continue;
            const std::string name = StatRules::NameAndValue(InBrackets(stat)).first,
                              icon = entry->GetValueOrElse("icon", "").empty() ? entry->GetValueOrElse("image", "")
                                                                               : entry->GetValueOrElse("icon", "");
            // The icon falls back from "icon" to "image" and gets the sprite prefix only if it
            // lacks it: "hull" becomes "ui_icons_hull". An empty name stays empty, since a bare
            // prefix would keep the row from using the stat's own icon.
            rows.push_back(
                {.Stat = name + (entry->GetValueOrElse("nameAndLevel", "").empty() ? ": [name]" : ": [nameAndLevel]"),
                    .Item = place,
                    .Icon = icon.empty() || icon.starts_with("ui_icons_") ? icon : "ui_icons_" + icon,
                    .Color = entry->GetValueOrElse("primaryColour", "")});
        }
}

// The name of a kind of ship. `kind` is a role, a category or a faction.
std::string NameOfShipKind(Text kind) {
    // Categories and factions use the lower-case key with a suffix, so the faction "Rebel" is
    // looked up as "s.rebel_name". A role replaces this text and keeps its own spelling. The first
    // match in the order role, category, faction decides; an unknown kind gives an empty name.
    std::string text;
    AppendLower(text, kind);
    if (GameState::IsHullRole(kind)) text = "stats_ship_role_" + std::string(kind);
    else if (GameState::IsHullCategory(kind)) text += "_category_name";
    else if (GameState::IsHUllFaction(kind)) text += "_name";
    else return "";
    return Context::Root().GetValueOrElse("s." + text, "");
}

// Adds the kinds of ships to which a stat applies. They are in a text such as "fighter:carrier,rebel": commas separate
// the kinds, and a colon joins two conditions that must both be true.
void AddTargets(
    std::vector<StatRow>& rows, const std::string& path, const Context& item, Text key, Text stat, Text icon) {
    const std::string targets = item.GetValueOrElse(key, ""), title = StatRules::NameAndValue(InBrackets(stat)).first;
    // For "fighter:carrier,rebel" the outer loop makes two rows: one with the names of fighter and
    // carrier joined by ", ", and one with the name of rebel.
    for (const Text target : Split(targets, ',')) {
        std::string names;
        for (const Text kind : Split(target, ':')) {
            const std::string name = NameOfShipKind(kind);
            if (!name.empty()) names += (names.empty() ? "" : ", ") + name;
        }
        // Kinds without a name are skipped one by one; a target gets no row only if none of its
        // kinds has a name.
        if (!names.empty()) rows.push_back({.Stat = title + ": " + names, .Item = path, .Icon = std::string(icon)});
    }
}

// Decides whether a stat is worth a row. Stats without a key, or whose key is itself a text
// placeholder, have no number to test and count as present.
bool HasValue(const Context& item, const std::string& key) {
    if (key.empty() || key.find("/s.") != key.npos) return true;
    const float value = item.GetValueOrElse(key, 0.f);
    // A recharge delay of 0 is a real value, so only a negative one means that there is none. For
    // other keys a text or an existing entry is enough, even if its number is 0.
    return key == "shield_rechargeDelay"
        ? value >= 0
        : std::abs(value) >= 0.0001f || !item.GetValueOrElse(key, "").empty() || item.Exists(key);
}

// If the item has a list of its stats for this group, returns the stats in the list. Otherwise returns all stats of the
// group for which the item has a value.
std::vector<std::string> StatsOf(const Context& item, const StatsOverflowDataItem& group) {
    std::vector<std::string> stats;
    // The carrier field skips both the item's own list and FindStatsOfGroup; its stats are picked
    // from the group's supported stats further down.
    const Context* list = group.ContextKey == "statsPopupCarrierField" ? nullptr : item.Exists(group.ContextKey);
    if (list)
        for (const Text index : list->Keys())
            if (const Context* stat = list->Exists(index)) stats.push_back(stat->GetValueOrElse("key", ""));
    // An item's list that is missing, or that yields no entries, falls through to the search by
    // group.
    if (!stats.empty()) return stats;
    if (group.ContextKey != "statsPopupCarrierField")
        return GameState::Current()->FindStatsOfGroup(item, group.ContextKey);
    std::vector<std::string> lines;  // if several stats have the same text, only the first one is listed
    for (const Text stat : group.SupportedStatsKeys()) {
        const std::string key = CategoryText(stat, "genericStatType"),
                          line = Context::Root().GetValueOrElse("s." + std::string(stat), "");
        // A value of 0 still counts if the key holds a list, because a list has no number of its
        // own.
        if (key.empty() || (item.GetValueOrElse(key, 0.f) == 0 && !ListAt(item, key))) continue;
        if (std::ranges::find(lines, line) != lines.end()) continue;
        lines.push_back(line);
        stats.emplace_back(stat);
    }
    return stats;
}

// Adds the row of one stat, or several rows if the stat's key names a restriction. With
// Zeros::HIDDEN, a stat without a value adds nothing; otherwise it gets a row even then.
void AddStat(
    std::vector<StatRow>& rows, const std::string& path, const Context& item, const std::string& stat, Zeros zeros) {
    const std::string key = CategoryText(stat, "genericStatType");
    if (zeros == Zeros::HIDDEN && !HasValue(item, key)) return;
    if (key.find("Restriction") != key.npos) return AddRestrictions(rows, path, item, stat, key);
    StatRow row{.Stat = InBrackets(stat), .Item = path};
    // Stats that launch a ship store the ship's id as their value. The path stays empty for other
    // stats, so At returns null and the row remains a plain one.
    const std::string ship = stat.ends_with("PlayerSpawn_Ship") ? "/spawnShips." + item.GetValueOrElse(key, "") : "";
    if (const Context* launched = At(ship)) {
        // The name of the ship is written into the text, so the row no longer consists of a lone
        // placeholder. That is why the icon is set here, and the info button is pointed at the
        // ship.
        row.Stat = StatRules::NameAndValue(row.Stat).first + ": " + PlainName(*launched);
        row.Icon = StatRules::IconOf(stat, item);
        row.InfoItem = ship;
    }
    // A negative value switches to the "_Neg" variant of the stat if one is defined. This replaces
    // the whole placeholder, so it has to come after the row's first text is set.
    if (item.GetValueOrElse(key, 0.f) < 0 && Context::Root().Exists("dialog.statsCategories." + stat + "_Neg"))
        row.Stat = InBrackets(stat + "_Neg");
    // Stats of the yes/no kind show a mark in place of their icon: positive from 1 upwards,
    // negative for 0. A missing value reads as -1 and also gets the negative mark.
    if (CategoryText(stat, "icon") == "yesno")
        row.Icon = item.GetValueOrElse(key, -1) >= 1 ? "ui_icons_status_pos_mini" : "ui_icons_status_neg_mini";
    rows.push_back(std::move(row));
}

// Adds the stats of a bridge's hidden equipment, which weakens the armour of enemy ships near the bridge.
void AddSuppression(std::vector<StatRow>& rows, const Context& bridge, const StatsOverflowDataItem& group) {
    // The equipment is a text of ids separated by ";". Each piece names in "carrierBoost_type" the
    // object that holds the effect, so the range is read from the piece and the other stats from
    // that object.
    const std::string pieces = bridge.GetValueOrElse("hiddenEquipment", "");
    for (const Text id : Split(pieces, ';')) {
        const std::string piece = "/objects." + std::string(id),
                          type = id.empty() ? "" : Context::Root().GetValueOrElse(piece + ".carrierBoost_type", ""),
                          place = "/objects." + type;
        const Context* effect = type.empty() ? nullptr : At(place);
        // Past this check the piece itself must exist, since a type was read from below its path;
        // the dereference in the next line relies on that.
        if (!effect) continue;
        AddStat(rows, piece, *At(piece), "stats_SupportRange", Zeros::HIDDEN);
        for (const Text stat : group.SupportedStatsKeys())
            if (effect->GetValueOrElse(CategoryText(stat, "genericStatType"), 0.f) != 0)
                AddStat(rows, place, *effect, std::string(stat), Zeros::HIDDEN);
    }
    // each row is compared with itself, so that it shows no difference
    for (StatRow& row : rows) row.Other = row.Item;
}

// ---- Conditions ----

// Returns the path of the definition that describes the condition and the effect. For a hull, this is the definition of
// a hidden piece of equipment.
std::string DefinitionOf(const Context& item) {
    // Hidden equipment takes precedence over "type". If several ids are listed, only the first is
    // used: "a;b" gives "/objects.a". Empty if the item has neither, which OfTrigger treats as an
    // error.
    const std::string hidden = item.GetValueOrElse("hiddenConditionalEquipment", ""),
                      id = hidden.empty() ? item.GetValueOrElse("type", "") : std::string(Split(hidden, ';')[0]);
    return id.empty() ? "" : "/objects." + id;
}

// Wraps the first occurrence of a placeholder in a colour tag, green for better and red for worse.
// A text without the placeholder is returned unchanged.
std::string Marked(std::string text, Text place, bool isBetter) {
    const size_t at = text.find(place);
    if (at == text.npos) return text;
    // The closing tag goes in first. Inserting the opening tag first would shift the text and make
    // the computed end position wrong.
    return text.insert(at + place.size(), "</font>")
        .insert(at, isBetter ? "<font color = '#5FE08A'>" : "<font color = '#FF8A78'>");
}

// Describes when a conditional item begins to work, and for how long. If `other` isn't null, numbers that differ from
// those of `other` are coloured.
std::string DescribeTrigger(const Context& trigger, const Context* other) {
    const std::string description = trigger.GetValueOrElse("statsDescription", "");
    // A description that is a placeholder is looked up here without filling it in, because the
    // colouring below searches for the raw "[triggerValue]" and "[duration]".
    std::string text = description.starts_with("[/s.")
        ? Context::Root().GetValueOrElse("s." + StatRules::KeyOf(description), "")
        : description;
    if (other) {
        const auto difference = [&](Text key) {
            return trigger.GetValueOrElse(key, 0.f) - other->GetValueOrElse(key, 0.f);
        };
        // Some triggers are better with a lower value, for example when they start below a
        // threshold. Both items must say so, or a higher value counts as better.
        const bool isLessBetter = trigger.GetValueOrElse("isDecreasePositive", 0) > 0
            && other->GetValueOrElse("isDecreasePositive", 0) > 0;
        // If the value rises from 20 to 30, `by` is 10 and the number turns green; with
        // isLessBetter it turns red. A drop from 30 to 20 gives the opposite colours. A longer
        // duration is better in either case.
        if (const float by = difference("triggerValue"); by != 0)
            text = Marked(std::move(text), "[triggerValue]", (by > 0) != isLessBetter);
        if (const float by = difference("duration"); by != 0) text = Marked(std::move(text), "[duration]", by > 0);
    }
    // The numbers are filled in last, after the colour tags are placed around their placeholders.
    return trigger.Process(text);
}

// Returns the words only, without rows. The title and text come from the trigger that the item
// redirects to; if `other` has no such trigger, nothing is coloured. Without a trigger of its own,
// the item gets an empty topic and an error is logged.
StatTopic WordsOfTrigger(const Context& item, const Context* other) {
    const Context* trigger = item.Exists("conditionalTriggerRedirect");
    if (!trigger) {
        topicLog.Remote("ERROR.ConditionalTriggersStatsPopupDialog.InitDialog",
            "Unable to find the Conditonal Trigger Redirect for the current object.");
        return {};
    }
    const std::string stat = trigger->GetValueOrElse("displayKey", "");
    return {.Title = Context::Root().Process(StatRules::NameAndValue(InBrackets(stat)).first),
        .Text = DescribeTrigger(*trigger, other ? other->Exists("conditionalTriggerRedirect") : nullptr),
        .Icon = StatRules::IconOf(stat, item)};
}

// Returns the kind of weapon or damage that a boost applies to, for StatRow::AppliesTo. Empty if
// the key contains none of the listed boost names. The item's own text wins; otherwise the first
// damage type whose target category equals the item's category supplies the name.
std::string BoostedKind(const Context& item, const std::string& key) {
    static constexpr Text BOOSTS[] = {"weaponBoost", "statusEffect", "passiveBonus_rangeBoost", "passiveBonus_dpsBoost",
        "passiveBonus_shipDamageBoost", "passiveBonus_moduleDamageBoost", "passiveBonus_boost", "passiveBonus_ionBoost",
        "passiveBonus_phasedBoost", "passiveBonus_phasicDPSBoost"};
    if (!std::ranges::any_of(BOOSTS, [&](Text boost) { return key.find(boost) != key.npos; })) return {};
    if (const std::string name = item.GetValueOrElse("boostCategoryTypeString", ""); !name.empty())
        return Context::Root().Process(InBrackets(name));
    const std::string kind = item.GetValueOrElse("boostCategoryType", "");
    const Context* types = kind.empty() ? nullptr : Context::Root().Exists("damageTypes");
    if (types)
        for (const Text id : types->Keys())
            if (const Context* type = types->Exists(id);
                type && type->GetValueOrElse("targetBoostCategoryType", "") == kind)
                return Context::Root().Process(type->GetValueOrElse("statString", ""));
    return {};
}

// Adds the stats that work while the condition is met. `path` is the definition that the rows
// refer to, while `item` supplies the list of stats and the kind they apply to. `other` becomes
// the comparison path of each row.
void AddTriggered(std::vector<StatRow>& rows, const std::string& path, const Context& item, const std::string& other) {
    const IContextList* listed = ListAt(item, "triggeredStats");
    std::vector<std::string> stats;
    for (int i = 0; listed && i < listed->ListCount(); ++i)
        stats.push_back(item.GetValueOrElse("triggeredStats." + std::to_string(i) + ".key", ""));
    // The filter needs the full list: std::erase_if moves elements while it runs, and a stat that
    // is removed itself must still hide others. If A is hidden by B and B by C, only C remains.
    const std::vector<std::string> all = stats;
    std::erase_if(stats, [&](const std::string& stat) {
        const std::string better = CategoryText(stat, "hideIfHasCategory");
        return stat.empty() || (!better.empty() && std::ranges::find(all, better) != all.end());
    });
    // Stats without a sort order count as 0, and the stable sort keeps equal ones in the order of
    // the item's list.
    std::ranges::stable_sort(stats, {}, [](const std::string& stat) {
        return Context::Root().GetValueOrElse("dialog.statsCategories." + stat + ".popupSortOrder", 0);
    });
    for (const std::string& stat : stats)
        if (std::optional<StatRow> row = StatRules::RowOf(path, InBrackets(stat))) {
            row->AppliesTo = BoostedKind(item, CategoryText(stat, "genericStatType"));
            row->Other = other;
            rows.push_back(std::move(*row));
        }
    // A missing list is normal for items with a damage matrix or with only a stacking effect, so
    // these log nothing. The log has no influence on the rows.
    if (!listed && !item.Exists("weaponBoost_damageMatrix") && item.GetValueOrElse("onlyStackingTrigger", 0) != 1)
        topicLog.Remote("ERROR.ConditionalTriggersStatsPopupDialog.InitDialog",
            "Could not find an 'triggeredStats' data in context for the object: ", path);
}

// Some effects grow each time the item's condition is met. Adds a row for each of them.
void AddStacking(std::vector<StatRow>& rows, const Context& item) {
    const std::string id = item.GetValueOrElse("stackingEffect", ""), place = id.empty() ? "" : "/objects." + id;
    const Context* effect = At(place);
    if (!effect) return;
    std::vector<std::string> stats;
    // The item's own list decides if it has one. Otherwise every known stat is tried against the
    // effect, and those with a value are shown.
    if (const IContextList* listed = ListAt(item, "triggeredStackStats"))
        for (int i = 0; i < listed->ListCount(); ++i)
            stats.push_back(item.GetValueOrElse("triggeredStackStats." + std::to_string(i) + ".key", ""));
    else if (const Context* categories = Context::Root().Exists("dialog.statsCategories"))
        for (const Text stat : categories->Keys()) {
            const std::string key = CategoryText(stat, "genericStatType"),
                              text = key.empty() ? "" : effect->GetValueOrElse(key, "");
            // Values that are words and not numbers are recognized by their text; "0" is excluded
            // so that a plain zero isn't taken for such a word.
            if (!key.empty() && (effect->GetValueOrElse(key, 0.f) != 0 || (!text.empty() && text != "0")))
                stats.emplace_back(stat);
        }
    for (const std::string& stat : stats)
        if (!stat.empty()) rows.push_back({.Stat = InBrackets(stat), .Item = place});
}

// Calls `call` for one item, or for each item of a list together with the item at the same index in the other list.
void ForEach(const std::string& path, const std::string& other,
    const std::function<void(const std::string& item, const std::string& other)>& call) {
    const auto* list = dynamic_cast<const IContextList*>(At(path));
    // A path that isn't a list, even one that doesn't exist, leads to exactly one call, so the
    // callback has to check its item itself.
    if (!list) return call(path, other);
    const auto* others = dynamic_cast<const IContextList*>(At(other));
    for (int i = 0; i < list->ListCount(); ++i) {
        const std::string index = "." + std::to_string(i);
        // Items are paired by index only. With three items and two others, the third gets an empty
        // path and is therefore not compared.
        call(path + index, others && i < others->ListCount() ? other + index : "");
    }
}

}  // namespace

bool IsConditionalTrigger(Text stat) {
    return std::ranges::count(GameState::CurrentLists().ConditionalTriggerDisplayKeys, stat) > 0;
}

bool IsConditionalWeapon(const Context& item) {
    return item.GetValueOrElse("tag", "").find("Weapon") != std::string::npos
        && !item.GetValueOrElse("conditionalTrigger", "").empty();
}

// There is no item here, so the placeholders in the texts are resolved against the root of the
// data tree.
StatTopic OfRole(Text stat) { return DescribeStat(stat, Context::Root()); }

// Builds the popup for a group of stats. An unknown key, or no current game, gives an empty topic.
// A path without an object still gives the words, but no rows.
StatTopic OfGroup(const std::string& path, Text contextKey, Zeros zeros) {
    const StatsOverflowDataItem* group = GameState::Current()
        ? GameState::Current()->StatOverflowPopupData().GetOverflowDataFromContextKey(contextKey)
        : nullptr;
    const Context* item = At(path);
    if (!group) {
        topicLog.Error("Unsupported context key for StatsOverflowPopup. Key = ", contextKey);
        return {};
    }
    StatTopic topic = DescribeStat(group->StatKey, item ? *item : Context::Root());
    if (!item) return topic;
    const Context* type = item->Exists("type");  // only objects that the player has built have a "type"
    // The tag is read from the definition if the object has one, otherwise from the object itself.
    // For anything but an outpost `bridge` becomes null, and the suppression group is then handled
    // like the other groups.
    const Context* bridge = type ? type : item;
    if (bridge->GetValueOrElse("tag", "") != BaseNames::TAG_OUTPOST) bridge = nullptr;
    if (contextKey == "equipRestrictionType")
        AddRestrictions(topic.Rows, path, *item, "stats_hull_multi_restriction", std::string(contextKey));
    else if (contextKey == "statsPopupAblativeSuppression" && bridge) AddSuppression(topic.Rows, *bridge, *group);
    else
        for (const std::string& stat : StatsOf(*item, *group)) AddStat(topic.Rows, path, *item, stat, zeros);

    // The rows from here on come in addition to those of the group and follow them, so they must
    // stay below the branches above.
    if (contextKey == "statsPopupMindControlBoost")
        AddTargets(topic.Rows, path, *item, "mindControl_targets", "stats_mindControl_effects_on",
            "ui_icons_stat_mind_control_affects");
    if (contextKey == "statsComponentAiPriorities")
        AddTargets(topic.Rows, path, *item, "aiTargetPriority_priorityTargets",
            "stats_ai_priorityRange_priority_target", "ui_icons_stat_type_precise");
    // The damage of a carrier field is one value with two possible stats: the type "spec" selects
    // the energy stat, any other type the general one.
    if (contextKey == "statsPopupCarrierField" && item->GetValueOrElse("carrierBoost_damagePerSec", 0.f) > 0)
        AddStat(topic.Rows, path, *item,
            item->GetValueOrElse("carrierBoost_damageType", "") == "spec" ? "stats_CarrierField_DPS_Energy"
                                                                          : "stats_CarrierField_DPS",
            zeros);
    if (topic.Rows.empty())
        topicLog.Error("Failed to find data for supplied context key. Key = ", contextKey, " Object = ", path);
    return topic;
}

// Lists the stats of a ship that an item launches, taking each from the ship or from one of its
// parts. After the fixed list come the passive boosts of the hull, and then rows that depend on
// particular effects.
StatTopic OfSpawnedShip(const std::string& path) {
    const Context* ship = At(path);
    if (!ship) return {};
    StatTopic topic{.Title = PlainName(*ship),
        .Text = ship->Process("[/s.statinfo_spawn_ship_details]"),
        .Icon = StatRules::IconOf("stats_spawn_ship_details", *ship)};
    // The order matters: the search below stops at the first owner with a value, so the ship
    // itself goes before its parts.
    std::vector<std::string> owners{path};  // the ship and its parts
    const std::string slots = ship->GetValueOrElse("slots", "");
    // A slot has the form "slot:object", so "1:engine" adds "/objects.engine". Slots without a
    // colon or with an unknown object are skipped, which lets the loop below dereference each
    // owner.
    for (const Text slot : Split(slots, ','))
        if (const size_t colon = slot.find(':');
            colon != slot.npos && At("/objects." + std::string(slot.substr(colon + 1))))
            owners.push_back("/objects." + std::string(slot.substr(colon + 1)));
    for (const std::string& stat : GameContextUtils::GetStats("SpawnShip"))
        for (const std::string& owner : owners) {
            const std::string key = CategoryText(StatRules::KeyOf(stat), "dataProperty");
            // A stat without a key counts as present, so it is taken from the ship, the first
            // owner.
            if (!HasValue(*At(owner), key)) continue;
            std::optional<StatRow> row = StatRules::RowOf(owner, stat);
            // A row without an info button is tied to the ship even if the value was found on a
            // part. A row with one keeps its own path.
            if (row && row->InfoItem.empty()) row->Item = path;
            if (row) topic.Rows.push_back(std::move(*row));
            // Ends the search at the first owner that has the value, even if no row could be made
            // for it, so that a stat appears at most once in this list.
            break;
        }
    const auto add = [&](const std::string& owner, const std::string& stat) {
        if (std::optional<StatRow> row = StatRules::RowOf(owner, stat)) topic.Rows.push_back(std::move(*row));
    };
    if (const Context* boosts = ship->Exists("hullObject.passiveBoostStats"))
        for (const Text key : boosts->Keys())
            if (const std::string stat = boosts->GetValueOrElse(key, ""); !stat.empty())
                add(path + ".hullObject", stat);
    const auto hasAny = [&](std::initializer_list<Text> keys) {
        return std::ranges::any_of(keys, [&](Text key) { return ship->GetValueOrElse(key, 0.f) != 0; });
    };
    if (!ship->GetValueOrElse("aiTargetPriority_priorityTargets", "").empty())
        add(path, InBrackets("stats_component_ai_priority"));
    if (hasAny({"weaponBoost_exBurstDurInt", "weaponBoost_exBurstDamMod", "weaponBoost_exBurstDamModCap",
            "weaponBoost_exBurstDurTimeCap"}))
        add(path, InBrackets("stats_beamburst"));
    // The remaining two rows show cooldowns, so they need a cooldown as well as the matching
    // effect.
    if (!hasAny({"statusEffect_cooldown"})) return topic;
    if (hasAny({"statusEffect_suppressShieldRegenDuration", "statusEffect_suppressShieldRegenPerc"}))
        topic.Rows.push_back({.Stat = InBrackets("stats_Weapon_ShieldSuppression_Cooldown"),
            .Item = path,
            .Icon = "ui_icons_stat_shieldregen_suppression"});
    if (hasAny({"statusEffect_stasisAmountSpeed", "statusEffect_stasisDuration"}))
        topic.Rows.push_back(
            {.Stat = InBrackets("stats_Weapon_StasisCooldown"), .Item = path, .Icon = "ui_icons_stat_stasis"});
    return topic;
}

// Builds the popup for one conditional item or a list of them. All rows go into one topic, whose
// words come from the first item with a definition.
StatTopic OfTrigger(const std::string& path, const std::string& otherPath) {
    StatTopic topic;
    bool isFirst = true;
    ForEach(path, otherPath, [&](const std::string& itemPath, const std::string& other) {
        const Context* item = At(itemPath);
        const std::string definition = item ? DefinitionOf(*item) : "";
        if (definition.empty())
            return topicLog.Remote("ERROR.ConditionalTriggersStatsPopupDialog.InitDialog",
                "Could not find path for object that was passed to the dialog.");
        const Context* second = At(other);
        // The assignment replaces the whole topic, so it must happen once, before rows are added.
        // An item without a definition has already returned by now and leaves the flag set for the
        // next one.
        if (std::exchange(isFirst, false)) topic = WordsOfTrigger(*item, second);
        // The triggered stats are compared with the definition of the other item. The path is
        // empty if there is none.
        AddTriggered(topic.Rows, definition, *item, second ? DefinitionOf(*second) : "");
        AddStacking(topic.Rows, *item);
    });
    return topic;
}

StatTopic OfConditionalWeapon(const std::string& path, const std::string& other) {
    const Context* weapon = At(path);
    if (!weapon || weapon->GetValueOrElse("type", "").empty()) {
        topicLog.Remote("ERROR.ConditionalWeaponStatsPopupDialog.InitDialog",
            "Could not find path for object that was passed to the dialog.");
        return {};
    }
    StatTopic topic = WordsOfTrigger(*weapon, At(other));
    // The rows describe the weapon's definition, not the weapon at `path`, which is only needed
    // for the words and the type.
    topic.Rows = StatRules::RowsOf("/objects." + weapon->GetValueOrElse("type", ""), StatRules::StatType::stats);
    // The trigger is already described by the title and text, so its own stat is removed from the
    // rows.
    std::erase_if(topic.Rows, [](const StatRow& row) { return IsConditionalTrigger(StatRules::KeyOf(row.Stat)); });
    for (StatRow& row : topic.Rows) row.Other = other;
    return topic;
}

StatTopic OfConditionalWeapons(const std::string& path, const std::string& others) {
    StatTopic topic;
    ForEach(path, others, [&](const std::string& weaponPath, const std::string& other) {
        const Context* weapon = At(weaponPath);
        if (!weapon || weapon->GetValueOrElse("type", "").empty()) return;
        // Each usable weapon adds a row, so only the first one finds the list empty and sets the
        // words. They stand for all the weapons, hence no comparison and no colours.
        if (topic.Rows.empty()) topic = WordsOfTrigger(*weapon, nullptr);
        const std::string definition = "/objects." + weapon->GetValueOrElse("type", "");
        // One row for a whole weapon: its name is the text, and the info button leads to the
        // definition, where its stats are.
        topic.Rows.push_back({.Stat = weapon->GetValueOrElse("name", ""),
            .Item = definition,
            .InfoItem = definition,
            .Icon = "ui_icons_stat_dps",
            .Other = other});
    });
    return topic;
}

}  // namespace qd::StatTopics
