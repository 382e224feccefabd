#include "Game/UIControllers/Market/StorageLoss.h"
#include "Game/Doors/Popups.h"

namespace qd {

void ConfirmStorageLoss(
    ItemMarketController& market, ItemMarketController::WantedOffer wanted, Ref<WantedOfferCall> goOn) {
    if (market.IsDisposed() || goOn->IsCallbackTargetDisposed()) return PriceQuote::ShowNothingBought(wanted.Name);
    const Context* offer = market.FindOffer(wanted);
    // the offer has changed or no longer exists; `goOn` notices this and tells the player
    if (!offer) return goOn->Process(wanted);
    const auto check = market.CheckCanPurchase(*offer, wanted.Quantity);
    if (!check.IsAnythingClaimable) return PriceQuote::ShowNothingBought(wanted.Name);
    int total = 0;
    std::string lost;
    for (const auto& error : check.AtMaxErrors) {
        total += error.Requested - error.WillGet;
        lost += (lost.empty() ? "" : ", ")
            + Context::Filled("[i0:,] [/objects." + error.TypeName + ".name:X]", {error.Requested - error.WillGet});
    }
    if (total <= wanted.Lost) return goOn->Process(wanted);
    wanted.Lost = total;
    doors::Popups::Ask({.Tag = "ItemMarketConfirm",
                           .Title = "[/s.market_confirm_title]",
                           .Message = Context::Filled("[/s.market_confirm]", {lost}),
                           .Buttons = {{"[/s.market_buy]", "yes", ButtonType::Red}, popups::CANCEL}},
        Call::Make<&ConfirmStorageLoss>(nullptr, &market, wanted, std::move(goOn)));
}

}  // namespace qd
