#include "Game/UIControllers/Common/GetResourcesComponent.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuyBulkResourcesController.h"
#include "Game/Controllers/Base/Ships/EditHullController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/Order.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/Prices/Price.h"
#include "Game/Utils/Prices/ResourceStorage.h"
#include "Game/Views/Base/BuildingOrder.h"
#include "Lib/Core/SessionValue.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static Ref<BuyBulkResourcesController> FindOffer(std::string_view id) {
    return FindInBase<BuyBulkResourcesController>(id);
}

// The name of what the player has ordered. Some researches have the same name as the item that they unlock. This adds
// the item's level to such a name.
static std::string OrderedItemName(const Context& offer) {
    const bool hasLevel = offer.Item("purchaserType.researchItem.level")
        && offer.Process("[purchaserType.name]") == offer.Process("[purchaserType.researchItem.name]");
    return StringUtil::StripHTML(
        offer.Process(hasLevel ? "[purchaserType.name] [purchaserType.researchItem.level:L]" : "[purchaserType.name]"));
}

// Returns a text that identifies the purchase for which resources are missing. The server keeps only one offer for each
// player. While a popup asks about it, an order on another device may replace the offer.
static std::string PurchaseIdentity(const Context& offer) {
    return fmt::format("{}, {}", offer.GetValueOrElse("totalRes", 0), OrderedItemName(offer));
}

static void AnswerBulkPurchase(Ref<BuyBulkResourcesController> offer, std::string_view subject, bool isAccepted) {
    if (offer->IsDisposed()) return;
    const bool isStillThat = PurchaseIdentity(offer->Node()) == subject;
    BuildingOrder::OnMissingAnswered(isAccepted && isStillThat);
    if (isStillThat) return offer->AcceptPurchase(isAccepted);
    if (isAccepted) PriceQuote::ShowNothingBought(subject.substr(subject.find(' ') + 1));
    if (const Ref<BaseController> base = doors::RootView::Base()) base->OnBulkPurchaseAccept.Raise(false);
}

static void OnBulkBuyResourcesPress(std::string_view button, std::string_view offerId, std::string_view subject) {
    if (const Ref<BuyBulkResourcesController> offer = FindOffer(offerId))
        AnswerBulkPurchase(offer, subject, button == "ok");
}

// Names the missing resources, such as "90 ore, 20 radium". The server only sends their total. If the calculated
// amounts give another total, only the server's total is shown.
static std::string WhatIsMissing(const Context& offer) {
    const int total = offer.GetValueOrElse("totalRes", 0);
    const Context& root = Context::Root();
    const Context* costs[] = {
        root.Exists(root.GetValueOrElse(ORDERED_COST_PATH, "")), offer.Exists("purchaserType.cost")};
    for (const Context* cost : costs) {
        int64_t sum = 0;
        std::string text;
        for (const std::string_view type : BaseNames::RESOURCE_TYPES_MAIN) {
            const std::string resource(type);
            const int64_t missing = cost ? AmountOf(*cost, resource) - ResourceStorage(resource).Held : 0;
            if (missing <= 0) continue;
            sum += missing;
            text += (text.empty() ? "" : ", ")
                + Context::Filled("[i0:,] [/objects." + resource + ".name]", {static_cast<int>(missing)});
        }
        if (sum == total && total > 0) return text;
    }
    return Context::Filled("[/s.dialog_confirmresourcepurchase_total]", {total});
}

static SessionValue<WeakRef<SpendConfirmInitData>> sQuestion;

static void AskAboutMissing(std::string_view offerId) {
    const Ref<BuyBulkResourcesController> offer = FindOffer(offerId);
    if (!offer) return;
    // the player has left the design for which the resources were meant
    const std::string ordered = Context::Root().GetValueOrElse(ORDERED_COST_PATH, "");
    if (!ordered.empty() && !Context::Root().Exists(ordered)) return offer->AcceptPurchase(false);
    const Context& node = offer->Node();
    const int cost = node.GetValueOrElse("resCost", 0);
    // Only one popup for offers can be open. Opening it a second time would answer "no" to the first.
    if (*sQuestion && (*sQuestion)->Cost == cost) return;
    const std::string message = Context::Filled(
        "[/s.dialog_confirmresourcepurchase_visual_body_value]", {WhatIsMissing(node)});
    const std::string title = OrderedItemName(node), subject = PurchaseIdentity(node);
    if (cost < 1) {
        doors::Popups::Show({.Tag = "BULK_BUY_RESOURCES",
            .Title = title,
            .Message = message,
            .Buttons = {{.Label = "[/s.dialog_confirmresourcepurchase_visual_accept_value]", .Id = "ok"},
                {.Label = "[/s.dialog_confirmresourcepurchase_visual_cancel_value]", .Id = "cancel"}},
            .Callback = PopupCall::Make<&OnBulkBuyResourcesPress>(nullptr, offer->Id(), subject)});
        return;
    }
    const auto question = New<SpendConfirmInitData>(
        cost, Call::Make<&AnswerBulkPurchase>(nullptr, offer, subject, true), nullptr, "resource_purchase_" + title);
    // with this tag, the popup waits until other popups are answered
    question->DialogTagOverride = "BulkPurchase";
    question->DialogLayerOverride = DialogInitLayerOverride{30, 6};
    question->At(offer->FullContextStr() + ".resCost");
    question->OnCancel = Call::Make<&AnswerBulkPurchase>(nullptr, offer, subject, false);
    question->AlwaysShow = true;
    question->SetText("title", title).SetText("text", message).SetHideDisableCheckbox(true);
    *sQuestion = question.Get();
    UIManager::Inst().QueueDialog(question);
}

void LoadBulkBuyResources(std::string_view offerId) {
    static constexpr Logger log("GameEventManager");
    if (!FindOffer(offerId)) return log.Error("Unable to open bulk buy resources as controller is null");
    BuildingOrder::OnMissingOffered();
    if (auto* design = doors::RootView::Base()->FindFirstObj<EditHullController>()) design->NoteOffer();
    OpenWhenPossible("bulkpurchase", Call::Make<&AskAboutMissing>(nullptr, offerId));
}

}  // namespace qd
