// How maps look, as content says it. Sizes are units of the interface: the screen is 768 high.
#pragma once
#include "Game/Data/ViewParams.h"

namespace qd {

// Whose something is, by a colour.
struct StanceParams {
    DESCRIBED_RECORD(StanceParams)
    FIELD(Color32, Text) = {241, 247, 252};
    FIELD(Color32, Ring) = {201, 212, 223};
    DESCRIBED_END
};

class MetaViewParams : public CommonViewParams {
    DESCRIBED(MetaViewParams, CommonViewParams)
public:
    FIELD(std::vector<StanceParams>, Stances);          // in the order of `Stance`
    FIELD(Color32, SecondLine) = {185, 203, 220};
    FIELD(float, NearSize) = 1.5f;                      // of pictures when they are closest; 1 when they are farthest away
    DESCRIBED_END
};

class SectorViewParams : public MetaViewParams {
    DESCRIBED(SectorViewParams, MetaViewParams)
public:
    static constexpr std::string_view URL = "GameAssets/Settings/SectorViewParamsTemplate";

    // A line along the way of a planet.
    struct OrbitParams {
        DESCRIBED_RECORD(OrbitParams)
        FIELD(int, OrbitIndex) = 0;                     // 0 to 4, from the planet's number
        FIELD(std::string, Shape);
        FIELD(float, Width) = 10;
        FIELD(float, WidthHome) = 10;                   // of the player's own planet
        FIELD(Color32, Color) = {0, 0, 0, 0};
        FIELD(Color32, ColorHome) = {0, 0, 0, 0};
        FIELD(int, NumQuads) = 50;
        FIELD(float, ArcAngle) = 0.5f;                  // of a full turn, behind the planet
        FIELD(float, OrbitOffset) = 0;                  // in units of the map, outwards
        DESCRIBED_END
    };
    struct SectorCamera3DParam {                        // 0 degrees look straight down
        DESCRIBED_RECORD(SectorCamera3DParam)
        FIELD(float, AngleZoomIn) = 55;
        FIELD(float, AngleZoomOut) = 0;
        FIELD(float, FieldOfView) = 14;                 // the smaller, the less is what is far smaller than what is near
        DESCRIBED_END
    };
    FIELD(std::vector<OrbitParams>, Orbits);
    FIELD(SectorCamera3DParam, Camera3D);
    DESCRIBED_END
};

}  // namespace qd
