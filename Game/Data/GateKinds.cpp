#include "Game/Data/GateKinds.h"
#include <algorithm>

namespace qd {

std::span<const GateKind> GateKinds() {
    using enum GateKind::Family;
    static constexpr GateKind KINDS[] = {
        // clang-format off
        {"WarpGate", WARP_GATE, "Warpgate", "fxsystem/hud/meta_wormhole_01"},
        {"AlienWarpGate", WARP_GATE, "AlienWarpGate", "fxsystem/alien/alien_meta_wormhole_selection_01"},
        {"SolarMiningWarpGate", WARP_GATE, "SolarMiningWarpGate", "fxsystem/solar_meta/solar_wormhole_meta_selection_01"},
        {"RedAltairianWarpGate", WARP_GATE, "RedAltairianWarpGate", "fxsystem/t7_meta/meta_t7_wormhole_selection_01"},
        {"LiberatusWarpGate", WARP_GATE, "LiberatusWarpGate", "fxsystem/hud/meta_select_rift_pink"},
        {"AstralBaronyWarpGate", WARP_GATE, "AstralBaronyGate", "fxsystem/hud/meta_select_rift_golden"},
        {"BloodRebellionWarpGate", WARP_GATE, "BloodRebellionGate", "fxsystem/hud/meta_select_rift_orange"},
        {"QuantumEnforcersWarpGate", WARP_GATE, "QuantumEnforcersGate", "fxsystem/hud/meta_select_rift_orange"},
        {"UnknownSpaceWarpGate", WARP_GATE, "UnknownSpaceWarpGate", "fxsystem/hud/meta_select_rift_orange"},
        {"ExpeditionaryWarpGate", WARP_GATE, "ExpeditionaryWarpGate", "fxsystem/hud/meta_select_rift_orange"},
        {"GuardianWarpGate", WARP_GATE, "GuardianWarpGate", "fxsystem/hud/meta_select_rift_orange"},
        {"SaprophyteWarpGate", WARP_GATE, "SaprophyteWarpGate", "fxsystem/hud/meta_select_rift_orange"},
        {"CorsairWarpGate", WARP_GATE, "CorsairWarpGate", "fxsystem/hud/meta_select_rift_orange"},
        {"DSXenoWarpGate", DEEP_SPACE_GATE, "DSXenoWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_xeno"},
        {"DSAXISWarpGate", DEEP_SPACE_GATE, "DSAXISWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_axis"},
        {"DSMarauderWarpGate", DEEP_SPACE_GATE, "DSMarauderWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_marauder"},
        {"DSAltairianWarpGate", DEEP_SPACE_GATE, "DSAltairianWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_altairian"},
        {"DSUmbraWarpGate", DEEP_SPACE_GATE, "DSUmbraWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_umbra"},
        {"DSZovazuderWarpGate", DEEP_SPACE_GATE, "DSZovazuderWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_zovazuder"},
        {"DSSpectreWarpGate", DEEP_SPACE_GATE, "DSSpectreWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_spectre"},
        {"DSLiberatusWarpGate", DEEP_SPACE_GATE, "DSLiberatusWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_liberatus"},
        {"DSAstralBaronyWarpGate", DEEP_SPACE_GATE, "DSAstralBaronyWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_astral_barony"},
        {"DSBloodRebellionWarpGate", DEEP_SPACE_GATE, "DSBloodRebellionWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_blood_rebellion"},
        {"DSQuantumEnforcersWarpGate", DEEP_SPACE_GATE, "DSQuantumEnforcersWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_quantum_enforcers"},
        {"DSUnknownSpaceWarpGate", DEEP_SPACE_GATE, "DSUnknownSpaceWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_quantum_enforcers"},
        {"DSExpeditionaryWarpGate", DEEP_SPACE_GATE, "DSExpeditionaryWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_expeditionary"},
        {"DSGuardianWarpGate", DEEP_SPACE_GATE, "DSGuardianWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_guardians"},
        {"DSSaprophyteWarpGate", DEEP_SPACE_GATE, "DSSaprophyteWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_saprophyte"},
        {"DSCorsairWarpGate", DEEP_SPACE_GATE, "DSCorsairWarpGate", "fxsystem/meta02/hud/deepspace_warp_select_corsair"},
        {"Rift", RIFT, "Rift", "fxsystem/hud/meta_select_rift"},
        {"BlankRift", RIFT, "", "fxsystem/hud/meta_select_rift"},
        {"BlueAltairianRift", RIFT, "BlueAltairianRift", "fxsystem/hud/meta_select_rift_blue"},
        {"RedAltairianRift", RIFT, "RedAltairianRift", "fxsystem/hud/meta_select_rift_red"},
        {"PurpleRift", RIFT, "PurpleRift", "fxsystem/hud/meta_select_rift_purple"},
        {"YellowRift", RIFT, "YellowRift", "fxsystem/hud/meta_select_rift_yellow"},
        {"LiberatusRift", RIFT, "LiberatusRift", "fxsystem/hud/meta_select_rift_pink"},
        {"AstralBaronyRift", RIFT, "AstralBaronyRift", "fxsystem/hud/meta_select_rift_golden"},
        {"BloodRebellionRift", RIFT, "BloodRebellionRift", "fxsystem/hud/meta_select_rift_orange"},
        {"QuantumEnforcersRift", RIFT, "QuantumEnforcersRift", "fxsystem/hud/meta_select_rift_orange"},
        {"UnknownSpaceRift", RIFT, "UnknownSpaceRift", "fxsystem/hud/meta_select_rift_orange"},
        {"ExpeditionaryRift", RIFT, "ExpeditionaryRift", "fxsystem/hud/meta_select_rift_orange"},
        {"GuardianRift", RIFT, "GuardianRift", "fxsystem/hud/meta_select_rift_orange"},
        {"SaprophyteRift", RIFT, "SaprophyteRift", "fxsystem/hud/meta_select_rift_orange"},
        {"CorsairRift", RIFT, "CorsairRift", "fxsystem/hud/meta_select_rift_orange"},
        {"SpaceRift", RIFT, "Rift", "fxsystem/hud/meta_select_rift"},
        {"BlankSpaceRift", RIFT, "", "fxsystem/hud/meta_select_rift"},
        {"BlueAltairianSpaceRift", RIFT, "BlueAltairianRift", "fxsystem/hud/meta_select_rift_blue"},
        {"RedAltairianSpaceRift", RIFT, "RedAltairianRift", "fxsystem/hud/meta_select_rift_red"},
        {"PurpleSpaceRift", RIFT, "PurpleRift", "fxsystem/hud/meta_select_rift_purple"},
        {"YellowSpaceRift", RIFT, "YellowRift", "fxsystem/hud/meta_select_rift_yellow"},
        {"LiberatusSpaceRift", RIFT, "LiberatusRift", "fxsystem/hud/meta_select_rift_pink"},
        {"AstralBaronySpaceRift", RIFT, "AstralBaronyRift", "fxsystem/hud/meta_select_rift_golden"},
        {"BloodRebellionSpaceRift", RIFT, "BloodRebellionRift", "fxsystem/hud/meta_select_rift_orange"},
        {"QuantumEnforcersSpaceRift", RIFT, "QuantumEnforcersRift", "fxsystem/hud/meta_select_rift_orange"},
        {"UnknownSpaceSpaceRift", RIFT, "UnknownSpaceRift", "fxsystem/hud/meta_select_rift_orange"},
        {"ExpeditionarySpaceRift", RIFT, "ExpeditionaryRift", "fxsystem/hud/meta_select_rift_orange"},
        {"GuardianSpaceRift", RIFT, "GuardianRift", "fxsystem/hud/meta_select_rift_orange"},
        {"SaprophyteSpaceRift", RIFT, "SaprophyteRift", "fxsystem/hud/meta_select_rift_orange"},
        {"CorsairSpaceRift", RIFT, "CorsairRift", "fxsystem/hud/meta_select_rift_orange"},
        {"DespawnPoint", RIFT, "DespawnPoint", "fxsystem/hud/meta_select_despawn_point"},
        // clang-format on
    };
    return KINDS;
}

const GateKind* FindGateKind(std::string_view tag) {
    const auto found = std::ranges::find(GateKinds(), tag, &GateKind::Tag);
    return found == GateKinds().end() ? nullptr : &*found;
}

}  // namespace qd
