#pragma once
#include <string>
#include <string_view>

namespace qd {

class MetaFleetController;

// The look and the sounds of a fleet's warp into a map or out of it.
namespace MetaWarp {
struct WarpDetails {
    bool Dynamic = false;                   // the warp is a jump, which has sounds for its start and its end
    std::string WarpURL = "warpin_normal";  // the name of the effect's state
    std::string_view WarpBank = "shipwarpin", StartBank = {}, EndBank = {};
};
struct Warp {
    // `Component` is the part that lets the fleet jump; "none" if it has no such part.
    std::string_view PlayerId, Component, AllianceId, FleetType = {};
    int HomeSector = -1, Look = 0, FleetId = 0;  // a `Look` below 0 means a jump
    bool IsIn = true, IsUninterruptable = false;
};
WarpDetails GetWarpType(const Warp& warp);
WarpDetails GetWarpType(const MetaFleetController& fleet, int look, bool isIn, bool isUninterruptable);
// For a fleet whose object isn't on the map yet. `fleetInfo` is
// "ID/PLAYER/FLEET/.../LOOK/.../.../ITEM:COMPONENT/ALLIANCE/PLANET".
WarpDetails GetWarpType(std::string_view fleetInfo, bool isIn);
}  // namespace MetaWarp

}  // namespace qd
