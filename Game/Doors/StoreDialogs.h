// The dialogs of the store. Each page is a dialog of its own, and the tabs of `Parts/StoreTabs` open the other pages.
// None of them opens while the base is under attack.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// The store for coins. A button that leads there only has to call `OpenDialog<CoinStoreInitData>()`.
struct CoinStoreInitData : DialogInitProperties {
    std::string DirectPurchase;  // an offer that is bought as soon as the dialog opens
    // The id of the object for which the server has opened the store. Empty if the player has opened it.
    std::string ControllerId;
};

// Sells resources, and hours in which the base can't be attacked. Both cost coins.
struct ResourcesStoreInitData : DialogInitProperties {};

// The market for items. `marketLink` is the key of the category that is shown, such as "scrap"; if it is empty, the
// category that the player saw last is shown.
struct ItemMarketInitData : DialogInitProperties {
    explicit ItemMarketInitData(std::string_view marketLink = {}) : MarketLink(marketLink) {}
    std::string MarketLink;
    int JumpIndex = -1;   // the index of the item that is shown first
    std::string JumpKey;  // the key of that item, if its index isn't known
};

// Advertises an offer of the market. Doesn't open if there is no such offer.
struct ItemMarketIAMInitData : DialogInitProperties {};

// A finished ship that is for sale, if there is one.
struct ShipOfferInitData : DialogInitProperties {};

// Shows what a pack of the coin store contains. `offerPath` is the path of the pack's offer. `buy` is called when the
// player wants to buy the pack.
struct PackDetailsInitData : DialogInitProperties {
    PackDetailsInitData(std::string_view offerPath, Ref<Call> buy) : OfferPath(offerPath), Buy(std::move(buy)) {}
    const std::string OfferPath;
    const Ref<Call> Buy;
};

// The ranks of regular customers, and the advantages of each rank.
struct VIPIncentivesInitData : DialogInitProperties {
    enum class Why { ASKED, NEW_RANK };
    explicit VIPIncentivesInitData(Why why = Why::ASKED) : Reason(why) {}
    const Why Reason;
};

// The gifts of a new player's first visits.
struct FWRDialogInitData : DialogInitProperties {};
// A present that the server has for the player. `id` is the id of the present.
struct PresentInitData : DialogInitProperties {
    explicit PresentInitData(std::string_view id) : Id(id) {}
    const std::string Id;
};

}  // namespace qd
