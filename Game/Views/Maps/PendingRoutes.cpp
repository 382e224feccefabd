#include "Game/Views/Maps/PendingRoutes.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Maps/MetaView.h"

namespace qd {

PendingRoutes::PendingRoutes(const MetaView& view) : mView(view) {
    doors::RootView::OnActionDenied.Add<&PendingRoutes::OnDenied>(this);
}

void PendingRoutes::Dispose() {
    for (const Order& order : mOrders) order.Route->Dispose();
    mOrders.clear();
    Disposable::Dispose();
}

void PendingRoutes::Show(const ProxyFleet& fleet, Vector2 to) {
    constexpr float MAX_WAIT = 15;  // seconds for which a route is shown; the map's server may take fourteen to answer
    OnDenied(fleet.Id(), {});       // removes the route of the fleet's last order
    mOrders.push_back({.Fleet = &fleet, .To = to, .Seconds = MAX_WAIT});
}

void PendingRoutes::OnDenied(std::string_view target, std::string_view /*reason*/) {
    for (Order& order : mOrders)
        if (const Ref<const ProxyFleet> fleet = order.Fleet.Hold(); fleet && fleet->Id() == target) order.Seconds = 0;
}

void PendingRoutes::Update(float dt) {
    std::erase_if(mOrders, [&](Order& order) {
        const Ref<const ProxyFleet> fleet = order.Fleet.Hold();
        const bool isHere = fleet && mView.FindFleet(*fleet);
        if (!isHere) order.Seconds -= std::min(dt, 1.f);  // `dt` is large when the device has slept
        // A fleet that was called back may already have landed.
        const bool isOver = !fleet || order.Seconds <= 0 || !fleet->IsOut() || (isHere && !fleet->AwaitsAnswer());
        const auto from = isOver ? std::nullopt : mView.PlaceOf(*fleet);
        if (isOver) order.Route->Dispose();
        else if (from) mView.ShowRoute(*order.Route, *from, order.To);
        else order.Route->Hide();
        return isOver;
    });
}

}  // namespace qd
