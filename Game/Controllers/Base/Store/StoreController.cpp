#include "Game/Controllers/Base/Store/StoreController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

const LineTable<StoreController> StoreController::EVENTS(
    {
        {decltype(EVENTS)::On<&StoreController::ResponseOnStoreLoaded>("s")},
        {decltype(EVENTS)::On<&StoreController::ResponseOnStoreClosed>("sc")},
    },
    2);

StoreController::StoreController() : mPendingOrder(New<PendingOrder>()) {}

void StoreController::Init() {
    BaseObjectController::Init();
    Write({{"isBuying", 0}, {"isFull", 0}});
}

void StoreController::CloseStore() {
    if (const Ref<BaseGatewayConnection> comms = IsDisposed() ? nullptr : Comms()) comms->CloseStore(Id());
}

// ---- Purchases ----

static int Coins() { return Context::Root().GetValueOrElse("instances.base.Coins.cur", 0); }

PriceQuote StoreController::QuoteOf(std::string_view type) const {
    const Context* item = Node().Exists("obj." + std::string(type));
    const int coins = item ? -item->GetValueOrElse("cost", 0) : 0;
    if (coins < 1) return {};  // packs without a price aren't sold
    return {fmt::format("{} {}", type, item->GetValueOrElse("amount", 0)), {{"Coins", coins}}};
}

bool StoreController::PurchaseFromStore(std::string_view type, const PriceQuote& agreed) {
    const Context* item = Node().Exists("obj." + std::string(type));
    if (!item || !agreed.Covers(QuoteOf(type))) {
        PriceQuote::ShowNothingBought(Context::Root().Process("[/objects." + std::string(type) + ".name:X]"));
        return false;
    }
    if (!mPendingOrder->Begin(Id(), Call::Make<&StoreController::OnWaited>(this))) return false;
    mPendingOrder->SetLossNotice(Context::Root().Process("[/objects." + std::string(type) + ".name:X]"));
    mCoins = Coins();
    mPause.End();
    Node().SetItem("isBuying", 1);
    doors::RootView::OnBaseChanged.Add<&StoreController::ResponseOnBaseChanged>(this);
    Comms()->PurchaseFromStore(Id(), std::to_string(item->GetValueOrElse("id", 0)));
    return true;
}

// The server doesn't confirm a purchase, but takes the player's coins. So the purchase has succeeded when the player
// has fewer coins than before.
void StoreController::ResponseOnBaseChanged() {
    if (Coins() >= mCoins) return;
    mPendingOrder->End();
    OnPurchased.Raise();
}

void StoreController::OnWaited() {
    doors::RootView::OnBaseChanged.Remove<&StoreController::ResponseOnBaseChanged>(this);
    constexpr double PAUSE = 1;  // seconds
    mPause.Run(New<ScheduledCall>(Call::Make<&StoreController::OnPauseEnded>(this), PAUSE));
}

void StoreController::Dispose() {
    if (IsDisposed()) return;
    mPendingOrder->Dispose();
    BaseObjectController::Dispose();
}

// ---- The list of packs ----

// Links each new pack to its definition, and to the definition of the resource that it contains.
bool StoreController::ResponseOnStoreLoaded() {
    mStoreOpened = true;
    const Context* items = Node().Exists("obj");
    std::vector<std::string> types;
    if (items)
        for (const std::string_view key : items->Keys()) types.emplace_back(key);
    for (const std::string& type : types) {
        Context* item = Node().Exists("obj." + type);
        if (!item || item->GetRawValue("type")) continue;
        item->SetItem("type", ">!/objects." + type);
        if (const std::string resource = item->GetValueOrElse("type.resource", ""); !resource.empty())
            item->SetItem("resourceType", ">!/objects." + resource);
    }
    OnStoreDataLoaded.Raise();
    return false;  // false: other objects may also handle this message
}

void StoreController::ResponseOnStoreClosed() { mStoreOpened = false; }

}  // namespace qd
