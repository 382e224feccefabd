#pragma once
#include <string>
#include <string_view>

namespace qd {

class MetaFleetController;

// How a fleet's warp to or from a map looks and sounds.
namespace MetaWarp {
struct WarpDetails {
    bool Dynamic = false;                   // true: the fleet jumps, and `StartBank` and `EndBank` are played, too
    std::string WarpURL = "warpin_normal";  // an effect in "warps/"
    std::string_view WarpBank = "shipwarpin", StartBank = {}, EndBank = {};
};
struct Warp {
    // `Component` is the part with which the fleet jumps; "none" if it has no such part.
    std::string_view PlayerId, Component, AllianceId, FleetType = {};
    int HomeSector = -1, Look = 0, FleetId = 0;  // a negative `Look` means that the fleet jumps
    bool IsIn = true, IsUninterruptable = false;
};
WarpDetails GetWarpType(const Warp& warp);
WarpDetails GetWarpType(const MetaFleetController& fleet, int look, bool isIn, bool isUninterruptable);
// For a fleet that has no object on the map yet. `fleetInfo` is the server's description of the fleet, with "/" between
// the values.
WarpDetails GetWarpType(std::string_view fleetInfo, bool isIn);
}  // namespace MetaWarp

}  // namespace qd
