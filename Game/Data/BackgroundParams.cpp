/*
 * Checks a background's parameters and derives from them the light and the tint for a scene.
 * `OnInit` sets what `IsComplete` and `LightAround` hand out, so it has to run before they are
 * asked. The two colours are worked out anew at each call.
 */
#include "Game/Data/BackgroundParams.h"
#include "Lib/Core/Data/AtlasManifestLoader.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE_RECORD(ElementParams)
DESCRIBE_RECORD(LayerParams)
DESCRIBE_RECORD(BackgroundMeshParams)
DESCRIBE_RECORD(BackgroundViewportParams)
DESCRIBE_RECORD(BackgroundViewportsParams)
DESCRIBE_RECORD(BackgroundLightingParams)
DESCRIBE(BackgroundParams)

std::string_view BackgroundMeshParams::Picture() const {
    for (const LayerParams& layer : Layers)
        for (const ElementParams& element : layer.Elements) {
            // The atlas index is searched without the extension: "stars.png" is looked up as
            // "stars". A name without a dot stays whole, since `substr` accepts `npos`.
            const std::string_view name = std::string_view(element.Url).substr(0, element.Url.rfind('.'));
            if (!name.empty() && AtlasManifestLoader::Inst().ImageToAtlas().contains(name)) return name;
        }
    return {};
}

void BackgroundParams::OnInit() {
    mIsComplete = true;
    // With any other number of coefficients `mLightAround` stays unset, and `LightAround` returns
    // null.
    if (SHCoefficients light; EnvironmentSHCoeffs.size() == light.size()) {
        std::ranges::copy(EnvironmentSHCoeffs, light.begin());
        mLightAround = light;
    } else if (!EnvironmentSHCoeffs.empty()) {
        log.Error("The light around '", Name, "' has to have ", light.size(), " parts");
    }
    for (const BackgroundViewportsParams& background : Backgrounds)
        for (const BackgroundViewportParams& entry : background.BackgroundViewports) {
            if (FindMesh(entry.MeshName)) continue;
            log.Error("Unable to load background '", Name, "' - '", entry.MeshName, "' mesh not found");
            log.Remote("LOADING", "Unable to load background");
            // The loop goes on, so that each missing mesh is logged.
            mIsComplete = false;
        }
}

Color BackgroundParams::TintOfShips() const {
    constexpr float AS_IT_IS = 128;
    const Color32& tint = Lighting.ShipTint;
    // An alpha of 64 halves the brightness, and 255 nearly doubles it.
    const float strength = static_cast<float>(tint.a) / AS_IT_IS;
    return Color(tint).WithAlpha(1) * Color(strength, strength, strength);
}

Color BackgroundParams::LightOfStar() const {
    // The intensity scales linear light, so 2 doubles the light itself and not its gamma-encoded
    // number.
    const Vector3 light = GammaToLinear(EnvironmentLightColor) * EnvironmentLightIntensity;
    return {LinearToGamma(light.x), LinearToGamma(light.y), LinearToGamma(light.z)};
}

const BackgroundMeshParams* BackgroundParams::FindMesh(std::string_view name) const {
    const auto found = std::ranges::find(BackgroundMeshes, name, &BackgroundMeshParams::MeshName);
    return found == BackgroundMeshes.end() ? nullptr : &*found;
}

}  // namespace qd
