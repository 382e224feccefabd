// The store: each page is a dialog of its own, and `Parts/StoreTabs` leads from one to the next. Nothing opens while
// the base is under attack.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// The store for coins: `OpenDialog<CoinStoreInitData>()` is all that a golden button needs.
struct CoinStoreInitData : DialogInitProperties {
    std::string DirectPurchase;  // an offer to buy at once
    // the server's object that has opened the store; empty if the player has opened it
    std::string ControllerId;
};

// Packs of resources, and hours without attacks on the base, both for coins.
struct ResourcesStoreInitData : DialogInitProperties {};

// The item market. `marketLink` is the key of the category that is shown: "scrap", or empty for the one that the player
// saw last.
struct ItemMarketInitData : DialogInitProperties {
    explicit ItemMarketInitData(std::string_view marketLink = {}) : MarketLink(marketLink) {}
    std::string MarketLink;
    int JumpIndex = -1;   // the item to show, by its place in the list
    std::string JumpKey;  // or its key
};

// The offer of the market that opens by itself, if there is one.
struct ItemMarketIAMInitData : DialogInitProperties {};

// A finished ship that is for sale, if there is one.
struct ShipPackInitData : DialogInitProperties {};

// Shows what a pack of the coin store contains. `offerPath` is the path of its offer, and the call buys it.
struct PackDetailsInitData : DialogInitProperties {
    PackDetailsInitData(std::string_view offerPath, Ref<Call> buy) : OfferPath(offerPath), Buy(std::move(buy)) {}
    const std::string OfferPath;
    const Ref<Call> Buy;
};

// The ranks of those who often come to the coin store, and what each one brings.
struct VIPIncentivesInitData : DialogInitProperties {
    enum class Why { ASKED, NEW_RANK };
    explicit VIPIncentivesInitData(Why why = Why::ASKED) : Reason(why) {}
    const Why Reason;
};

// The gifts of a new player's first visits.
struct FWRDialogInitData : DialogInitProperties {};
// A parcel that the server has for the player, by its id.
struct EngagementInitData : DialogInitProperties {
    explicit EngagementInitData(std::string_view id) : Id(id) {}
    const std::string Id;
};

}  // namespace qd
