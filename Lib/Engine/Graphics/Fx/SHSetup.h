#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"

namespace qd {

class CubeMap;
class SceneObject;

// The light that comes from everything in a cube map.
SHCoefficients ProjectCubeMap(const CubeMap& surroundings);

// Lights the model beside it with one light, for trying out looks: in each frame it writes what arrives into the
// material.
class SHSetup : public ZelBehaviour {
    DESCRIBED(SHSetup, ZelBehaviour)
public:
    enum class LightType { UNKNOWN = -1, AMBIENT, DIRECTIONAL, POINT, SPOT, SPHERE, LINE, CUBEMAP };
    FIELD(LightType, lightType) = LightType::POINT;
    FIELD(FxLightFalloffType, falloffType) = FxLightFalloffType::LINEAR;
    FIELD(double, lightRange) = 10;
    FIELD(double, lightIntensity) = 1;
    FIELD(Color, lightColor) = Color::WHITE;
    // Degrees of a spot: full light within this angle, none outside of the other one.
    FIELD(double, innerAngle) = 30;
    FIELD(double, outerAngle) = 45;
    FIELD(std::string, cubemap);
    FIELD(WeakRef<SceneObject>, point0);  // where it is, and its direction
    FIELD(WeakRef<SceneObject>, point1);  // a line's other end
    FIELD(double, radius) = 1;
    DESCRIBED_END
protected:
    void OnFrame() override;
private:
    SHWeights Project() const;
    double SpotAt(const Vector3& way) const;  // from the light's cone, 0 to 1
    std::string mLastCubemap;
    SHCoefficients mSurroundings{};
};

}  // namespace qd
