#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"

namespace qd {

class CubeMap;
class SceneObject;

// The light that comes from everything in a cube map.
SHCoefficients ProjectCubeMap(const CubeMap& surroundings);

// Lights the model on its own object with a single light, for trying out looks. In each frame it writes the light that
// reaches the model into the material.
class SHSetup : public ZelBehaviour {
    DESCRIBED(SHSetup, ZelBehaviour)
public:
    enum class LightType { UNKNOWN = -1, AMBIENT, DIRECTIONAL, POINT, SPOT, SPHERE, LINE, CUBEMAP };
    FIELD(LightType, lightType) = LightType::POINT;
    FIELD(FxLightFalloffType, falloffType) = FxLightFalloffType::LINEAR;
    FIELD(double, lightRange) = 10;
    FIELD(double, lightIntensity) = 1;
    FIELD(Color, lightColor) = Color::WHITE;
    // The angles of a spotlight in degrees: full light inside the first one, no light outside of the second one.
    FIELD(double, innerAngle) = 30;
    FIELD(double, outerAngle) = 45;
    FIELD(std::string, cubemap);
    FIELD(WeakRef<SceneObject>, point0);  // the position and direction of the light
    FIELD(WeakRef<SceneObject>, point1);  // the other end of a line of light
    FIELD(double, radius) = 1;
    DESCRIBED_END
protected:
    void OnFrame() override;
private:
    SHWeights Project() const;
    // the part of the light that a spotlight sends in this direction, from 0 to 1
    double SpotAt(const Vector3& way) const;
    std::string mLastCubemap;
    SHCoefficients mSurroundings{};
};

}  // namespace qd
