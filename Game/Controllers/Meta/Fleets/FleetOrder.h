#pragma once
#include "Game/Comms/CommandText.h"
#include "Platform/Math/Vector.h"

namespace qd {

class BaseFleetController;
class MetaFleetController;
class ProxyFleet;

// An order to a fleet. If the fleet is still in the base, an order such as `Attack` also launches it.
//
//     FleetOrder::Attack(target.Id()).GiveTo(fleet);
class FleetOrder {
    using Text = std::string_view;
public:
    static FleetOrder Launch() { return {Line{}, Line{}}; }  // only sends the fleet out of the base
    static FleetOrder Move(Vector2 to, int mapId) {
        return {"m", static_cast<int>(to.x), static_cast<int>(to.y), mapId};
    }
    static FleetOrder Warp(Vector2 to, int mapId) {
        const int x = static_cast<int>(to.x), y = static_cast<int>(to.y);
        return {Line{Joined(',', "w", x, y, mapId)}, Line{Joined(',', "w", x, y)}};
    }
    static FleetOrder Warp(int mapId) { return {"wnp", mapId}; }
    static FleetOrder Attack(Text targetId) { return {"a", targetId}; }
    static FleetOrder Attack(Text targetId, Text targetType) {
        return targetType.empty() ? Attack(targetId) : FleetOrder{"a", targetId, targetType};
    }
    // Joins a battle that several players fight against one enemy.
    static FleetOrder Assist(Text leaderId) { return {"as", leaderId}; }
    static FleetOrder Guard(Text targetId) { return {"g", targetId}; }
    static FleetOrder Escort(Text targetId) { return {"e", targetId}; }
    static FleetOrder DisbandEscort() { return {"de"}; }
    static FleetOrder LeavePlanet() { return {"ps"}; }
    static FleetOrder Stop() { return {"s"}; }
    static FleetOrder Recall() { return {"rc"}; }

    const std::string& AtLaunch() const { return mAtLaunch; }
    const std::string& OnMap() const { return mOnMap; }
    bool IsLaunch() const { return mOnMap.empty(); }
    bool IsRecall() const { return mOnMap == Recall().mOnMap; }

    // Gives the order to the fleet. If the fleet is on its way to a map, it gets the order when it arrives. Returns
    // false if the fleet can't leave the base.
    bool GiveTo(ProxyFleet& fleet) const;
    // Sends the order. Also requests an acknowledgement before and after it, which `FleetOrderTracker` needs.
    void SendTo(const MetaFleetController& fleet) const;
private:
    bool TryGiveTo(ProxyFleet& fleet) const;
    struct Line {
        std::string Text;
    };
    FleetOrder(Line onMap, Line atLaunch) : mOnMap(std::move(onMap.Text)), mAtLaunch(std::move(atLaunch.Text)) {}
    template <class... T> FleetOrder(const char* code, const T&... values)
        : mOnMap(Joined(',', Text(code), values...)), mAtLaunch(mOnMap) {}
    std::string mOnMap, mAtLaunch;
};

}  // namespace qd
