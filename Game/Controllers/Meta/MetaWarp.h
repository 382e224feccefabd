#pragma once
#include <string>
#include <string_view>

namespace qd {

class MetaFleetController;

// How a fleet's warp to or from a map looks and sounds.
namespace MetaWarp {
struct WarpDetails {
    bool Dynamic = false;                   // whether the fleet jumps; only then `StartBank` and `EndBank` are played
    std::string WarpURL = "warpin_normal";  // a visual effect in "warps/"
    std::string_view WarpBank = "shipwarpin", StartBank = {}, EndBank = {};
};
struct Warp {
    // `Component` is the part of the flagship that lets the fleet jump. It is "none" if there is no such part.
    std::string_view PlayerId, Component, AllianceId, FleetType = {};
    int HomeSector = -1, Look = 0, FleetId = 0;  // the server sends a negative `Look` for a jump
    bool IsIn = true, IsUninterruptable = false;
};
WarpDetails GetWarpType(const Warp& warp);
WarpDetails GetWarpType(const MetaFleetController& fleet, int look, bool isIn, bool isUninterruptable);
// For a fleet that has no object on the map yet. `fleetInfo` is the server's description of the fleet, with "/" between
// the values.
WarpDetails GetWarpType(std::string_view fleetInfo, bool isIn);
}  // namespace MetaWarp

}  // namespace qd
