// Settings for the look of maps. Templates in `Content/` contain the values. Sizes are units of the interface: the
// screen is 768 high.
#pragma once
#include "Game/Data/ViewParams.h"

namespace qd {

// The colours that show who owns an object on a map.
struct StanceParams {
    DESCRIBED_RECORD(StanceParams)
    FIELD(Color32, Text) = { 241, 247, 252 };
    FIELD(Color32, Ring) = { 201, 212, 223 };
    DESCRIBED_END
};

class MetaViewParams : public CommonViewParams {
    DESCRIBED(MetaViewParams, CommonViewParams)
public:
    FIELD(std::vector<StanceParams>, Stances);  // in the order of `Stance`
    FIELD(Color32, SecondLine) = { 185, 203, 220 };
    // The zoom up to which all objects show their names: 0 is the closest, 1 the farthest. Beyond it, only planets and
    // the player's own objects do.
    FIELD(float, NamesUntil) = 0.8f;
    // How large pictures are when the camera is closest. The size is 1 when the camera is farthest away.
    FIELD(float, NearSize) = 1.5f;
    DESCRIBED_END
};

class PlanetViewParams : public MetaViewParams {
    DESCRIBED(PlanetViewParams, MetaViewParams)
public:
    static constexpr std::string_view URL = "GameAssets/Settings/PlanetViewParamsTemplate";

    // A line or a band that is drawn around the planet, on the ring-shaped map.
    struct BandParams {
        DESCRIBED_RECORD(BandParams)
        FIELD(std::string, Shape);
        FIELD(float, At) = 0;      // 0: at the inner edge of the map, 1: at the outer edge
        FIELD(float, Width) = 12;  // in units of the interface; a negative value is a share of the map's width
        FIELD(float, Repeat) = 1;
        FIELD(Color32, Color) = { 140, 200, 238, 112 };
        DESCRIBED_END
    };
    FIELD(std::vector<BandParams>, Bands);
    // The radius of the map's inner edge, in pixels when the camera is closest.
    FIELD(float, PlanetRadius) = 2500;
    FIELD(float, PlanetSize) = 0.955f;  // the radius of the planet's picture, as a part of `PlanetRadius`
    FIELD(float, Tilt) = 60;  // the angle in degrees at which the camera sees the ground. At 0 it looks straight down.
    // The direction to the planet's star: to the right, down, and away from the viewer. The star rises behind the
    // planet's edge, so the upper part of the planet is dark.
    FIELD(Vector3, ToStar) = { -0.2f, 0.45f, 1.5f };
    // names of planets that have a more detailed picture, in the folder "near"
    FIELD(std::vector<std::string>, FineLooks);
    FIELD(SceneBackgroundParams, Background);
    DESCRIBED_END
};

class SectorViewParams : public MetaViewParams {
    DESCRIBED(SectorViewParams, MetaViewParams)
public:
    static constexpr std::string_view URL = "GameAssets/Settings/SectorViewParamsTemplate";

    // A line along the orbit of a planet in its sector.
    struct OrbitParams {
        DESCRIBED_RECORD(OrbitParams)
        // Each sector has five planets. This is the planet's place among them, from 0 to 4.
        FIELD(int, OrbitIndex) = 0;
        FIELD(std::string, Shape);
        FIELD(float, Width) = 10;
        FIELD(float, WidthHome) = 10;  // the width for the player's own planet
        FIELD(Color32, Color) = { 0, 0, 0, 0 };
        FIELD(Color32, ColorHome) = { 0, 0, 0, 0 };
        FIELD(int, NumQuads) = 50;
        FIELD(float, ArcAngle) = 0.5f;  // length of the line behind the planet, as a part of a full turn
        FIELD(float, OrbitOffset) = 0;  // moves the line outwards, in units of the map
        DESCRIBED_END
    };
    struct SectorCamera3DParam {  // at an angle of 0 degrees the camera looks straight down
        DESCRIBED_RECORD(SectorCamera3DParam)
        FIELD(float, AngleZoomIn) = 55;
        FIELD(float, AngleZoomOut) = 0;
        // With a smaller value, near and distant objects differ less in size.
        FIELD(float, FieldOfView) = 14;
        DESCRIBED_END
    };
    FIELD(std::vector<OrbitParams>, Orbits);
    FIELD(SectorCamera3DParam, Camera3D);
    DESCRIBED_END
};

}  // namespace qd
