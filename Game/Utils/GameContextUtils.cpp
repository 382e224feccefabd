#include "Game/Utils/GameContextUtils.h"
#include "Game/Data/BaseNames.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Text.h"

namespace qd {

static constexpr Logger contextLog("GameContextUtils");

static int64_t NumberAt(const Context& context, std::string_view path) { return context.GetValueOrElse(path, 0); }

static bool IsPersistent(std::string_view tag) { return tag == "PersistentComponent" || tag == "PersistentWeapon"; }

// ---- Limits of what the player may have ----

const std::array<const char*, 2>& GameContextUtils::GetRemainingTillMaxBindPaths(const Context& item) {
    static constexpr std::array<const char*, 2> CONSUMABLE = {"consumableInstance.count", "softCap"},
                                                BLUEPRINT = {"instance.curPieces", "pieces"},
                                                RESOURCE = {"instance.cur", "instance.max"}, OTHERS = {"cur", "max"};
    const std::string tag = item.GetValueOrElse("tag", "");
    if (tag == "Consumable") return CONSUMABLE;
    if (tag == "Blueprint") return BLUEPRINT;
    return tag == "Resource" ? RESOURCE : OTHERS;
}

int GameContextUtils::GetRemainingInLife(const Context& item) {
    const int most = item.GetValueOrElse("lifeTimeCap", 0),
              had = std::max(item.GetValueOrElse("consumableInstance.count", 0),
                  item.GetValueOrElse("consumableInstance.lifeTimeCount", 0));
    return most < 1 ? std::numeric_limits<int>::max() : std::max(most - had, 0);
}

// How many more of an item the player may get. Without a "softCap", only the "lifeTimeCap" is a limit.
static int64_t ConsumablesUntilLimit(const Context& item) {
    const int64_t most = NumberAt(item, "softCap"),
                  held = std::max(
                      NumberAt(item, "consumableInstance.count"), NumberAt(item, "productType.curPersistent"));
    const int64_t inLife = GameContextUtils::GetRemainingInLife(item);
    return most < 1 ? inLife : std::min(inLife, most - held);
}

int GameContextUtils::GetRemainingTillMax(const Context& item, bool& hasSoftCap, bool checkNonPersistent) {
    const std::string tag = item.GetValueOrElse("tag", "");
    hasSoftCap = tag == "Consumable";
    int64_t remaining = 0;
    if (hasSoftCap) remaining = ConsumablesUntilLimit(item);
    else if (tag == "Blueprint") remaining = NumberAt(item, "pieces") - BlueprintHelper::GetNumPieces(item);
    else if (tag == "MysteryBox") remaining = NumberAt(item, "max") - NumberAt(item, "count");
    else if (tag == "Resource") {
        if (item.Exists("instance")) remaining = NumberAt(item, "instance.max") - NumberAt(item, "instance.cur");
        else
            contextLog.Remote("ERROR.GameContextUtils.GetRemainingTillMax", "Resource type '",
                item.GetValueOrElse("type", ""), "' does not have an instance");
    } else {
        if (checkNonPersistent && !IsPersistent(tag)) return -1;
        remaining = NumberAt(item, "max")
            - std::max(NumberAt(item, "cur"), IsPersistent(tag) ? NumberAt(item, "numFreeTotal") : 0);
    }
    return ToInt(static_cast<double>(std::max<int64_t>(0, remaining)));
}

bool GameContextUtils::IsBaseModuleRestrictionMet(const Context& item) {
    const std::string modules = item.GetValueOrElse("baseModuleRequirement", "");
    return std::ranges::all_of(Split(modules, ','), [](std::string_view id) {
        const Context* module = DefinitionOf(id);
        return !module || NumberAt(*module, "cur") == 1;
    });
}

// ---- Themes ----

void GameContextUtils::CreateRedirect(std::string_view value, std::string_view path, Context& output,
    std::string_view outputKey, std::string_view defaultRedirect, bool isConstantRedirect) {
    static constexpr std::string_view KEY = "GameContextUtils.CreateRedirect.ERROR";
    if (value.empty()) {
        contextLog.Warn("Trying to create redirect with empty value");
        return output.SetItem(outputKey, defaultRedirect);
    }
    if (path.empty()) return contextLog.Remote(KEY, "Trying to create redirect with empty path");
    if (!defaultRedirect.starts_with(">/") && !defaultRedirect.starts_with(">!/")) {
        contextLog.Error("Default redirect string is not a redirect : ", defaultRedirect, " when redirecting ", path,
            ".", value, " to ", outputKey);
        return contextLog.Remote(KEY, "Default redirect string is not a redirect");
    }
    const std::string target = (path.starts_with('/') ? "" : "/") + std::string(path) + "." + std::string(value);
    if (Context::Root().Exists(target)) return output.SetItem(outputKey, (isConstantRedirect ? ">!" : ">") + target);
    contextLog.Warn("Attempting to set up a redirect to a node that doesn't exist : ", path, ".", value);
    output.SetItem(outputKey, defaultRedirect);
}

std::string GameContextUtils::MapFactionName(std::string_view faction) {
    std::string name;
    AppendLower(name, faction);
    if (name == "irspec") return "xd";
    return name == "zovazuder" ? "robot" : name;
}

std::string GameContextUtils::GetFactionFromContext(const Context& context) {
    std::string faction;
    return context.TryGetValue("faction", faction) ? MapFactionName(faction) : "unowen";
}

// ---- Pictures ----

using GameContextUtils::ContextImageInfo, GameContextUtils::TypeImageInfoFlags;

static bool ShowsBlueprint(const Context& item, const std::string& path, const TypeImageInfoFlags& flags) {
    const int64_t pieces = NumberAt(item, path + "pieces");
    if (flags.IgnoreBlueprintImage || NumberAt(item, "quantity") >= pieces
        || NumberAt(item, path + "instance.curPieces") >= pieces)
        return false;
    return !flags.HideBlueprintIfCreditsOwned || NumberAt(item, path + "finalItemType.consumableContext.count") <= 0;
}

static std::string BlueprintIcon(const Context& item, const std::string& path, const TypeImageInfoFlags& flags) {
    if (item.GetValueOrElse("finalItemType.tag", "").find("Persistent") != std::string::npos) return "icon.png";
    if (ShowsBlueprint(item, path, flags)) return "iconbp.png";
    for (const std::string& from : {std::string(), path})
        if (item.Exists(from + "completedItem.invCategoryData"))
            return "[" + from + "completedItem.invCategoryData.instanceIconFile]";
    return "icon.png";
}

// The category of a prize says whether the prize is a piece of a blueprint or the whole blueprint.
static std::string PrizeCategory(const Context& item) {
    const Context* prize = item.Exists("owner.prizeData." + item.GetValueOrElse("id", ""));
    return (prize ? *prize : item).GetValueOrElse("invCategoryData.id", "");
}

// Writes to `info` where the picture of a blueprint is. Returns false if `info` still needs the icon of the item's
// category.
static bool DescribeBlueprint(
    const Context& item, const std::string& path, const TypeImageInfoFlags& flags, ContextImageInfo& info) {
    const bool isPrize = item.Exists("owner");
    const std::string category = isPrize ? PrizeCategory(item) : "";
    const bool isWhole = category == "BlueprintFull";
    if (isPrize && !isWhole && category != "Blueprint") return false;
    if (flags.HandleFormations && item.GetValueOrElse(path + "completedItem.tag", "") == "Formation") {
        std::string count = path + "instance.curPieces";
        if (isPrize) count = isWhole ? path + "pieces" : "1";
        info = {path + "type", "", count, path + "pieces"};
        return false;
    }
    info.ItemRootPath = "[" + path + "completedItem.rootPath]";
    if (isPrize) info.ItemIcon = isWhole ? "icon.png" : "iconbp.png";
    else info.ItemIcon = BlueprintIcon(item, path, flags);
    return true;
}

static ContextImageInfo DescribeOther(
    const Context& item, std::string_view tag, const std::string& path, const TypeImageInfoFlags& flags) {
    static constexpr std::string_view WITH_OWN_PICTURE[] = {"Resource", "Coins", "Hull", "HullSkin",
        "PersistentComponent", "PersistentWeapon", "Component", "Weapon", "MysteryBox", "LootTable", "Module",
        "Outpost", "ShipFactory", "RepairYard", "Research", "Minefield", "Production", "GoldMine", "Workshop",
        "Academy"};
    const auto folder = [&](const char* key) { return "[" + path + key + "]"; };
    if (tag == "Formation" && flags.HandleFormations)
        return {path + "type", "", path + "instance.curPieces", path + "pieces"};
    if (tag == "MysteryBox" && flags.UseSmallBoxPath) return {folder("boxPath"), "icon.png", "", ""};
    if (tag == "FleetCommander") return {folder("imagePath"), "icon.png", "", ""};
    if (tag == "ShipTemplateDef") return {folder("iconRootPath"), folder("icon"), "", ""};
    if (tag == "LootTable")
        return {folder("rootPath"), item.GetNonEmptyStringOrElse(path + "iconName", "miniicon.png"), "", ""};
    if (tag == "Consumable" || tag == "TimeToken" || tag == "Recipe")
        return {folder("finalItemType.rootPath"), "icon.png", "", ""};
    const bool hasOwn = std::ranges::find(WITH_OWN_PICTURE, tag) != std::end(WITH_OWN_PICTURE);
    return {folder(hasOwn ? "rootPath" : "completedItem.rootPath"), "icon.png", "", ""};
}

ContextImageInfo GameContextUtils::GetTypeImageInfo(
    const Context& item, std::string_view itemTag, const std::string& pathAppend, const TypeImageInfoFlags& flags) {
    ContextImageInfo info;
    if (itemTag != "Blueprint") info = DescribeOther(item, itemTag, pathAppend, flags);
    else if (DescribeBlueprint(item, pathAppend, flags, info)) return info;
    static constexpr const char* ICON = "invCategoryData.instanceIconFile";
    const std::string icon = item.GetNonEmptyStringOrElse(ICON, item.GetValueOrElse(pathAppend + ICON, ""));
    if (!icon.empty()) info.ItemIcon = flags.IgnoreBlueprintImage && icon == "iconbp.png" ? "icon.png" : icon;
    return info;
}

// ---- Items in lists ----

std::string_view GameContextUtils::GetCompletedItemSubContextString(std::string_view tag) {
    if (tag == "ShipTemplateDef" || tag == "Blueprint") return "completedItem";
    return tag == "Consumable" ? "finalItemType" : "";
}

static void WriteItem(Context& row, std::string_view redirect, std::string_view objectType, std::string_view tag,
    std::string_view blueprintIcon) {
    const std::string_view below = GameContextUtils::GetCompletedItemSubContextString(tag);
    row.SetItem("completedItem",
        std::string(redirect) + "objects." + std::string(objectType) + (below.empty() ? "" : ".") + std::string(below));
    const bool isItself = tag == "MysteryBox" || tag == "Resource" || tag == "Coins",
               isFleet = tag == "ShipTemplateDef";
    // ships have a sprite, and no folder of pictures
    const bool isShip = row.GetValueOrElse("completedItem.tag", "") == "Hull";
    std::string_view rootPath = "[completedItem.rootPath]";
    if (isShip) rootPath = "";
    else if (isItself) rootPath = "[type.rootPath]";
    else if (isFleet) rootPath = "[type.iconRootPath]";
    row.SetItem("itemRootPath", rootPath);
    std::string icon = isFleet ? "[type.icon]" : "icon.png";
    if (tag == "Blueprint") icon = blueprintIcon;
    if (tag == "Consumable") icon = row.GetNonEmptyStringOrElse("type.invCategoryData.instanceIconFile", icon);
    row.SetItem("itemIcon", icon);
    std::string_view sprite = "ui_common_emptysprite";
    if (isShip) sprite = icon == "iconbp.png" ? "[completedItem.blueprinticonSprite]" : "[completedItem.iconSprite]";
    row.SetItem("itemSprite", sprite);
}

void GameContextUtils::CreateSubItemContext(Context& row, std::string_view objectType) {
    static constexpr std::pair<std::string_view, std::string_view> BADGES[] = {
        {"MysteryBox", "ui_icons_stat_mysterybox"}, {"Blueprint", "ui_icons_feed_blueprint"},
        {"ShipTemplateDef", "ui_icons_feed_fleet_manage"}, {"Hull", "ui_icons_feed_ship"},
        {"Weapon", "ui_icons_feed_research"}, {"Component", "ui_icons_feed_research"},
        {"PersistentComponent", "ui_icons_feed_research"}, {"PersistentWeapon", "ui_icons_feed_research"}};
    row.SetItem("type", ">!/objects." + std::string(objectType));
    const std::string tag = row.GetValueOrElse("type.tag", "");
    WriteItem(row, ">!/", objectType, tag, "iconbp.png");
    for (const auto& [badgeTag, badge] : BADGES)
        if (badgeTag == tag) row.SetItem("itemTypeIconPath", badge);
}

void GameContextUtils::SetupCompleteItemContext(Context& row) {
    const bool isComplete = NumberAt(row, "quantity") >= NumberAt(row, "type.pieces");
    std::string type = row.GetValueOrElse("type", "");
    if (type.empty()) type = row.GetValueOrElse("type.type", "");
    WriteItem(row, ">/", type, row.GetValueOrElse("type.tag", ""), isComplete ? "icon.png" : "iconbp.png");
}

void GameContextUtils::WriteLook(Context& row, const std::string& objectType, int quantity) {
    const auto item = New<ContextMap>();
    item->SetItem("type", ">!/objects." + objectType);
    item->SetItem("quantity", quantity);
    SetupCompleteItemContext(*item);
    for (const auto& [key, text] :
        {std::pair("sprite", "itemSprite"), {"icon", "itemIcon"}, {"picture", "itemRootPath"}})
        row.SetPlainText(key, item->Process(item->GetValueOrElse(text, "")));
    const bool isWhole = item->GetValueOrElse("type.tag", "") == "Blueprint"
        && quantity >= NumberAt(*item, "type.pieces");
    row.SetItem("count", isWhole ? 1 : quantity);
}

void GameContextUtils::SetupDefaultCostTree(Context& context) {
    for (const std::string_view type : BaseNames::RESOURCE_TYPES_MAIN) {
        const std::string resource(type);
        context.SetItem(resource + ".cost", 0);
        context.SetItem(resource + ".type", ">!/objects." + resource);
    }
}

std::vector<std::string> GameContextUtils::GetStats(std::string_view statName) {
    std::vector<std::string> stats;
    const std::string path = "dialog.stats." + std::string(statName);
    Context* node = Context::Root().Exists(path);
    const auto* list = dynamic_cast<const ContextList*>(node);
    if (node)
        for (const std::string_view key : node->Keys())
            if (const ContextValue value = node->Item(key);
                value.IsText() && !value.Text().empty() && (list || key.find("row") != key.npos))
                stats.emplace_back(value.Text());
    if (stats.empty() && !list) contextLog.Error("GetStats: No stats found for: ", statName);
    return stats;
}

// ---- Fleets ----

bool GameContextUtils::IsSectorFleet(std::string_view type, int level) {
    const std::string target = Context::Root().GetValueOrElse(
        "objects." + std::string(type) + ".findTargetOverride", "");
    if (!target.empty()) return target != "Planet";
    const char* least = "global.vars.minGrindSectorFleetLevel";
    if (FindIgnoringCase(type, "event") != type.npos) least = "global.vars.minEventSectorFleetLevel";
    else if (type.find("IRSEC") != type.npos) least = "global.vars.minIrSecSectorFleetLevel";
    return level >= NumberAt(Context::Root(), least);
}

std::string GameContextUtils::GetResistanceString(const Context& context, bool skipFleetTemplateLookup) {
    const Context* source = skipFleetTemplateLookup ? &context : context.Exists("fleetTemplate");
    const std::string key = source ? source->GetValueOrElse("resistanceKey", "") : "";
    const Context* table = key.empty() ? nullptr : Context::Root().Exists("meta.damageResistance.keys." + key);
    if (!table) return "";
    std::string names;
    for (std::string_view entry : table->Keys()) {
        const std::string name = table->GetValueOrElse(std::string(entry) + ".dmgType.name", "");
        if (name.empty() || table->GetValueOrElse(std::string(entry) + ".res", 0.0f) <= 0) continue;
        names += (names.empty() ? "" : ", ") + name;
    }
    return names.empty() ? "" : Context::Filled("[/s.npc_fleet_resistances]", {Context::Root().Process(names)});
}

}  // namespace qd
