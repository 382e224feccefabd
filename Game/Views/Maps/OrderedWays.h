#pragma once
#include "Game/Visual/MapWay.h"
#include <vector>

namespace qd {

class MetaView;
class ProxyFleet;

// The ways that fleets were told to fly, from the tap on until their map has answered. A job of the map's view.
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
        float Seconds = 0;  // for which it is still shown while the fleet isn't here
        Ref<MapWay> Way = New<MapWay>();
    };
    void OnDenied(std::string_view target, std::string_view reason);
    const MetaView& mView;  // which owns this
    std::vector<Order> mOrders;
};

}  // namespace qd
