// Light from all sides as nine numbers for each colour: spherical harmonics up to order 2. A light is a sum over its
// points, in closed form.
#pragma once
#include "Lib/Engine/Graphics/Fx/FxLightParams.h"
#include "Platform/Math/Vector.h"
#include <array>
#include <span>

namespace qd {

using SHCoefficients = std::array<Vector3, 9>;  // red, green and blue; in linear light
using SHWeights = std::array<double, 9>;        // of a white light
using Vector3d = glm::dvec3;

struct LightSource {
    FxLightType Type = FxLightType::POINT;
    FxLightFalloffType Falloff = FxLightFalloffType::LINEAR;
    Vector3d Position{0};   // for a directional light, the direction to it
    Vector3d Position2{0};  // a line's other end
    double Radius = 0;      // of a sphere, whose whole surface shines
    double Range = 0;       // nothing arrives beyond
};
// What arrives at a point.
SHWeights ProjectLight(const LightSource& light, const Vector3d& point);
double PointFalloff(FxLightFalloffType falloff, double distance, double range);
// Of light from that direction alone; the functions' values times pi.
SHWeights ProjectDirection(const Vector3d& direction);
SHWeights ProjectAmbient();  // of the same light from all sides

// Displays and content have gamma, sums of light are linear.
float GammaToLinear(float value);
float LinearToGamma(float value);
Vector3 GammaToLinear(const Color& color);

// Packs the numbers as shaders read them, for each colour: the lower orders, then the higher ones; the last vector has
// the last function of all.
namespace SHPacking {
constexpr double C0 = 0.28209479177387814, C1 = 0.32573500793527993, C2 = 0.2731371076480198, C3 = 0.07884789131313001,
                 C4 = 0.1365685538240099;
void Lower(const SHCoefficients& light, std::span<Vector4, 3> vectors);
void Higher(const SHCoefficients& light, std::span<Vector4, 4> vectors);
}  // namespace SHPacking

}  // namespace qd
