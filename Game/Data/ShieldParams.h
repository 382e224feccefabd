#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Platform/Math/Color.h"

namespace qd {

// One look of a shield: the position of its pattern, and its colour.
struct ShieldDisplayParams {
    DESCRIBED_RECORD(ShieldDisplayParams)
    FIELD(float, UVScaleU) = 1;
    FIELD(float, UVOffsetU) = 0;
    FIELD(Color32, Color) = { 255, 255, 255 };
    DESCRIBED_END
    bool IsEqualTo(const ShieldDisplayParams& other) const {
        return UVScaleU == other.UVScaleU && UVOffsetU == other.UVOffsetU && Color == other.Color;
    }
};
struct ShieldTypeParams {
    DESCRIBED_RECORD(ShieldTypeParams)
    FIELD(std::string, Name);
    FIELD(std::string, MeshName);
    FIELD(float, OffsetY) = 0;
    FIELD(std::vector<ShieldDisplayParams>, display);  // the looks that the shield shows one after another
    // milliseconds in which the shield of a building appears or disappears
    FIELD(int, ModuleGradientDuration) = 10000;
    DESCRIBED_END
};
struct ShieldMeshParams {
    DESCRIBED_RECORD(ShieldMeshParams)
    FIELD(std::string, Name);
    // a built-in model; the red values of its vertices say how thick the shield is
    FIELD(std::string, Mesh);
    FIELD(std::string, MeshHigh);
    DESCRIBED_END
};
struct ShieldsParams {
    DESCRIBED_RECORD(ShieldsParams)
    FIELD(float, ScrollSpeed) = 0.1f;  // how fast the pattern moves; at 1, it moves by its own length in a second
    FIELD(std::vector<ShieldMeshParams>, Meshes);
    FIELD(std::vector<ShieldTypeParams>, ShieldTypes);
    DESCRIBED_END
    const ShieldTypeParams* FindType(std::string_view name) const;
};

// The look of a phase screen, a second shield around a ship. Its colours are shown one after another.
struct PhaseScreenTypeParams {
    DESCRIBED_RECORD(PhaseScreenTypeParams)
    FIELD(std::string, Name);
    FIELD(std::vector<Color32>, Colors);
    DESCRIBED_END
};
struct PhaseScreenParams {
    DESCRIBED_RECORD(PhaseScreenParams)
    FIELD(float, TransitionTime) = 0.6f;    // seconds
    FIELD(float, PlayerBaseAlpha) = 0.45f;  // how opaque the ship is while its phase screen is on
    FIELD(std::vector<PhaseScreenTypeParams>, PhaseScreenTypes);
    DESCRIBED_END
    const PhaseScreenTypeParams* FindType(std::string_view name) const;
};

// Settings for all views.
class GlobalParams : public ParamsBase {
    DESCRIBED(GlobalParams, ParamsBase)
public:
    static constexpr std::string_view URL = "GameAssets/Settings/GlobalParamsTemplate";
    FIELD(ShieldsParams, Shields);
    FIELD(PhaseScreenParams, PhaseScreens);
    DESCRIBED_END
};

}  // namespace qd
