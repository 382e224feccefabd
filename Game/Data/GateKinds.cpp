/*
 * Holds the fixed table that ties each gate tag to its family and to the folder with its look, and
 * searches it by tag. One function hands out a view of the whole table, and the other scans that
 * view and returns a pointer to the matching row. Nothing is copied or built at run time, so the
 * rows stay valid and unchanged for the whole run of the program.
 */
#include "Game/Data/GateKinds.h"
#include <algorithm>

namespace qd {

// The rows have static storage and their texts are literals, so callers may keep the span, a row's
// address or its texts for as long as they like.
std::span<const GateKind> GateKinds() {
    using enum GateKind::Family;
    // The look can't be derived from the tag: "AstralBaronyWarpGate" uses "AstralBaronyGate",
    // while "DSAstralBaronyWarpGate" uses its own full tag. Rows may share a look, as "PurpleRift"
    // and "PurpleSpaceRift" do, but tags must stay unique because a search stops at the first
    // match.
    static constexpr GateKind KINDS[] = {
        // clang-format off
        {"WarpGate", WARP_GATE, "Warpgate"},
        {"AlienWarpGate", WARP_GATE, "AlienWarpGate"},
        {"SolarMiningWarpGate", WARP_GATE, "SolarMiningWarpGate"},
        {"RedAltairianWarpGate", WARP_GATE, "RedAltairianWarpGate"},
        {"LiberatusWarpGate", WARP_GATE, "LiberatusWarpGate"},
        {"AstralBaronyWarpGate", WARP_GATE, "AstralBaronyGate"},
        {"BloodRebellionWarpGate", WARP_GATE, "BloodRebellionGate"},
        {"QuantumEnforcersWarpGate", WARP_GATE, "QuantumEnforcersGate"},
        {"UnknownSpaceWarpGate", WARP_GATE, "UnknownSpaceWarpGate"},
        {"ExpeditionaryWarpGate", WARP_GATE, "ExpeditionaryWarpGate"},
        {"GuardianWarpGate", WARP_GATE, "GuardianWarpGate"},
        {"SaprophyteWarpGate", WARP_GATE, "SaprophyteWarpGate"},
        {"CorsairWarpGate", WARP_GATE, "CorsairWarpGate"},
        {"DSXenoWarpGate", DEEP_SPACE_GATE, "DSXenoWarpGate"},
        {"DSAXISWarpGate", DEEP_SPACE_GATE, "DSAXISWarpGate"},
        {"DSMarauderWarpGate", DEEP_SPACE_GATE, "DSMarauderWarpGate"},
        {"DSAltairianWarpGate", DEEP_SPACE_GATE, "DSAltairianWarpGate"},
        {"DSUmbraWarpGate", DEEP_SPACE_GATE, "DSUmbraWarpGate"},
        {"DSZovazuderWarpGate", DEEP_SPACE_GATE, "DSZovazuderWarpGate"},
        {"DSSpectreWarpGate", DEEP_SPACE_GATE, "DSSpectreWarpGate"},
        {"DSLiberatusWarpGate", DEEP_SPACE_GATE, "DSLiberatusWarpGate"},
        {"DSAstralBaronyWarpGate", DEEP_SPACE_GATE, "DSAstralBaronyWarpGate"},
        {"DSBloodRebellionWarpGate", DEEP_SPACE_GATE, "DSBloodRebellionWarpGate"},
        {"DSQuantumEnforcersWarpGate", DEEP_SPACE_GATE, "DSQuantumEnforcersWarpGate"},
        {"DSUnknownSpaceWarpGate", DEEP_SPACE_GATE, "DSUnknownSpaceWarpGate"},
        {"DSExpeditionaryWarpGate", DEEP_SPACE_GATE, "DSExpeditionaryWarpGate"},
        {"DSGuardianWarpGate", DEEP_SPACE_GATE, "DSGuardianWarpGate"},
        {"DSSaprophyteWarpGate", DEEP_SPACE_GATE, "DSSaprophyteWarpGate"},
        {"DSCorsairWarpGate", DEEP_SPACE_GATE, "DSCorsairWarpGate"},
        {"Rift", RIFT, "Rift"},
        {"BlankRift", RIFT, ""},
        {"BlueAltairianRift", RIFT, "BlueAltairianRift"},
        {"RedAltairianRift", RIFT, "RedAltairianRift"},
        {"PurpleRift", RIFT, "PurpleRift"},
        {"YellowRift", RIFT, "YellowRift"},
        {"LiberatusRift", RIFT, "LiberatusRift"},
        {"AstralBaronyRift", RIFT, "AstralBaronyRift"},
        {"BloodRebellionRift", RIFT, "BloodRebellionRift"},
        {"QuantumEnforcersRift", RIFT, "QuantumEnforcersRift"},
        {"UnknownSpaceRift", RIFT, "UnknownSpaceRift"},
        {"ExpeditionaryRift", RIFT, "ExpeditionaryRift"},
        {"GuardianRift", RIFT, "GuardianRift"},
        {"SaprophyteRift", RIFT, "SaprophyteRift"},
        {"CorsairRift", RIFT, "CorsairRift"},
        {"SpaceRift", RIFT, "Rift"},
        {"BlankSpaceRift", RIFT, ""},
        {"BlueAltairianSpaceRift", RIFT, "BlueAltairianRift"},
        {"RedAltairianSpaceRift", RIFT, "RedAltairianRift"},
        {"PurpleSpaceRift", RIFT, "PurpleRift"},
        {"YellowSpaceRift", RIFT, "YellowRift"},
        {"LiberatusSpaceRift", RIFT, "LiberatusRift"},
        {"AstralBaronySpaceRift", RIFT, "AstralBaronyRift"},
        {"BloodRebellionSpaceRift", RIFT, "BloodRebellionRift"},
        {"QuantumEnforcersSpaceRift", RIFT, "QuantumEnforcersRift"},
        {"UnknownSpaceSpaceRift", RIFT, "UnknownSpaceRift"},
        {"ExpeditionarySpaceRift", RIFT, "ExpeditionaryRift"},
        {"GuardianSpaceRift", RIFT, "GuardianRift"},
        {"SaprophyteSpaceRift", RIFT, "SaprophyteRift"},
        {"CorsairSpaceRift", RIFT, "CorsairRift"},
        {"DespawnPoint", RIFT, "DespawnPoint"},
        // clang-format on
    };
    // Without `static` on the array, this span would refer to memory that is gone after the
    // return.
    return KINDS;
}

// Compares whole tags, including case, from the first row on, so "warpgate" finds nothing although
// "WarpGate" does.
const GateKind* FindGateKind(std::string_view tag) {
    // The span is a temporary, but its iterators point into the static table and outlive it.
    const auto found = std::ranges::find(GateKinds(), tag, &GateKind::Tag);
    // The second call yields a span over the same array, so its end can be compared with `found`.
    return found == GateKinds().end() ? nullptr : &*found;
}

}  // namespace qd
