#include "Game/Views/Maps/OrderedWays.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Maps/MetaView.h"

namespace qd {

OrderedWays::OrderedWays(const MetaView& view) : mView(view) {
    doors::RootView::OnActionDenied.Add<&OrderedWays::OnDenied>(this);
}

void OrderedWays::Dispose() {
    for (const Order& order : mOrders) order.Way->Dispose();
    mOrders.clear();
    Disposable::Dispose();
}

void OrderedWays::Show(const ProxyFleet& fleet, Vector2 to) {
    constexpr float PATIENCE = 15;  // seconds: its server may be silent for fourteen
    OnDenied(fleet.Id(), {});       // the new order holds
    const Ref<MetaFleetController> there = fleet.MetaFleet();
    Order& order = mOrders.emplace_back(Order{.Fleet = &fleet, .To = to, .Seconds = PATIENCE});
    if (there && there->IsMoving()) order.Before = there->EndPos();
}

void OrderedWays::OnDenied(std::string_view target, std::string_view /*reason*/) {
    for (Order& order : mOrders)
        if (const Ref<const ProxyFleet> fleet = order.Fleet.Hold(); fleet && fleet->Id() == target) order.Seconds = 0;
}

// It flies there, or fights. Until its map says so, it goes on as before.
bool OrderedWays::IsObeyed(const Order& order) const {
    constexpr float SAME_PLACE = 2;
    const Ref<MetaFleetController> there = mView.OnThisMap(*order.Fleet);
    if (!there) return false;
    if (!there->IsMoving()) return there->IsInBattle();
    return !order.Before || distance(there->EndPos(), *order.Before) > SAME_PLACE
        || distance(there->EndPos(), order.To) < SAME_PLACE;
}

void OrderedWays::Update(float dt) {
    std::erase_if(mOrders, [&](Order& order) {
        order.Seconds -= dt;
        const Ref<const ProxyFleet> fleet = order.Fleet.Hold();
        const bool isOver = !fleet || order.Seconds <= 0 || IsObeyed(order);
        const auto from = isOver ? std::nullopt : mView.PlaceOf(*fleet);
        if (isOver) order.Way->Dispose();
        else if (from) mView.ShowWay(*order.Way, *from, order.To);
        else order.Way->Hide();
        return isOver;
    });
}

}  // namespace qd
