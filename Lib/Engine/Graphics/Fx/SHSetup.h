#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/Fx/SphericalHarmonics.h"

namespace qd {

class CubeMap;
class SceneObject;

// Adds up the light that comes from all directions of a cube map.
SHCoefficients ProjectCubeMap(const CubeMap& surroundings);

// Lets artists test how a model looks in the light of a single lamp. Add this component to the object of the model.
class SHSetup : public ZelBehaviour {
    DESCRIBED(SHSetup, ZelBehaviour)
public:
    enum class LightType { UNKNOWN = -1, AMBIENT, DIRECTIONAL, POINT, SPOT, SPHERE, LINE, CUBEMAP };
    FIELD(LightType, lightType) = LightType::POINT;
    FIELD(FxLightFalloffType, falloffType) = FxLightFalloffType::LINEAR;
    FIELD(double, lightRange) = 10;
    FIELD(double, lightIntensity) = 1;
    FIELD(Color, lightColor) = Color::WHITE;
    // The angles of a spotlight in degrees. Inside the first one the light has its full strength, outside of the second
    // one there is none.
    FIELD(double, innerAngle) = 30;
    FIELD(double, outerAngle) = 45;
    FIELD(std::string, cubemap);
    FIELD(WeakRef<SceneObject>, point0);  // the position and direction of the light
    FIELD(WeakRef<SceneObject>, point1);  // the other end, if the light is a line
    FIELD(double, radius) = 1;
    DESCRIBED_END
protected:
    void OnFrame() override;
private:
    SHWeights Project() const;
    // How strong the light of a spotlight is in this direction, from 0 to 1.
    double SpotAt(const Vector3& way) const;
    std::string mLastCubemap;
    SHCoefficients mSurroundings{};
};

}  // namespace qd
