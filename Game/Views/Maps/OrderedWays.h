#pragma once
#include "Game/Visual/MapRoute.h"
#include <vector>

namespace qd {

class MetaView;
class ProxyFleet;

// Shows the ways that fleets were told to fly, from the tap on until their map has answered. The map's view owns and
// updates it.
class OrderedWays : public Disposable {
public:
    explicit OrderedWays(const MetaView& view);
    void Dispose() override;
    void Update(float dt);
    void Show(const ProxyFleet& fleet, Vector2 to);
private:
    struct Order {
        WeakRef<const ProxyFleet> Fleet;
        Vector2 To{};
        float Seconds = 0;  // how much longer the way is shown while the fleet isn't on this map
        Ref<MapRoute> Way = New<MapRoute>();
    };
    void OnDenied(std::string_view target, std::string_view reason);
    const MetaView& mView;  // which owns this
    std::vector<Order> mOrders;
};

}  // namespace qd
