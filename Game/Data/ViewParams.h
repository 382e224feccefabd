#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Platform/Math/Color.h"

namespace qd {

struct CameraParams {
    DESCRIBED_RECORD(CameraParams)
    FIELD(float, ZoomMax) = 1000;         // the visible height when the camera is farthest away, in the scene's units
    FIELD(float, ZoomMinMultiplier) = 1;  // a factor for the visible height when the camera is closest
    DESCRIBED_END
};
// The light over a scene. Each list has a colour for each sector of a cluster, which is a group of sectors. Read them
// with `ColorOfSector`.
struct ForegroundParams {
    DESCRIBED_RECORD(ForegroundParams)
    FIELD(std::vector<Color32>, TintShadow);     // the colour towards the edges of the screen
    FIELD(std::vector<Color32>, TintHighlight);  // the light of the scene's star
    DESCRIBED_END
};
struct SceneBackgroundParams {
    DESCRIBED_RECORD(SceneBackgroundParams)
    FIELD(float, ScrollSpeed) = 0.1f;            // the background moves by this share of the camera's movement
    FIELD(float, PlanetRotationSpeed) = 0.005f;  // radians a second
    FIELD(std::vector<Color32>, PlanetLight);
    DESCRIBED_END
};

// Settings for the look of a scene, which templates in `Content/` fill.
class CommonViewParams : public ParamsBase {
    DESCRIBED(CommonViewParams, ParamsBase)
public:
    FIELD(CameraParams, GameCamera);
    FIELD(ParametricCurvesParams, ParametricCurves);  // curves that say how elements fade in and out with the zoom
    DESCRIBED_END
};
// Settings for the look of bases.
class GameViewParams : public CommonViewParams {
    DESCRIBED(GameViewParams, CommonViewParams)
public:
    static constexpr std::string_view URL = "GameAssets/Settings/GameViewParamsTemplate";
    FIELD(ForegroundParams, Foreground);
    FIELD(SceneBackgroundParams, Background);
    DESCRIBED_END
};

// The colour for the sector with this index in its cluster, a group of sectors. Sectors beyond the end of the list have
// the last colour. White if the list is empty.
inline Color32 ColorOfSector(const std::vector<Color32>& colors, int sectorIndex) {
    return colors.empty() ? Color32(255, 255, 255)
                          : colors[std::min(static_cast<size_t>(std::max(sectorIndex, 0)), colors.size() - 1)];
}

}  // namespace qd
