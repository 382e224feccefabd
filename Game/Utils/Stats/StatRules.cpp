#include "Game/Utils/Stats/StatRules.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/GameState.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd::StatRules {
namespace {

constexpr Logger statLog("StatRules");
constexpr Text FINAL = ".finalItemType";

const Context* At(const std::string& path) { return path.empty() ? nullptr : Context::Root().Exists(path); }

std::string InBrackets(Text key) { return "[/s." + std::string(key) + "]"; }

const Context* CategoryOf(Text stat) { return Context::Root().Exists("dialog.statsCategories." + KeyOf(stat)); }

// Returns the path of `key` in the item, or in the finished item if `item` is something like a blueprint.
std::string FindBelow(const std::string& item, Text key) {
    for (const std::string& path : {item + "." + std::string(key), item + std::string(FINAL) + "." + std::string(key)})
        if (At(path)) return path;
    return {};
}

// ---- The info button ----

// An item can have hidden pieces of equipment that only work under a condition, which is listed as a stat. Returns the
// path of the piece whose condition is the stat `key`.
std::string FindHidden(const std::string& item, Text list, Text key, Text inside) {
    const std::string place = FindBelow(item, list);
    const Context* pieces = At(place);
    if (!pieces) return {};
    for (const Text index : pieces->Keys()) {
        const std::string piece = place + "." + std::string(index);
        if (Context::Root().GetValueOrElse(piece + ".conditionalTriggerRedirect.displayKey", "") != key) continue;
        return !inside.empty() && At(piece + "." + std::string(inside)) ? piece + "." + std::string(inside) : piece;
    }
    return {};
}

std::string FindInfo(const std::string& path, const Context& item, Text key) {
    const GameState* state = GameState::Current();
    if (const StatsOverflowDataItem* group = state ? state->StatOverflowPopupData().GetOverflowDataFromStatKey(key)
                                                   : nullptr)
        for (const std::string& owner : {path, path + std::string(FINAL)})
            if (const Context* node = At(owner); node && node->GetRawValue(group->ContextKey)) return path;
    const bool hasMany =
        Context::Root().GetValueOrElse("dialog.statsCategories." + std::string(key) + ".isMultipleCWTrigger", 0) == 1;
    if (const std::string piece = FindHidden(
            path, "hiddenConditionalEquipmentRedirects", key, "multipleHiddenComponentsRedirectList");
        !piece.empty())
        return piece;
    if (const std::string piece = FindHidden(
            path, "hiddenSlotEquipmentRedirects", key, hasMany ? "multipleWeaponRedirectList" : "");
        !piece.empty())
        return piece;
    if (key == "stats_surge_core") return FindBelow(path, "passiveSpawnOnShipDeathRedirect").empty() ? "" : path;
    if (key == "stats_spawn_ship_details") return FindBelow(path, "passivePlayerSpawnRedirect");
    if (key == "stats_component_ai_priority")
        if (const std::string spawned = FindBelow(path, "passivePlayerSpawnRedirect");
            At(spawned + ".statsComponentAiPriorities"))
            return spawned;
    const std::string trigger = FindBelow(path, "conditionalTriggerRedirect");
    const bool isTrigger = !trigger.empty() && Context::Root().GetValueOrElse(trigger + ".displayKey", "") == key;
    const bool isSuppression = key.find("stats_ablative_suppression") != key.npos
        && item.GetValueOrElse("tag", "") == BaseNames::TAG_OUTPOST;
    return isTrigger || isSuppression || key.find("stats_ship_role") != key.npos ? path : "";
}

// ---- Rows that aren't in an item's lists ----

std::string RepairStat(const Context& item) {
    for (const Text tag : {"tag", "completedItem.tag", "completedItem.productType.tag"})
        if (item.GetValueOrElse(tag, "") == BaseNames::TAG_MINEFEILD) return {};
    // For the repair yard, "Repair time" would read as if it meant fleets.
    if (item.GetValueOrElse("tag", "") == BaseNames::TAG_REPAIRYARD && item.GetValueOrElse("repair.Time", 0) > 0)
        return InBrackets("stats_Equip_Repair_Yard");
    if (const Context* product = item.Exists("finalItemType"))
        return product->GetValueOrElse("repair.Time", 0) > 0 ? InBrackets("stats_Equip_Repair_FinalItemType") : "";
    return item.GetValueOrElse("repair.Time", 0) > 0 ? InBrackets("stats_Equip_Repair") : "";
}

std::vector<std::string> RestrictionStats(const Context& item, size_t places) {
    std::vector<std::string> stats;
    if (item.GetDataNode("statsPopupCarrierField") && item.GetValueOrElse("tag", "") != "Hull") {
        const Context* triggered = item.Exists("triggeredStats");
        bool isListed = false;
        if (triggered)
            for (const Text index : triggered->Keys())
                isListed = isListed
                    || triggered->GetValueOrElse(std::string(index) + ".key", "") == "stats_carrier_field";
        if (!isListed) stats.push_back(InBrackets("stats_carrier_field"));
    }
    const std::string required = item.GetValueOrElse("baseModuleRequirement", "");
    std::vector<Text> modules = Split(required, ',');
    std::erase(modules, Text());
    if (modules.size() > places) stats.push_back(InBrackets("stats_restricted"));
    else
        for (const Text type : modules) {
            const Context* module = DefinitionOf(type);
            if (module && BaseNames::IsIn(BaseNames::MODULE_TAGS_ALL, module->GetValueOrElse("tag", "")))
                stats.push_back(module->Process("[/s.recipe_requirement]"));
        }
    if (const auto* hulls = dynamic_cast<const ContextList*>(item.Exists("equipRestrictionType")))
        stats.push_back(InBrackets(
            hulls->ListCount() == 1 ? "stats_hull_specific_restriction@equipRestrictionType.0" : "stats_restricted"));
    return stats;
}

std::vector<std::string> TextsIn(const Context* list) {
    std::vector<std::string> texts;
    if (list)
        for (const Text key : list->Keys())
            if (const ContextValue value = list->Item(key); value.IsText() && !value.Text().empty())
                texts.emplace_back(value.Text());
    return texts;
}

void AddRow(std::vector<StatRow>& rows, const std::string& item, Text stat) {
    if (std::optional<StatRow> row = RowOf(item, stat); row && std::ranges::find(rows, *row) == rows.end())
        rows.push_back(std::move(*row));
}

void AddBoosts(std::vector<StatRow>& rows, const std::string& path, const Context& item) {
    if (!BaseNames::IsIn(BaseNames::MODULE_TAGS_ALL, item.GetValueOrElse("tag", ""))) return;
    for (const std::string& stat : TextsIn(item.Exists("passiveBoostStats")))
        if (HasStat(item, stat)) AddRow(rows, path, stat);
}

}  // namespace

std::string KeyOf(Text stat) {
    if (stat.starts_with("[/s.")) stat = stat.substr(4, stat.find(']') - 4);
    return std::string(stat.substr(0, stat.find('@')));
}

// ---- Rows ----

bool HasStat(const Context& item, Text stat) {
    const Context* category = CategoryOf(stat);
    const std::string property = category ? category->GetValueOrElse("dataProperty", "") : "";
    if (property.empty() || item.GetDataNode(property)) return true;
    const ContextValue value = item.Item(property);
    // in definitions, a missing value is 0
    return value && (!value.IsNumber() || item.GetValueOrElse(property, 0.f) != 0);
}

std::string FindStat(std::string item, Text stat) {
    std::vector<std::string> seen;  // avoids endless loops, as modifiers may refer to each other
    while (const Context* node = std::ranges::find(seen, item) == seen.end() ? At(item) : nullptr) {
        if (HasStat(*node, stat)) return item;
        seen.push_back(std::exchange(item, {}));
        const Context* modifiers = node->Exists("modifiersArray");
        const auto use = [&](const Context* modifier) {
            const std::string name = modifier ? modifier->GetValueOrElse("operator", "") : "";
            if (item.empty() && !name.empty() && DefinitionOf(name)) item = "/objects." + name;
        };
        if (modifiers)
            for (const Text key : modifiers->Keys()) use(modifiers->Exists(key));
        else use(node->Exists("modifierBonus"));
    }
    return {};
}

std::optional<StatRow> RowOf(const std::string& path, Text stat) {
    const Context* item = At(path);
    if (!item) return {};
    StatRow row{std::string(stat), path};
    if (stat.find("stats_ship_role") != stat.npos)
        if (const Context* role = item->Exists("roleRedirect")) row.Stat = InBrackets(role->GetValueOrElse("key", ""));
    if (const std::string weapon = item->GetValueOrElse("spawnWeaponType", "");
        !weapon.empty() && stat.find("stats_sub_projectile_details") != stat.npos) {
        row.InfoItem = "/objects." + weapon;
        if (At(row.InfoItem)) return row;
        statLog.Error("An item lists the stats of its second shot, and there is no \"", weapon,
            "\": ", item->GetValueOrElse("type", ""));
        return {};
    }
    row.InfoItem = FindInfo(path, *item, KeyOf(row.Stat));
    return row;
}

std::vector<StatRow> RowsOf(const std::string& path, StatType type, Text otherList) {
    static constexpr Text NAMES[] = {"stats", "keyStats", "commonStats", "bonusStats"};
    const Context* item = At(path);
    std::string list = item ? item->GetValueOrElse(NAMES[static_cast<size_t>(type)], "") : "";
    if (item && !otherList.empty()) list = otherList;
    std::vector<StatRow> rows;
    if (list.empty()) return rows;
    if (type == StatType::stats || type == StatType::keyStats)
        if (const std::string repair = RepairStat(*item); !repair.empty()) AddRow(rows, path, repair);
    for (const std::string& stat : GameContextUtils::GetStats(list))
        if (const std::string place = FindStat(path, stat); !place.empty()) AddRow(rows, place, stat);
    if (type == StatType::stats && !item->GetValueOrElse("spawnWeaponType", "").empty())
        AddRow(rows, path, InBrackets("stats_sub_projectile_details"));
    for (const std::string& stat : RestrictionStats(*item, SIZE_MAX))
        if (HasStat(*item, stat)) AddRow(rows, path, stat);
    AddBoosts(rows, path, *item);
    return rows;
}

std::vector<StatRow> RowsOf(const std::string& path, const Selection& selection) {
    static constexpr Text LEAST[] = {"stats_Hull_SectorSpeed", "stats_build_time_finalItemType",
        "stats_build_time_finalItemType", "stats_Equip_Mass", "stats_Equip_MassShipPercent"};
    const Context* item = At(path);
    std::vector<StatRow> rows;
    if (!item) return rows;
    if (selection.List.find("stats") != Text::npos || selection.List.find("keyStats") != Text::npos)
        if (const std::string repair = RepairStat(*item); !repair.empty()) AddRow(rows, path, repair);
    if (!selection.Direct.empty()) {
        const Context* own = item->Exists(selection.Direct);
        for (const std::string& stat : TextsIn(own))
            if (stat.find("stats_weapon_ShieldSuppression") == stat.npos
                || item->GetDataNode("statsPopupShieldSuppression"))
                AddRow(rows, path, stat);
        if (!own && selection.ShowsEmptyText) AddRow(rows, path, InBrackets("stats_HullBonus_No_Stats"));
    }
    if (selection.Direct.empty() || selection.UsesBoth) {
        const std::string list = item->Process(selection.List);
        if (list.empty()) return {};
        for (const std::string& stat : GameContextUtils::GetStats(list)) AddRow(rows, path, stat);
    }
    if (item->GetDataNode("equipRestrictionType") || !item->GetValueOrElse("baseModuleRequirement", "").empty()) {
        const size_t most = static_cast<size_t>(std::max(selection.Most, 0));
        if (!item->GetValueOrElse("spawnWeaponType", "").empty())
            AddRow(rows, path, InBrackets("stats_sub_projectile_details"));
        for (const std::string& stat : RestrictionStats(*item, most - std::min(most, rows.size())))
            AddRow(rows, path, stat);
    }
    AddBoosts(rows, path, *item);
    for (const Text least : LEAST)
        if (const auto found = std::ranges::find(rows, InBrackets(least), &StatRow::Stat);
            static_cast<int>(rows.size()) > selection.Most && found != rows.end())
            rows.erase(found);
    if (selection.List.find("passiveBoostStats") != Text::npos
        || selection.Direct.find("passiveBoostStats") != Text::npos)
        std::erase_if(rows, [](const StatRow& row) { return row.Stat == "[/s.stats_primeshift]"; });
    return rows;
}

bool Holds(const Context& item, Text condition) {
    const std::vector<Text> words = Split(condition, ' ');
    if (words.size() < 3) return true;
    const Text key = words[0].starts_with('[') ? words[0].substr(1, words[0].size() - 2) : words[0];
    const Context& from = key.starts_with('/') ? Context::Root() : item;
    if (!from.Item(key)) return false;
    int limit = 0;
    (void)ReadNumber(words[2], limit);
    const float by = from.GetValueOrElse(key, 0.f) - static_cast<float>(limit);
    if (words[1] == "<") return by < 0;
    return words[1] == "=" ? by == 0 : by > 0;
}

std::vector<StatRow> RowsOfShip(const std::string& path, Text list) {
    const Context* ship = At(path);
    const Context* names = Context::Root().Exists("dialog.shipStats." + std::string(list));
    const GameState* state = GameState::Current();
    std::vector<StatRow> rows;
    if (!ship || !state) return rows;
    for (const std::string& name : TextsIn(names)) {
        const Context* category = Context::Root().Exists("dialog.shipStatCategories." + name);
        if (!category || !Holds(*ship, category->GetValueOrElse("enabledCondition", ""))) continue;
        const std::string place = category->GetValueOrElse("contextPath", ""),
                          highlight = category->GetValueOrElse("highlightCondition", ""),
                          popup = category->GetValueOrElse("popupContext", "");
        StatRow row{.Stat = "[" + category->GetValueOrElse("stat", "") + "]",
            .Item = place.empty() ? path : place,
            .Icon = "ui_icons_" + category->GetValueOrElse("icon", "")};
        row.IsHighlighted = !highlight.empty() && Holds(*ship, highlight);
        if (const StatsOverflowDataItem* group = popup.empty()
                ? nullptr
                : state->StatOverflowPopupData().GetOverflowDataFromContextKey(popup)) {
            if (category->GetValueOrElse("descriptionOnly", "") != "1") row.InfoItem = path;
            row.InfoStat = group->StatKey;
        }
        rows.push_back(std::move(row));
    }
    return rows;
}

// ---- The content of a row ----

// Returns the text of a stat. A stat can contain a path, as in "[/s.stats_dps@/objects.GunB]". A placeholder "[dps]" in
// its text then becomes "[/objects.GunB.dps]".
static std::string TextOfStat(Text stat) {
    if (!stat.starts_with("[/s.")) return std::string(stat);
    std::string text = Context::Root().GetValueOrElse("s." + KeyOf(stat), "");
    const size_t at = stat.find('@');
    if (at == stat.npos) return text;
    const std::string place = std::string(stat.substr(at + 1, stat.find(']') - at - 1)) + ".";
    for (size_t open = text.find('['); open != text.npos; open = text.find('[', open + 1))
        if (!Text(text).substr(open + 1).starts_with('/')) text.insert(open + 1, place);
    return text;
}

// Splits the text at the first colon that isn't in a placeholder. Also finds the wide colon that some languages use.
std::pair<std::string, std::string> NameAndValue(Text stat) {
    static constexpr Text WIDE_COLON = "\uFF1A";
    const std::string text = TextOfStat(stat);
    int depth = 0;
    for (size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '[') ++depth;
        if (text[i] == ']') --depth;
        const Text rest = Text(text).substr(i);
        const size_t wide = rest.starts_with(WIDE_COLON) ? WIDE_COLON.size() : 0, width = text[i] == ':' ? 1 : wide;
        if (depth > 0 || width == 0) continue;
        return {text.substr(0, i), std::string(Trimmed(rest.substr(width)))};
    }
    return {text.empty() ? std::string(stat) : text, ""};
}

std::string IconOf(Text stat, const Context& item) {
    const Context* category = CategoryOf(stat);
    const std::string icon = category ? item.Process(category->GetValueOrElse("icon", "")) : "";
    if (icon.empty()) return "ui_icons_status_lock_big";
    return icon.starts_with("ui_icons_") ? icon : "ui_icons_" + icon;
}

// ---- Comparing ----

std::string PropertyOf(const Context& item, Text stat) {
    const std::string value = NameAndValue(stat).second;
    for (size_t begin = value.find('['); begin != value.npos; begin = value.find('[', begin + 1)) {
        std::string name = value.substr(begin + 1, value.find_first_of(":]", begin) - begin - 1);
        if (name.find("/s.") != name.npos)
            if (const Context* category = CategoryOf(stat)) name = category->GetValueOrElse("genericStatType", name);
        if (float number = 0; item.TryGetValue(name, number)) return name;
    }
    return {};
}

static bool IsLessBetter(const std::string& key, Text property) {
    static constexpr Text PROPERTIES[] = {"mass", "repair.Time", "rechargeDelay", "cooldown", "spawnInterval",
        "spawnIdle", "phaseDrain", "initialTimer", "dotEffect_damageThresholdPercent",
        "weaponBoost_delayBeforeFirePercent", "weaponBoost_delayAfterFirePercent", "rangeMin"};
    // These stats say how much of its strength an enemy keeps, so a lower value is better.
    static constexpr Text STATS[] = {"EnemyDefense_Neg", "AblativeHealRatioPercSuppression",
        "AblativeSuppression_HealRatio", "PhaseHack_Charge", "PhaseHack_Drain"};
    return std::ranges::any_of(PROPERTIES, [&](Text less) { return property.ends_with(less); })
        || std::ranges::any_of(STATS, [&](Text less) { return key.find(less) != key.npos; })
        || (key.starts_with("stats_HullBonus_PassivePercent") && key.ends_with("Mass"));
}

// Returns the object that has this stat: the item itself, or a hidden piece of its equipment.
static const Context* FindObjectWithStat(const Context& item, Text key) {
    for (const Text list : {"hiddenConditionalEquipmentRedirects", "hiddenSlotEquipmentRedirects",
             "finalItemType.hiddenSlotEquipmentRedirects"})
        if (const Context* pieces = item.Exists(list))
            for (const Text index : pieces->Keys())
                if (const Context* piece = pieces->Exists(index);
                    piece && piece->GetValueOrElse("conditionalTriggerRedirect.displayKey", "") == key)
                    return piece;
    return item.GetValueOrElse("conditionalTriggerRedirect.displayKey", "") == key ? &item : nullptr;
}

// Compares the stats of a group. Groups may refer to each other, so each is compared only once.
static bool DiffersIn(
    const Context& item, const Context& other, const std::string& list, std::vector<std::string>& seen) {
    const Context* stats = item.Exists(list);
    if (!stats || std::ranges::find(seen, list) != seen.end()) return false;
    seen.push_back(list);
    for (const Text index : stats->Keys()) {
        const Context* stat = stats->Exists(index);
        if (!stat) continue;
        const std::string number = stat->GetValueOrElse("genericStatType", "");
        if (!number.empty() && item.GetValueOrElse(number, 0.f) != other.GetValueOrElse(number, 0.f)) return true;
        const GameState* state = GameState::Current();
        const std::string group(state && number.empty()
                ? state->StatOverflowPopupData().GetOverflowContextKeyFromStatKey(stat->GetValueOrElse("key", ""))
                : Text());
        if (!group.empty() && DiffersIn(item, other, group, seen)) return true;
    }
    return false;
}

static bool DiffersInside(const Context& item, const Context& other, const std::string& key) {
    const Context *own = FindObjectWithStat(item, key), *before = FindObjectWithStat(other, key);
    if (!own || !before) return own != before;
    for (const Text value : {"triggerValue", "duration"})
        if (const std::string at = "conditionalTriggerRedirect." + std::string(value);
            own->GetValueOrElse(at, 0.f) != before->GetValueOrElse(at, 0.f))
            return true;
    // the items also differ if their hidden equipment has different types
    const bool isOther = own != &item && before != &other
        && own->GetValueOrElse("type", "") != before->GetValueOrElse("type", "");
    std::vector<std::string> seen;
    return isOther || DiffersIn(*own, *before, "triggeredStats", seen)
        || DiffersIn(*own, *before, "triggeredStackStats", seen);
}

// Compares a stat without a number, which is an ability. One of the items may not have it, or its effects may differ.
static std::optional<Change> CompareAbility(const Context& item, const Context& other, Text stat) {
    const std::string key = KeyOf(stat);
    const bool isNew = HasStat(item, stat) && !HasStat(other, stat),
               isLost = HasStat(other, stat) && !HasStat(item, stat);
    const bool has = isNew || FindObjectWithStat(item, key), had = isLost || FindObjectWithStat(other, key);
    if (has != had)
        return Change{
            .Text = Context::Root().Process(has ? "[/s.stat_new]" : "[/s.stat_lost]"), .IsBetter = has, .IsMore = has};
    if (!DiffersInside(item, other, key)) return {};
    return Change{.Text = Context::Root().Process("[/s.stat_differs]"), .IsMixed = true};
}

// Whether the item has this value only while a condition is true.
static bool IsTriggered(const Context& item, const std::string& property) {
    const Context* stats = item.Exists("triggeredStats");
    if (!stats) return false;
    for (const Text index : stats->Keys())
        if (const Context* stat = stats->Exists(index); stat && stat->GetValueOrElse("genericStatType", "") == property)
            return true;
    return false;
}

std::optional<Change> Compare(const Context& item, const Context& other, Text stat) {
    std::string property = PropertyOf(item, stat);
    if (property.empty()) property = PropertyOf(other, stat);
    if (property.empty()) return CompareAbility(item, other, stat);
    const bool isSeldom = IsTriggered(other, property) && !IsTriggered(item, property);
    const float by = item.GetValueOrElse(property, 0.f) - (isSeldom ? 0.f : other.GetValueOrElse(property, 0.f));
    if (by == 0) return {};
    // Writes the difference in the same format as the value itself. The format is behind the colon in the value's
    // placeholder.
    const std::string value = NameAndValue(stat).second;
    const size_t at = value.rfind("[" + property), colon = value.find_first_of(":]", at);
    const std::string format = at == value.npos ? ":,]" : value.substr(colon, value.find(']', colon) - colon + 1);
    const float size = std::abs(by);
    const Text unit = at != value.npos && Text(value).substr(value.find(']', colon) + 1).starts_with('%') ? "%" : "";
    const std::string text = size == std::floor(size) ? Context::Filled("[i0" + format, {static_cast<int>(size)})
                                                      : Context::Filled("[f0" + format, {size});
    const bool isMore = by > 0;
    return Change{.Text = (isMore ? "+" : "-") + text + std::string(unit),
        .IsBetter = isMore != IsLessBetter(KeyOf(stat), property),
        .IsMore = isMore};
}

bool Differs(const Context& item, const Context& other, Text stat) {
    return Compare(item, other, stat) || DiffersInside(item, other, KeyOf(stat));
}

std::string RangeOf(const Context& item, const Context& highest, Text stat) {
    const Context* category = CategoryOf(stat);
    const std::string text = category ? category->GetValueOrElse("multiLevelKey", "") : "",
                      property = category ? category->GetValueOrElse("dataProperty", "") : "";
    const ContextValue from = text.empty() || property.empty() ? ContextValue() : item.Item(property),
                       to = from ? highest.Item(property) : ContextValue();
    float low = 0, high = 0;
    if (!from.Read(low) || !to.Read(high) || low >= high) return {};
    const bool isWhole = from.GetKind() == ContextValue::Kind::INT && to.GetKind() == from.GetKind();
    const auto [name, value] = NameAndValue(text);
    const std::string& shown = value.empty() ? name : value;
    return isWhole ? Context::Filled(shown, {static_cast<int>(low), static_cast<int>(high)})
                   : Context::Filled(shown, {low, high});
}

}  // namespace qd::StatRules
