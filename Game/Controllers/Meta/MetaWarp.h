#pragma once
#include <string>
#include <string_view>

namespace qd {

class MetaFleetController;

// How a fleet looks and sounds that warps in or out.
namespace MetaWarp {
struct WarpDetails {
    bool Dynamic = false;                   // a jump, with sounds for its start and its end
    std::string WarpURL = "warpin_normal";  // the state of the effect
    std::string_view WarpBank = "shipwarpin", StartBank = {}, EndBank = {};
};
struct Warp {
    // the component that lets it jump, else "none"
    std::string_view PlayerId, Component, AllianceId, FleetType = {};
    int HomeSector = -1, Look = 0, FleetId = 0;  // a look below 0 is a jump
    bool IsIn = true, IsUninterruptable = false;
};
WarpDetails GetWarpType(const Warp& warp);
WarpDetails GetWarpType(const MetaFleetController& fleet, int look, bool isIn, bool isUninterruptable);
// Of a fleet that isn't on the map yet: "ID/PLAYER/FLEET/.../LOOK/.../.../ITEM:COMPONENT/ALLIANCE/PLANET".
WarpDetails GetWarpType(std::string_view fleetInfo, bool isIn);
}  // namespace MetaWarp

}  // namespace qd
