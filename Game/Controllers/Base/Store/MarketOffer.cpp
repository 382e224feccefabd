#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Controllers/Base/Ships/FleetCommanderController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Utils/SkinRules.h"
#include "Lib/Core/Utils/TextFormat.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextUtils.h"

namespace qd {

static constexpr int NO_LIMIT = 1000;

static bool IsForCommander(const Context& content) {
    return content.GetValueOrElse("offerType", "") == "fleetCommanderXP";
}

static int RoomFor(const Context& content, const Context& type) {
    bool hasSoftCap = false;
    const int room = GameContextUtils::GetRemainingTillMax(type, hasSoftCap);
    if (!IsForCommander(content)) return room;
    // 0 if the player doesn't have the commander
    return ItemMarketController::CommanderGain(content, type, NO_LIMIT).Count;
}

// Why the player can't buy experience for a commander: they don't have the commander, or the commander is in battle.
// Empty: they can.
static std::string WhyNotBuyCommanderXP(const Context& type) {
    const FleetCommanderController* commander = ItemMarketController::CommanderOf(type);
    if (!commander) return "[/s.market_no_commander]";
    const std::string fleet = "instances.fleet." + commander->Node().GetValueOrElse("fleet.Id", "") + ".battle.state";
    const std::string battle = Context::Root().GetValueOrElse(fleet, "");
    return battle.empty() || battle == "none" ? "" : "[/s.market_commander_fights]";
}

// Why the player has no room for anything in the offer. If the offer is a single item, the text names the reason more
// exactly.
static std::string WhyNoRoom(const Context& offer) {
    const auto* contents = dynamic_cast<const ContextList*>(offer.Exists("contents"));
    if (!contents || contents->ListCount() == 0) return {};
    std::string why = "[/s.market_full]";
    for (const ContextValue value : contents->GetValueIterator()) {
        const Context* content = value.GetContext();
        const Context* type = content ? content->Exists("type") : nullptr;
        if (type && contents->ListCount() == 1 && IsForCommander(*content))
            if (std::string cannot = WhyNotBuyCommanderXP(*type); !cannot.empty()) return cannot;
        if (type && RoomFor(*content, *type) > 0) return {};
        if (type && type->GetValueOrElse("tag", "") == "Blueprint") why = "[/s.market_full_blueprint]";
    }
    return why;
}

int CountOwned(const Context& type) {
    const std::string tag = type.GetValueOrElse("tag", "");
    if (tag == "Consumable") return type.GetValueOrElse("consumableInstance.count", 0);
    if (tag == "Coins") return Context::Root().GetValueOrElse("instances.base.Coins.cur", 0);
    if (tag == "Blueprint") return BlueprintHelper::GetNumPieces(type);
    if (tag == "Resource") return type.GetValueOrElse("instance.cur", 0);
    return type.GetValueOrElse(tag == "MysteryBox" ? "count" : "cur", 0);
}

static std::string WhyTooDear(const Context& offer, int quantity) {
    const auto* costs = dynamic_cast<const ContextList*>(offer.Exists("allCost"));
    if (!costs) return {};
    std::string missing;
    for (const ContextValue value : costs->GetValueIterator()) {
        const Context* cost = value.GetContext();
        const Context* type = cost ? cost->Exists("type") : nullptr;
        if (!type) continue;
        if (type->GetValueOrElse("type", "") == "Coins")
            continue;  // the player can buy the missing coins when they confirm the purchase
        const int64_t wanted = int64_t{cost->GetValueOrElse("quantity", 0)} * quantity;
        const int64_t left = wanted - CountOwned(*type);
        if (left <= 0) continue;
        missing += fmt::format("{}{} [/objects.{}.name:X]", missing.empty() ? " " : ", ",
            StringUtil::ProcessTextFormat(std::to_string(left), ","), type->GetValueOrElse("type", ""));
    }
    return missing.empty() ? missing : "[/s.market_short]" + missing;
}

// The crates of each week have the same key, but other contents. So the quote contains both the key and the contents.
PriceQuote QuoteOf(const Context& offer) {
    PriceQuote quote{offer.GetValueOrElse("key", "") + " " + offer.GetValueOrElse("holds", "")};
    if (const auto* costs = dynamic_cast<const ContextList*>(offer.Exists("allCost")))
        for (const ContextValue value : costs->GetValueIterator())
            if (const Context* cost = value.GetContext())
                quote.Costs[cost->GetValueOrElse("type.type", "")] += cost->GetValueOrElse("quantity", 0);
    int64_t& coins = quote.Costs["Coins"];
    coins = std::max<int64_t>(coins, offer.GetValueOrElse("coins", 0));
    return quote;
}

// Returns the level of the bridge that the offer requires, or 0 if the player's bridge has this level.
static int MissingBridgeLevel(const Context& offer) {
    const std::string depends = offer.GetValueOrElse("depends", "");
    int missing = 0;
    for (const std::string_view name : Split(depends, ';')) {
        const Context* wanted = DefinitionOf(name);
        if (wanted && wanted->GetValueOrElse("tag", "") == "Outpost")
            missing = std::max(missing, wanted->GetValueOrElse("level", 0));
    }
    return missing > Context::Root().GetValueOrElse("instances.base.Outpost.type.level", 0) ? missing : 0;
}

std::string WhyNotBuy(const Context& offer, int quantity) {
    if (MissingBridgeLevel(offer) > 0) return "[/s.market_needs_bridge]";
    if (offer.GetValueOrElse("available", -1) == 0)
        return offer.GetValueOrElse("restocks", 1) == 1 ? "[/s.market_sold_out]" : "[/s.market_sold_out_for_good]";
    if (offer.GetValueOrElse("market.docked", INT_MAX) < offer.GetValueOrElse("dockedMin", -1))
        return "[/s.market_needs_fleet]";
    if (offer.GetValueOrElse("invData.active", 0) != 1 || offer.GetValueOrElse("hasUnknownCost", 0) == 1)
        return "[/s.market_closed]";
    if (std::string full = WhyNoRoom(offer); !full.empty()) return full;
    return WhyTooDear(offer, quantity);
}

int MostToBuy(const Context& offer) {
    const int stock = offer.GetValueOrElse("available", -1);
    int most = stock < 0 ? NO_LIMIT : stock;
    if (const auto* contents = dynamic_cast<const ContextList*>(offer.Exists("contents")))
        for (const ContextValue value : contents->GetValueIterator()) {
            const Context* content = value.GetContext();
            const Context* type = content ? content->Exists("type") : nullptr;
            if (type)
                most = std::min(most, RoomFor(*content, *type) / std::max(content->GetValueOrElse("quantity", 1), 1));
            // a second copy of a blueprint would be useless
            if (type && content->GetValueOrElse("isWhole", 0) == 1) most = 1;
        }
    return std::max(most, 1);
}

// ---- Names, pictures and prices ----

// The picture of a ship in the skin that is sold with it; empty: it has no such skin.
static std::string PictureOfSkin(const Context& content) {
    std::string skin = content.GetValueOrElse("shipStats.skinId", "");
    const int count = content.GetValueOrElse("hullComponents.count", 0);
    for (const int i : ContextUtils::NumberedKeys(content.Exists("hullComponents"), count)) {
        if (!skin.empty()) break;
        const std::string fitted = content.GetValueOrElse("hullComponents." + std::to_string(i), ""),
                          part = fitted.substr(fitted.find(':') + 1);  // the part behind the colon in "SK_01:SkinA"
        if (const Context* type = DefinitionOf(part); type && type->GetValueOrElse("category", "") == "skin")
            skin = part;
    }
    return skin.empty() ? "" : SkinRules::ShipPicture(content.GetValueOrElse("type.type", ""), skin);
}

void WriteLook(Context& offer) {
    const bool hasTitle(offer.Item("itemTitleData.itemTitle"));
    const std::string item = "contents.0.type";
    offer.SetPlainText("name", offer.Process(hasTitle ? "[itemTitleData.itemTitle]" : "[" + item + ".name:X]"));
    const std::string said = offer.GetValueOrElse("itemDescriptionData.itemPackDescription", "");
    // an item's description can use values of the item's type
    const Context* type = offer.Exists(item);
    const std::string described = type ? type->Process("[description]") : "";
    offer.SetPlainText("description", said.empty() ? described : offer.Process(said));
    // A blueprint shows the picture of what it makes. For a ship, this is a sprite; for anything else, a file.
    const Context* content = offer.Exists("contents.0");
    const bool isPlan = content && content->GetValueOrElse("type.tag", "") == "Blueprint";
    const std::string painted = content ? PictureOfSkin(*content) : "";
    std::string folder, sprite = painted;
    if (isPlan) {
        folder = content->Process(content->GetValueOrElse("itemRootPath", ""));
        sprite = content->Process(content->GetValueOrElse("itemSprite", ""));
    } else if (painted.empty()) {
        folder = offer.Process("[" + item + ".rootPath]");
        sprite = "ui_common_emptysprite";
    }
    offer.SetPlainText("rootPath", folder);
    offer.SetPlainText("sprite", sprite);
    offer.SetItem("rarity", offer.GetValueOrElse(item + ".rarity", 0));
    const int others = std::max(offer.GetValueOrElse("contents.count", 0) - 1, 0);
    offer.SetItem("isPack", others > 0 ? 1 : 0);
    offer.SetItem("others", others);  // how many items the pack has besides the one that its card shows
}

static Context& WriteOwnedAmount(const Context& type) {
    const Ref<Context> purse = Context::Root().Get("dialog.itemmarket.purse." + type.GetValueOrElse("type", ""));
    const std::string icon = type.GetValueOrElse("resIcon", "");
    const bool isOneOfMany = icon.empty() && type.GetValueOrElse("invCategory", "") != type.GetValueOrElse("type", "");
    purse->SetPlainText("picture", isOneOfMany ? type.GetValueOrElse("rootPath", "") : "");
    purse->SetItem("type.resIcon", icon.empty() ? type.GetValueOrElse("invCategoryData.image", "") : icon);
    purse->SetItem("cur", CountOwned(type));
    return *purse;
}

void WriteBalance(const Context* offers) {
    for (const char* name : {"Ore", "Rads", "Zyn", "Void", "Amber", "Scrap", "Coins"}) {
        const Context* type = DefinitionOf(name);
        if (!type) continue;
        bool isUsed = false;
        if (offers)
            for (const std::string_view key : offers->Keys())
                isUsed |= offers->GetValueOrElse(std::string(key) + ".cost." + name, 0) > 0;
        WriteOwnedAmount(*type).SetItem("isUsed", isUsed ? 1 : 0);
    }
}

// Writes the price for buying the offer once as "cost", and the price for buying it `quantity` times as "total".
static void WriteCost(Context& offer, int quantity) {
    const PriceQuote quote = QuoteOf(offer);
    // An earlier offer may have been at this position.
    for (const char* place : {"cost", "total"})
        if (Context* shown = offer.Exists(place))
            for (const std::string_view name : shown->Keys())
                if (!quote.Costs.contains(std::string(name))) shown->SetItem(name, 0);
    for (const auto& [name, one] : quote.Costs) {
        const Context* type = DefinitionOf(name);
        if (!type) continue;
        offer.SetItem("cost." + name, static_cast<int>(std::min<int64_t>(one, INT_MAX)));
        offer.SetItem("total." + name, static_cast<int>(std::min<int64_t>(one * quantity, INT_MAX)));
        WriteOwnedAmount(*type);
    }
}

// Writes what a commander gains from experience that is for sale, and the commander's new level.
static void WriteExperience(Context& offer, int quantity) {
    const Context* content = offer.Exists("contents.0");
    const Context* type = content && IsForCommander(*content) ? content->Exists("type") : nullptr;
    const auto gain = type
        ? ItemMarketController::CommanderGain(*content, *type, quantity * content->GetValueOrElse("quantity", 1))
        : ItemMarketController::Gain();
    offer.SetItem("gain.xp", static_cast<int>(std::min<int64_t>(gain.XP, INT_MAX)));
    offer.SetItem("gain.level", gain.Level);
}

// How many of the offered item the player gets, if each purchase brings several: "15 × ". Otherwise the text is empty.
static std::string AmountFor(const Context& offer, int quantity) {
    const Context* content = offer.Exists("contents.0");
    const int64_t each = content && !IsForCommander(*content) ? content->GetValueOrElse("quantity", 1) : 1;
    if (each < 2 || offer.GetValueOrElse("isPack", 0) == 1) return {};
    return StringUtil::ProcessTextFormat(std::to_string(each * quantity), ",") + " × ";
}

void WriteState(Context& offer, int quantity) {
    WriteCost(offer, quantity);
    offer.SetPlainText("amount", AmountFor(offer, quantity));
    offer.SetItem("bridge", MissingBridgeLevel(offer));
    const std::string why = WhyNotBuy(offer, quantity);
    offer.SetPlainText("whyNot", offer.Process(why));
    const bool takesTwoLines = why == "[/s.market_needs_fleet]" || why == "[/s.market_commander_fights]";
    offer.SetItem("hasLongReason", takesTwoLines ? 1 : 0);
    offer.SetItem("canBuy", why.empty() ? 1 : 0);
    const Context* type = offer.Exists("contents.0.type");
    offer.SetItem("have", type ? CountOwned(*type) : 0);
    WriteExperience(offer, quantity);
}

}  // namespace qd
