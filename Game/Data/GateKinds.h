#pragma once
#include <span>
#include <string_view>

namespace qd {

// A kind of gate or rift by which fleets enter and leave a sector's map. `Tag` is the "tag" in the definitions of such
// gates.
struct GateKind {
    enum class Family { WARP_GATE, DEEP_SPACE_GATE, RIFT };
    std::string_view Tag;
    Family Is;
    // The folder in "GameAssets/MetaObjects/Templates" with the gate's look. Empty if nothing is drawn.
    std::string_view Look;
};
std::span<const GateKind> GateKinds();
const GateKind* FindGateKind(std::string_view tag);  // null: no kind of gate has this tag

}  // namespace qd
