#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Text.h"

namespace qd {

static constexpr Logger boxLog("MysteryBoxUtils");

static bool ReadItem(std::string_view text, MysteryBoxItemData& item) {
    static constexpr std::string_view KEY = "ERROR.MysteryBoxUtils.ConvertItems";
    const std::vector<std::string_view> fields = Split(text, ':');
    if (fields.size() < 4) {
        boxLog.Info("Failed to parse item desc: ", text);
        boxLog.Remote(KEY, "Failed to parse mystery box item");
        return false;
    }
    if (!FromText(fields[1], item.Min) || !FromText(fields[2], item.Max)) {
        boxLog.Info(
            "Failed to parse mystery box item desc as min(", fields[1], ") or max(", fields[2], ") are not integers");
        boxLog.Remote(KEY, "Failed to parse mystery box item as min/max are not integers");
        return false;
    }
    if (!FromText(fields[3], item.RollGroup)) {
        boxLog.Info("Failed to parse mystery box roll group as (", fields[3], ") is not an integer");
        boxLog.Remote(KEY, "Failed to parse mystery box item as rollGroup is not an integer");
        return false;
    }
    item.ItemType = fields[0];
    item.ContextPath = "objects." + item.ItemType;
    return !item.ItemType.empty() && Context::Root().Exists(item.ContextPath);
}

static std::vector<MysteryBoxItemData> ConvertItems(std::string_view text, std::string& topItem) {
    std::vector<MysteryBoxItemData> items;
    for (std::string_view piece : Split(text, ';')) {
        MysteryBoxItemData item;
        if (piece.empty() || !ReadItem(piece, item)) continue;
        if (std::ranges::find(items, item.ItemType, &MysteryBoxItemData::ItemType) != items.end()) continue;
        if (topItem.empty()) topItem = item.ItemType;
        items.push_back(std::move(item));
    }
    return items;
}

MysteryBoxData MysteryBoxUtils::ToMysteryBoxData(std::span<const std::string_view> tokens) {
    MysteryBoxData data;
    if (tokens.size() < 7 || tokens[4] != "1") {
        boxLog.Remote("ERROR.MysteryBoxUtils.ToMysteryBoxData", "Failed to load mystery box data");
        return data;
    }
    data.Name = tokens[3];
    data.AlwaysItems = ConvertItems(tokens[5], data.TopItem);
    data.RandomItems = ConvertItems(tokens[6], data.TopItem);
    return data;
}

void MysteryBoxData::WriteTopItemContext(Context& context) const {
    const std::string path = "objects." + TopItem, tag = Context::Root().GetValueOrElse(path + ".tag", "");
    const std::string_view below = GameContextUtils::GetCompletedItemSubContextString(tag);
    context.SetItem("topItem", ">!/" + path + (below.empty() ? "" : ".") + std::string(below));
    std::string_view name = "[/s.tab_item]";
    if (tag == "Blueprint") name = "[/s.common_blueprint_piece]";
    else if (tag == "Consumable") name = "[/s.token]";
    else if (tag == "Hull") name = "[/s.engine_common_ship]";
    context.SetItem("topItemGenericName", name);
}

}  // namespace qd
