#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

static constexpr int NO_LIMIT = 1000;

static int RoomFor(const Context& content, const Context& type) {
    bool hasSoftCap = false;
    const int room = GameContextUtils::GetRemainingTillMax(type, hasSoftCap);
    if (TextAt(content, "offerType") != "fleetCommanderXP") return room;
    // they must be there first
    return room > 0 ? 0 : ItemMarketController::RemainingCommanderXP(content, type, NO_LIMIT);
}

// The first of its contents is what the text is about, if there is only one.
static std::string WhyNoRoom(const Context& offer) {
    const auto* contents = dynamic_cast<const ContextList*>(offer.Exists("contents"));
    if (!contents || contents->ListCount() == 0) return {};
    std::string why = "[/s.market_full]";
    for (const ContextValue value : contents->GetValueIterator()) {
        const Context* content = value.GetContext();
        const Context* type = content ? content->Exists("type") : nullptr;
        if (type && RoomFor(*content, *type) > 0) return {};
        if (type && TextAt(*type, "tag") == "Blueprint") why = "[/s.market_full_blueprint]";
    }
    return why;
}

static bool IsHeldInStacks(const Context& type) { return TextAt(type, "tag") == "Consumable"; }

static std::string WhyTooDear(const Context& offer, int quantity) {
    const auto* costs = dynamic_cast<const ContextList*>(offer.Exists("allCost"));
    if (!costs) return {};
    for (const ContextValue value : costs->GetValueIterator()) {
        const Context* cost = value.GetContext();
        const Context* type = cost ? cost->Exists("type") : nullptr;
        if (!type) continue;
        const std::string name = TextAt(*type, "type");
        const int64_t wanted = int64_t{cost->GetValueOrElse("quantity", 0)} * quantity;
        const bool isStack = IsHeldInStacks(*type), isRare = name == "Amber" || name == "TemporalShard";
        const int have = type->GetValueOrElse(isStack ? "consumableInstance.count" : "instance.cur", 0);
        if ((isStack || isRare) && have < wanted) return "[/s.market_short]";
    }
    return {};
}

// "MOD_REB_POP_06": the bridge that it takes.
static std::string WhyNotYet(const Context& offer) {
    const Context* wanted = DefinitionOf(TextAt(offer, "depends"));
    const int level = Context::Root().GetValueOrElse("instances.base.Outpost.type.level", 0);
    return wanted && wanted->GetValueOrElse("level", 0) > level ? "[/s.market_needs_bridge]" : "";
}

std::string WhyNotBuy(const Context& offer, int quantity) {
    if (std::string later = WhyNotYet(offer); !later.empty()) return later;
    if (offer.GetValueOrElse("available", -1) == 0) return "[/s.market_sold_out]";
    if (offer.GetValueOrElse("invData.active", 0) != 1) return "[/s.market_closed]";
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
        }
    return std::max(most, 1);
}

}  // namespace qd
