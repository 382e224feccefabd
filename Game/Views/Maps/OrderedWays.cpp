#include "Game/Views/Maps/OrderedWays.h"
#include "Game/Controllers/Meta/Fleets/ProxyFleet.h"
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
    constexpr float MAX_WAIT = 15;  // seconds: the map's server may take fourteen to answer
    OnDenied(fleet.Id(), {});       // removes the way of the fleet's last order
    mOrders.push_back({.Fleet = &fleet, .To = to, .Seconds = MAX_WAIT});
}

void OrderedWays::OnDenied(std::string_view target, std::string_view /*reason*/) {
    for (Order& order : mOrders)
        if (const Ref<const ProxyFleet> fleet = order.Fleet.Hold(); fleet && fleet->Id() == target) order.Seconds = 0;
}

void OrderedWays::Update(float dt) {
    std::erase_if(mOrders, [&](Order& order) {
        const Ref<const ProxyFleet> fleet = order.Fleet.Hold();
        const bool isHere = fleet && mView.OnThisMap(*fleet);
        if (!isHere) order.Seconds -= std::min(dt, 1.f);  // `dt` is large when the device has slept
        // A fleet that was called back right beside its base may be home already, and isn't `IsOut` any more.
        const bool isOver = !fleet || order.Seconds <= 0 || !fleet->IsOut() || (isHere && !fleet->AwaitsAnswer());
        const auto from = isOver ? std::nullopt : mView.PlaceOf(*fleet);
        if (isOver) order.Way->Dispose();
        else if (from) mView.ShowRoute(*order.Way, *from, order.To);
        else order.Way->Hide();
        return isOver;
    });
}

}  // namespace qd
