#pragma once
#include <span>
#include <string_view>

namespace qd {

// The gates and rifts by which fleets enter and leave a sector's map: a row for each "tag" of their definitions.
struct GateKind {
    enum class Family { WARP_GATE, DEEP_SPACE_GATE, RIFT };
    std::string_view Tag;
    Family Is;
    // The folder in "GameAssets/MetaObjects/Templates" with the gate's look. Empty if nothing is drawn.
    std::string_view Look;
};
std::span<const GateKind> GateKinds();
const GateKind* FindGateKind(std::string_view tag);  // null for anything else

}  // namespace qd
