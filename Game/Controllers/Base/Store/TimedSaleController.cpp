#include "Game/Controllers/Base/Store/TimedSaleController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/Price.h"

namespace qd {

Ref<TimedSaleController> TimedSaleController::Find() {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base || base->IsDisposed()) return nullptr;
    const auto worth = [](const Ref<TimedSaleController>& sale) {
        return std::pair(!sale->IsPurchased(), sale->Node().GetValueOrElse("remaining", 0));
    };
    std::vector<Ref<TimedSaleController>> sales = base->FindAllObjectsOf<TimedSaleController>();
    std::erase_if(sales, [](const Ref<TimedSaleController>& sale) { return sale->IsDisposed(); });
    const auto best = std::ranges::max_element(sales, {}, worth);
    return best == sales.end() ? nullptr : *best;
}

const LineTable<TimedSaleController> TimedSaleController::EVENTS(
    {
        {decltype(EVENTS)::On<&TimedSaleController::Dispose>("d")},
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnFull>("pfm")},  // "v,ID,pfm,TYPE": no more of that
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnFailed>("pf")},
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnCancelled>("psc")},
        {decltype(EVENTS)::On<&TimedSaleController::ResponseOnBought>("pss")},
    },
    2);

void TimedSaleController::Init() {
    BaseObjectController::Init();
    mTimer.Stop();
    ListParts();
}

// The same part may be there several times.
void TimedSaleController::ListParts() {
    std::vector<std::pair<std::string, int>> parts;
    const std::string equipped = TextAt(Node(), "type.equippedList");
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
}

void TimedSaleController::ResponseOnRemaining(int seconds) {
    const int whole = std::max(Node().GetValueOrElse("duration", seconds), 1);
    mTimer.Start(whole, 1 - static_cast<double>(std::max(seconds, 0)) / whole,
        Call::Make<&TimedSaleController::OnSaleEnded>(this));
}

Deal TimedSaleController::Offered() const {
    Deal deal{TextAt(Node(), "type.type")};
    if (const Context* cost = Node().Exists("cost"))
        for (const Text resource : cost->Keys()) deal.Costs[std::string(resource)] = AmountOf(*cost, resource);
    return deal;
}

bool TimedSaleController::PurchaseOffer(const Deal& agreed) {
    const Ref<BaseGatewayConnection> comms = IsDisposed() || mIsBought ? nullptr : Comms();
    if (comms && !agreed.Covers(Offered())) {
        Deal::TellIsOff(Node().Process("[type.name:X]"));
        return false;
    }
    if (!comms || !mAnswer->Begin(Id(), Call::Make<&TimedSaleController::OnWaited>(this))) return false;
    mAnswer->NoteBuys(Node().Process("[type.name:X]"));
    comms->Command(Id(), "y");
    return true;
}

void TimedSaleController::ResponseOnFull(LineSubject, Text type) {
    const Context* full = DefinitionOf(type);
    if (!full) return ResponseOnFailed();
    log.Info("Failed to purchase as Component/Ship at maximum instances: ", type);
    Context::Scratch().SetPlainText("s0", full->Process("[name:X]"));
    Refuse(Context::Scratch().Process("[/s.pack_purchaseFail_limitExceeded]"));
}

void TimedSaleController::ResponseOnFailed() {
    log.Info("Failed to purchase");
    Refuse("[/s.pack_purchaseFail_other]");
}

void TimedSaleController::Refuse(Text message) {
    doors::Popups::Add({.Tag = "packPurchaseFailUnknown",
        .Title = "[/s.pack_purchaseFail_title]",
        .Message = std::string(message),
        .Buttons = {popups::OK},
        .Dismissable = true});
    ResponseOnCancelled();
}

void TimedSaleController::OnWaited() {
    if (!mIsBought) OnPurchaseCancel.Raise();
}

void TimedSaleController::ResponseOnBought() {
    mIsBought = true;
    mAnswer->End();
    OnPurchaseSuccess.Raise();
}

}  // namespace qd
