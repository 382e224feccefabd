#include "Game/Controllers/Base/Store/TimedSaleController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/Price.h"

namespace qd {

static constexpr std::string_view CHOSEN = "dialog.shipSale.chosen";

// Returns the ships on sale that the player hasn't bought yet. If the player has bought all of them, returns all. The
// ship with the most time left comes first.
std::vector<Ref<TimedSaleController>> TimedSaleController::All() {
    std::vector<Ref<TimedSaleController>> sales = AllInBase<TimedSaleController>();
    std::erase_if(sales, [](const Ref<TimedSaleController>& sale) { return sale->IsDisposed(); });
    const bool isAnyLeft = !std::ranges::all_of(sales, [](const auto& sale) { return sale->mIsBought; });
    if (isAnyLeft) std::erase_if(sales, [](const Ref<TimedSaleController>& sale) { return sale->mIsBought; });
    std::ranges::stable_sort(
        sales, std::greater(), [](const auto& sale) { return sale->Node().GetValueOrElse("remaining", 0); });
    return sales;
}

static auto FindChosen(const std::vector<Ref<TimedSaleController>>& sales) {
    const std::string chosen = Context::Root().GetValueOrElse(CHOSEN, "");
    const auto found = std::ranges::find_if(sales, [&](const auto& sale) { return sale->Id() == chosen; });
    return found == sales.end() ? sales.begin() : found;
}

Ref<TimedSaleController> TimedSaleController::Find() {
    const std::vector<Ref<TimedSaleController>> sales = All();
    return sales.empty() ? nullptr : *FindChosen(sales);
}

void TimedSaleController::ShowNext() {
    const std::vector<Ref<TimedSaleController>> sales = All();
    if (sales.empty()) return;
    const auto next = std::next(FindChosen(sales));
    Context::Root().SetPlainText(CHOSEN, (next == sales.end() ? sales.front() : *next)->Id());
    if (const Ref<BaseController> base = doors::RootView::Base()) base->NoteChange();
}

const LineTable<TimedSaleController> TimedSaleController::EVENTS(
    {
        {decltype(EVENTS)::On<&TimedSaleController::OnSaleEnded>("d")},
        // the player already has as many ships or parts of this type as they may have
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnFull>("pfm")},
        // the player could not buy the ship
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnFailed>("pf")},
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnCancelled>("psc")},
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnBought>("pss")},
    },
    2);

void TimedSaleController::Init() {
    BaseObjectController::Init();
    mTimer.Stop();
    ListParts();
    if (const int coins = Node().GetValueOrElse("type.cost", 0); coins > 0)
        Write({{"cost.Coins", coins}, {"discount", Node().GetValueOrElse("type.dispPercDiscount", 0)}});
    ShowDiscount();
}

void TimedSaleController::ShowDiscount() {
    const bool isCheaper = Node().GetValueOrElse("discount", 0) > 0;
    Node().SetItem("off", isCheaper ? Node().Process("[/s.notification_ship_sale_off]") : std::string());
}

// Writes the ship's parts to the list "parts" in the data tree: one entry for each type, with the number of these
// parts.
void TimedSaleController::ListParts() {
    std::vector<std::pair<std::string, int>> parts;
    const std::string equipped = Node().GetValueOrElse("type.equippedList", "");
    for (const Text part : Split(equipped, ',')) {
        const auto known = std::ranges::find(parts, part, &std::pair<std::string, int>::first);
        if (known != parts.end()) ++known->second;
        else if (!part.empty()) parts.emplace_back(part, 1);
    }
    for (size_t i = 0; i < parts.size(); ++i) {
        const std::string place = "parts." + std::to_string(i);
        Node().SetItem(place + ".type", ">!/objects." + parts[i].first);
        Node().SetItem(place + ".quantity", parts[i].second);
    }
}

void TimedSaleController::OnPropertySet(Text name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    int seconds = 0;
    if (name == "remaining" && value.Read(seconds)) ResponseOnRemaining(seconds);
    if (name == "discount") ShowDiscount();
}

void TimedSaleController::ResponseOnRemaining(int seconds) {
    const int whole = std::max(Node().GetValueOrElse("duration", seconds), 1);
    mTimer.Start(whole, 1 - static_cast<double>(std::max(seconds, 0)) / whole,
        Call::Make<&TimedSaleController::OnSaleEnded>(this));
}

PriceQuote TimedSaleController::CurrentQuote() const {
    PriceQuote quote{Node().GetValueOrElse("type.type", "")};
    if (const Context* cost = Node().Exists("cost"))
        for (const Text resource : cost->Keys()) quote.Costs[std::string(resource)] = AmountOf(*cost, resource);
    return quote;
}

bool TimedSaleController::PurchaseOffer(const PriceQuote& agreed) {
    const Ref<BaseGatewayConnection> comms = IsDisposed() || mIsBought ? nullptr : Comms();
    if (comms && !agreed.Covers(CurrentQuote())) {
        PriceQuote::ShowNothingBought(Node().Process("[type.leadShip.name:X]"));
        return false;
    }
    if (!comms || !mAnswer->Begin(Id(), Call::Make<&TimedSaleController::OnWaited>(this))) return false;
    mAnswer->SetLossNotice(Node().Process("[type.leadShip.name:X]"));
    comms->Command(Id(), "y");
    return true;
}

void TimedSaleController::ResponseOnFull(LineSubject, Text type) {
    const Context* full = DefinitionOf(type);
    if (!full) return ResponseOnFailed();
    log.Info("Failed to purchase as Component/Ship at maximum instances: ", type);
    Refuse(Context::Filled("[/s.pack_purchaseFail_limitExceeded]", {full->Process("[name:X]")}));
}

void TimedSaleController::ResponseOnFailed() {
    log.Info("Failed to purchase");
    Refuse("[/s.pack_purchaseFail_other]");
}

static void TellFailure(std::string_view message) {
    doors::Popups::ShowOutcome(
        {.Tag = "packPurchaseFailUnknown", .Title = "[/s.pack_purchaseFail_title]", .Message = std::string(message)});
}

void TimedSaleController::Refuse(Text message) {
    TellFailure(message);
    ResponseOnCancelled();
}

void TimedSaleController::OnWaited() {
    if (!mIsBought) OnPurchaseCancel.Raise();
}

void TimedSaleController::ResponseOnBought() {
    mIsBought = true;
    mAnswer->End();
    OnPurchaseSuccess.Raise(*this);
}

}  // namespace qd
