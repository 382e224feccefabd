#pragma once
#include "Game/Comms/CommandText.h"
#include "Platform/Math/Vector.h"

namespace qd {

class ProxyFleet;

// What a fleet is told to do, and where the order goes: to the map on which the fleet is, or with it through the gate of the base. Nobody
// else writes such texts.
//
//     FleetOrder::Attack(target.Id()).GiveTo(fleet);
class FleetOrder {
    using Text = std::string_view;
public:
    static FleetOrder Move(Vector2 to, int mapId) { return {"m", static_cast<int>(to.x), static_cast<int>(to.y), mapId}; }
    static FleetOrder Warp(Vector2 to, int mapId) { return {"w", static_cast<int>(to.x), static_cast<int>(to.y), mapId}; }
    static FleetOrder Warp(int mapId) { return {"wnp", mapId}; }
    static FleetOrder Attack(Text targetId) { return {"a", targetId}; }
    static FleetOrder Guard(Text targetId) { return {"g", targetId}; }
    static FleetOrder Escort(Text targetId) { return {"e", targetId}; }
    static FleetOrder Mine(Text targetId) { return {"mn", targetId}; }
    static FleetOrder DisbandEscort() { return {"de"}; }
    static FleetOrder Stop() { return {"s"}; }
    static FleetOrder Recall() { return {"rc"}; }

    const std::string& Line() const { return mLine; }   // "a,12"
    // False when the fleet can't be reached: it is on a map that nobody follows yet, or may not go out.
    bool GiveTo(const ProxyFleet& fleet) const;
private:
    template <class... T> FleetOrder(const T&... words) : mLine(Joined(',', words...)) {}
    std::string mLine;
};

}  // namespace qd
