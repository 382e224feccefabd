#pragma once
#include "Game/Visual/MapRoute.h"
#include <vector>

namespace qd {

class MetaView;
class ProxyFleet;

// Shows the route of a fleet that has just got an order, until the server of the map has answered. The map's view owns
// and updates it.
class PendingRoutes : public Disposable {
public:
    explicit PendingRoutes(const MetaView& view);
    void Dispose() override;
    void Update(float dt);
    void Show(const ProxyFleet& fleet, Vector2 to);
private:
    struct Order {
        WeakRef<const ProxyFleet> Fleet;
        Vector2 To{};
        float Seconds = 0;  // seconds until the route disappears if the fleet doesn't come to this map
        Ref<MapRoute> Route = New<MapRoute>();
    };
    void OnDenied(std::string_view target, std::string_view reason);
    const MetaView& mView;
    std::vector<Order> mOrders;
};

}  // namespace qd
