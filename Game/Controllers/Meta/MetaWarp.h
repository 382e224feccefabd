#pragma once
#include <string>
#include <string_view>

namespace qd {

class MetaFleetController;

// How a fleet's warp to or from a map looks and sounds.
namespace MetaWarp {
struct WarpDetails {
    bool Dynamic = false;                   // true: the fleet jumps, which has other sounds at its start and end
    std::string WarpURL = "warpin_normal";  // the name of the effect's state
    std::string_view WarpBank = "shipwarpin", StartBank = {}, EndBank = {};
};
struct Warp {
    // `Component` is the part with which the fleet jumps; "none" if it has no such part.
    std::string_view PlayerId, Component, AllianceId, FleetType = {};
    int HomeSector = -1, Look = 0, FleetId = 0;  // a `Look` of less than 0 stands for a jump
    bool IsIn = true, IsUninterruptable = false;
};
WarpDetails GetWarpType(const Warp& warp);
WarpDetails GetWarpType(const MetaFleetController& fleet, int look, bool isIn, bool isUninterruptable);
// For a fleet that has no object on the map yet. `fleetInfo` is
// "ID/PLAYER/FLEET/.../LOOK/.../.../ITEM:COMPONENT/ALLIANCE/PLANET".
WarpDetails GetWarpType(std::string_view fleetInfo, bool isIn);
}  // namespace MetaWarp

}  // namespace qd
