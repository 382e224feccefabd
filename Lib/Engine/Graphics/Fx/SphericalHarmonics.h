// Describes the light that arrives from all directions by nine numbers per colour (spherical harmonics up to order 2).
// For lights that are lines or spheres, formulas add up the light of all their points.
#pragma once
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Platform/Math/Vector.h"
#include <array>
#include <span>

namespace qd {

using SHCoefficients = std::array<Vector3, 9>;  // red, green and blue, in linear colour space
using SHWeights = std::array<double, 9>;        // like `SHCoefficients`, for white light
using Vector3d = glm::dvec3;

struct LightSource {
    FxLightType Type = FxLightType::POINT;
    FxLightFalloffType Falloff = FxLightFalloffType::LINEAR;
    Vector3d Position{0};   // for a directional light, this is the direction to the light
    Vector3d Position2{0};  // the other end, if the light is a line
    double Radius = 0;      // for a sphere, which shines on its whole surface
    double Range = 0;       // points at a larger distance get no light
};
SHWeights ProjectLight(const LightSource& light, const Vector3d& point);
double PointFalloff(FxLightFalloffType falloff, double distance, double range);
// The weights of light that comes from a single direction.
SHWeights ProjectDirection(const Vector3d& direction);
SHWeights ProjectAmbient();  // the weights of light that is the same from all directions

// Colours on screens and in files are gamma-encoded. Light can only be added up after conversion to linear values.
float GammaToLinear(float value);
float LinearToGamma(float value);
Vector3 GammaToLinear(const Color& color);

// Arranges the numbers in the order that shaders expect: three vectors with the lower orders for red, green and blue,
// three with the higher orders, and one with the last number of each colour.
namespace SHPacking {
constexpr double C0 = 0.28209479177387814, C1 = 0.32573500793527993, C2 = 0.2731371076480198, C3 = 0.07884789131313001,
                 C4 = 0.1365685538240099;
void Lower(const SHCoefficients& light, std::span<Vector4, 3> vectors);
void Higher(const SHCoefficients& light, std::span<Vector4, 4> vectors);
}  // namespace SHPacking

}  // namespace qd
