#include "Game/UIControllers/Market/LossQuestion.h"
#include "Game/Doors/Popups.h"

namespace qd {

void BuyOrAskAboutLoss(const ItemMarketController& market, const Context& offer, int packs, Ref<Call> buy) {
    const auto check = market.CheckCanPurchase(offer, packs);
    if (!check.IsAnythingClaimable) return;
    if (check.AtMaxErrors.empty()) return buy->Process();
    std::string lost;
    for (const auto& error : check.AtMaxErrors) {
        Context::Scratch().SetItem("i0", error.Requested - error.WillGet);
        lost += (lost.empty() ? "" : ", ")
            + Context::Scratch().Process("[i0:,] [/objects." + error.TypeName + ".name:X]");
    }
    Context::Scratch().SetPlainText("s0", lost);
    doors::Popups::Ask({.Tag = "ItemMarketConfirm",
                           .Title = "[/s.market_confirm_title]",
                           .Message = Context::Scratch().Process("[/s.market_confirm]"),
                           .Buttons = {{.Label = "[/s.market_buy]", .Id = "yes"}, popups::CANCEL},
                           .Dismissable = true},
        std::move(buy));
}

}  // namespace qd
