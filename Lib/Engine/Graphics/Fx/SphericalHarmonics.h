// Light from all directions, as nine numbers for each colour: spherical harmonics up to order 2. The light of a line or
// sphere is the sum over all its points, computed by a formula.
#pragma once
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Platform/Math/Vector.h"
#include <array>
#include <span>

namespace qd {

using SHCoefficients = std::array<Vector3, 9>;  // red, green and blue; in linear light
using SHWeights = std::array<double, 9>;        // the coefficients of a white light
using Vector3d = glm::dvec3;

struct LightSource {
    FxLightType Type = FxLightType::POINT;
    FxLightFalloffType Falloff = FxLightFalloffType::LINEAR;
    Vector3d Position{0};   // a directional light has the direction to it here
    Vector3d Position2{0};  // the other end of a line
    double Radius = 0;      // the radius of a sphere, whose whole surface shines
    double Range = 0;       // farther points get no light
};
// The light that arrives at a point.
SHWeights ProjectLight(const LightSource& light, const Vector3d& point);
double PointFalloff(FxLightFalloffType falloff, double distance, double range);
// The weights of light that only comes from this direction: the values of the functions times pi.
SHWeights ProjectDirection(const Vector3d& direction);
SHWeights ProjectAmbient();  // the weights of light that is equal from all sides

// Colours of displays and content are gamma-encoded. Light can only be added up in linear values.
float GammaToLinear(float value);
float LinearToGamma(float value);
Vector3 GammaToLinear(const Color& color);

// Packs the numbers as shaders expect them: for each colour a vector with the lower orders, then for each colour one
// with the higher orders. The last vector has the last function for all colours.
namespace SHPacking {
constexpr double C0 = 0.28209479177387814, C1 = 0.32573500793527993, C2 = 0.2731371076480198, C3 = 0.07884789131313001,
                 C4 = 0.1365685538240099;
void Lower(const SHCoefficients& light, std::span<Vector4, 3> vectors);
void Higher(const SHCoefficients& light, std::span<Vector4, 4> vectors);
}  // namespace SHPacking

}  // namespace qd
