#include "Game/Controllers/Base/Store/CoinOffer.h"
#include "Game/Controllers/Base/ConsumableController.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr std::string_view ITEM_VISUAL_ROOT_PATH = "dialog.coinStorePackVis",
                                  ITEM_VISUAL_DEFAULT_REDIRECT = ">!/dialog.coinStorePackVis.SALE_ITM_VIS_DEFAULT";

// Reads a value. The server may send numbers as texts.
template <class T> static T ValueIn(const Json& json, const char* key, T orElse) {
    const auto found = json.is_object() ? json.find(key) : json.end();
    T value{};
    return found != json.end() && ToValue(*found).Read(value) ? value : orElse;
}

namespace {

struct Bonus {
    std::string Type, Shown = "None";
    int Quantity = 0, Order = 0;
    const Json* Said = nullptr;
};

// Limits the quantity of a bonus to what the player can still use. Also decides how the card shows crafting materials
// and blueprints.
void Limit(Bonus& bonus, const Context& item) {
    const auto number = [&](const char* path) { return item.GetValueOrElse(path, 0); };
    const std::string tag = item.GetValueOrElse("tag", "");
    if (tag == "MysteryBox" || tag == "GoldMine")
        bonus.Quantity = std::min(bonus.Quantity, number("max") - number("cur"));
    else if (tag == "Resource" && item.Exists("instance"))
        bonus.Quantity = std::min(bonus.Quantity, number("instance.max") - number("instance.cur"));
    else if (tag == "Consumable" && ConsumableController::IsCraftingMaterial(item.GetValueOrElse("invCategory", "")))
        bonus.Shown = "CraftingMaterial";
    else if (tag == "Blueprint") {
        const int pieces = number("pieces");
        const bool isFull = pieces <= bonus.Quantity;
        bonus.Shown = isFull ? "BlueprintFull" : "BlueprintPieces";
        if (isFull) bonus.Quantity = 1;
        if (BlueprintHelper::IsComplete(item)) bonus.Quantity = 0;
    }
}

// Shows a ship with the skin that is sold with it.
void WriteHull(const Bonus& bonus, const std::string& stats, Context& row) {
    const auto components = bonus.Said->find("hullComponents");
    if (components == bonus.Said->end() || !components->is_array()) return;
    int index = 0;
    for (const Json& component : *components) {
        const std::string item = ValueIn<std::string>(component, "item", "");
        row.SetPlainText(
            "hullComponents." + std::to_string(index++), ValueIn<std::string>(component, "slot", "") + ":" + item);
        const Context* skin = item.find("SK") == item.npos ? nullptr : row.Exists("type.skins." + item);
        if (skin) row.SetPlainText("skinSupportedImagePath", skin->GetValueOrElse("rootPath", ""));
    }
    row.SetItem("hullComponents.count", index);
    row.SetItem("shipStats", stats);
}

Ref<ContextMap> MakeRow(const Bonus& bonus, const std::string& stats) {
    const auto row = New<ContextMap>();
    GameContextUtils::CreateSubItemContext(*row, bonus.Type);
    const std::string offerType = ValueIn<std::string>(*bonus.Said, "offerType", "item");
    row->SetPlainText("offerType", offerType);
    row->SetItem("quantity", bonus.Quantity);
    row->SetItem("offerIs", bonus.Shown);
    row->SetItem("isWhole", bonus.Shown == "BlueprintFull" ? 1 : 0);
    row->SetItem("invCategoryData",
        bonus.Shown == "BlueprintFull" ? ">!/categories.BlueprintFull"
                                       : ">!/objects." + bonus.Type + ".invCategoryData");
    const int level = offerType == "fleetCommanderXP" ? ValueIn(*bonus.Said, "targetLevel", 0) : 0;
    if (level > 0) row->SetItem("targetLevel", level);
    row->SetPlainText("skinSupportedImagePath", row->GetValueOrElse("type.rootPath", ""));
    if (offerType == "prefittedHull") WriteHull(bonus, stats, *row);
    return row;
}

}  // namespace

bool CoinOffer::Read(const Json& json, Context& node) {
    Sku = ValueIn<std::string>(json, "sku", "");
    Order = ValueIn(json, "order", 0);
    GroupOrder = ValueIn(json, "groupOrder", 0);
    const int coins = ValueIn(json, "coins", 0);
    int moreCoins = 0;
    std::vector<Bonus> bonuses;
    const auto said = json.find("bonuses");
    if (said != json.end() && said->is_array())
        for (const Json& one : *said) {
            Bonus bonus{.Type = ValueIn<std::string>(one, "item", ""), .Said = &one};
            const Context* item = DefinitionOf(bonus.Type);
            if (!item) continue;
            bonus.Quantity = ValueIn(one, "quantity", 0);
            bonus.Order = ValueIn(one, "order", 0);
            if (item->GetValueOrElse("tag", "") == "Coins" || bonus.Type == "Coins") {
                moreCoins += std::max(bonus.Quantity, 0);
                continue;
            }
            Limit(bonus, *item);
            if (bonus.Quantity > 0) bonuses.push_back(std::move(bonus));
        }
    std::ranges::stable_sort(bonuses, {}, &Bonus::Order);

    const std::string tag = ValueIn<std::string>(json, "tag", ""),
                      banner = ValueIn<std::string>(json, "banner_type", "");
    ContextUtils::CreateSaleTagContext(node, tag, ValueIn<std::string>(json, "tag_param", ""));
    GameContextUtils::CreateRedirect(ValueIn<std::string>(json, "visual", ""), ITEM_VISUAL_ROOT_PATH, node, "visual",
        ITEM_VISUAL_DEFAULT_REDIRECT, true);
    const bool hasBanner = !bonuses.empty() || moreCoins > 0 || node.GetValueOrElse("saleTag.showBanner", 0) != 0;
    int shownBanner = 0;
    if (hasBanner && banner == "old") shownBanner = 1;
    if (hasBanner && banner == "new") shownBanner = 2;
    node.SetPlainText("icon", ValueIn<std::string>(json, "icon", "5"));
    node.SetItem("rootPath", node.GetValueOrElse("visual.imgPath", ""));
    // coins need no name, as the card shows how many there are
    const std::string nameless = coins + moreCoins > 0 ? "" : node.Process("[/s.pack_nameless]");
    node.SetItem("name", node.GetNonEmptyStringOrElse("visual.name", nameless));
    constexpr int MOST_SHOWN = 3;  // how many items a card shows; if there are more, the last position says how many
    const int count = static_cast<int>(bonuses.size());
    const std::pair<const char*, int> numbers[] = {{"coins", coins}, {"available", ValueIn(json, "available", -1)},
        {"numBonuses", count}, {"hasBonusCoins", moreCoins > 0 ? 1 : 0}, {"showBanner", shownBanner},
        {"grossCoins", coins + moreCoins}, {"grossBonusCoins", moreCoins}, {"free", moreCoins},
        {"moreBonuses", count > MOST_SHOWN ? count - MOST_SHOWN + 1 : 0}};
    for (const auto& [key, value] : numbers) node.SetItem(key, value);
    const Ref<ContextList> rows = node.Get<ContextList>("bonuses");
    // `Path` is the offer's place in the container "offers". "bonusShipStats" is beside that container.
    const std::string stats = ">" + Path.substr(0, Path.find(".offers.")) + ".bonusShipStats." + Id + ".";
    for (size_t i = 0; i < bonuses.size(); ++i)
        rows->SetItem(IContextList::ADD_TO_LIST_STR, ContextValue(MakeRow(bonuses[i], stats + std::to_string(i))));
    return coins + moreCoins > 0 || !bonuses.empty();
}

}  // namespace qd
