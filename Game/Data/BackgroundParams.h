#pragma once
#include "Lib/Engine/Graphics/AlphaBlend.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"
#include "Platform/Math/Color.h"
#include <optional>

namespace qd {

// A picture that a layer shows in many places. An element without a `Url` leaves a gap.
struct ElementParams {
    DESCRIBED_RECORD(ElementParams)
    FIELD(std::string, Url);
    FIELD(float, Width) = 25;
    FIELD(float, Height) = 25;
    FIELD(bool, ScaleToBackgroundSize) = false;
    FIELD(Vector2, UVScaleFactor) = { 1, 1 };
    DESCRIBED_END
};

// A layer of the background: stars, clouds or dust at one depth. A number of -1 means that it isn't set.
struct LayerParams {
    DESCRIBED_RECORD(LayerParams)
    // The smallest and the largest depth at which elements are placed. 1 stands for 60,000 units of the scene.
    FIELD(float, ZMin) = 0;
    FIELD(float, ZMax) = 0;
    FIELD(float, MinRadius) = -1;  // the least distance of elements from the background's middle
    FIELD(float, MaxRadius) = -1;
    FIELD(float, XOffset) = -1;
    FIELD(float, YOffset) = -1;
    // a picture: the less transparent it is at a place, the more elements are there
    FIELD(std::string, DistributionMap);
    FIELD(int, Count) = 0;
    FIELD(bool, Rotate) = true;
    FIELD(bool, DistanceSpread) = true;  // with more space between distant elements than between near ones
    FIELD(float, FogZMin) = -1;
    FIELD(float, FogZMax) = -1;
    FIELD(Color32, FogColor) = { 255, 255, 255 };
    // Each place of the layer shows one of these pictures, which is chosen at random. If there are several, the last
    // one is never chosen.
    FIELD(std::vector<ElementParams>, Elements);
    DESCRIBED_END
};

struct BackgroundMeshParams {
    DESCRIBED_RECORD(BackgroundMeshParams)
    static constexpr float TOTAL_Z_MIN = 8500, TOTAL_Z_DISTANCE = 7500;
    FIELD(std::string, MeshName);
    FIELD(std::vector<LayerParams>, Layers);
    FIELD(Vector2, BackgroundSize);
    FIELD(float, DistanceMultiplier) = 3.5f;
    FIELD(AlphaBlend, AlphaBlendMode) = AlphaBlend::Lerp;
    FIELD(Color32, Color) = { 255, 255, 255 };
    DESCRIBED_END
    // Returns the first picture that is in an atlas, or an empty text. All pictures of a mesh are in the same atlas.
    std::string_view Picture() const;
};

// Says in which `GfxViewport` one of the background's meshes is drawn.
struct BackgroundViewportParams {
    DESCRIBED_RECORD(BackgroundViewportParams)
    FIELD(std::string, MeshName);
    FIELD(std::string, Viewport);
    FIELD(std::string, DynamicViewportName);  // a viewport in front of `Viewport`, for moving parts; may be empty
    FIELD(int, AnimatedTextureCount) = 0;
    FIELD(float, AnimatedTextureSpeed) = 0;
    DESCRIBED_END
};
struct BackgroundViewportsParams {
    DESCRIBED_RECORD(BackgroundViewportsParams)
    FIELD(std::string, Name);
    FIELD(std::vector<BackgroundViewportParams>, BackgroundViewports);
    DESCRIBED_END
};
struct BackgroundLightingParams {
    DESCRIBED_RECORD(BackgroundLightingParams)
    FIELD(Color32, ShipTint) = { 255, 255, 255, 128 };  // alpha: the brightness of ships; 128 is normal, 0 is black
    DESCRIBED_END
};

// The background of a scene, such as stars and clouds, and the light that it throws on the scene's objects.
class BackgroundParams : public ParamsBase {
    DESCRIBED(BackgroundParams, ParamsBase)
public:
    FIELD(std::string, Name);
    FIELD(BackgroundLightingParams, Lighting);
    FIELD(std::vector<BackgroundMeshParams>, BackgroundMeshes);
    FIELD(std::vector<BackgroundViewportsParams>, Backgrounds);
    FIELD(std::string, EnvironmentMapUrl);  // a cube map that ships reflect; empty: the default one
    // nine coefficients of the ambient light; empty: they are taken from the cube map
    FIELD(std::vector<Vector3>, EnvironmentSHCoeffs);
    // The light of the background's star: its direction in degrees, its colour and its brightness. Without a direction,
    // the light comes from the upper left.
    FIELD(Vector3, EnvironmentLightRotation);
    FIELD(Color, EnvironmentLightColor) = Color::WHITE;
    FIELD(float, EnvironmentLightIntensity) = 1;
    DESCRIBED_END

    void OnInit() override;
    bool IsComplete() const { return mIsComplete; }
    const BackgroundMeshParams* FindMesh(std::string_view name) const;
    Color TintOfShips() const;
    Color LightOfStar() const;
    const SHCoefficients* LightAround() const { return mLightAround ? &*mLightAround : nullptr; }
private:
    static constexpr Logger log = Log::GetLoggerForClass<BackgroundParams>();
    bool mIsComplete = false;
    std::optional<SHCoefficients> mLightAround;
};

}  // namespace qd
