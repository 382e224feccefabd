// The store: each page is a dialog of its own, and `Parts/StoreHead` leads from one to the next. Nothing opens while
// the base is under attack.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Where coins are to be had: `OpenDialog<CoinStoreInitData>()` is all that a golden button needs.
struct CoinStoreInitData : DialogInitProperties {
    std::string DirectPurchase;  // an offer to buy at once
    std::string ControllerId;    // the server's object that has opened the store; empty: the player has
};

// Packs of resources, and quiet hours for the base; both for coins.
struct ResourcesStoreInitData : DialogInitProperties {};

// What others sell, by the key of its category: "scrap". Empty: where the player was last.
struct ItemMarketInitData : DialogInitProperties {
    explicit ItemMarketInitData(std::string_view marketLink = {}) : MarketLink(marketLink) {}
    std::string MarketLink;
    int JumpIndex = -1;   // the item to show, by its place in the list
    std::string JumpKey;  // or its key
};

// The thing that the market shows by itself, if there is one.
struct ItemMarketIAMInitData : DialogInitProperties {};

// The ship that is for sale and stands ready, if there is one.
struct ShipPackInitData : DialogInitProperties {};

// What is in a pack of the coin store, by the path of its offer, and the call that buys it.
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
// A parcel of the server, by its id.
struct EngagementInitData : DialogInitProperties {
    explicit EngagementInitData(std::string_view id) : Id(id) {}
    const std::string Id;
};

}  // namespace qd
