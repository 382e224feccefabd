/*
 * Turns a lamp, or the surroundings in a cube map, into seven shader vectors on the model's own
 * material. OnFrame gets nine coefficients per colour: from Project for a lamp, or from
 * ProjectCubeMap, whose result stays in mSurroundings until the path changes. Project lets
 * ProjectLight calculate the weights for white light and scales them by the intensity; OnFrame
 * multiplies the linear colour in afterwards. SHPacking then arranges the numbers, and OnFrame
 * adapts them to the shader before it sets them.
 */
#include "Lib/Engine/Graphics/Fx/SHSetup.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Scene/SceneObject.h"
#include <numbers>

namespace qd {

DESCRIBE(SHSetup)

SHCoefficients ProjectCubeMap(const CubeMap& surroundings) {
    // the last result, since all ships use the same cube map
    static std::pair<WeakRef<const CubeMap>, SHCoefficients> last;
    // Compares addresses, not pictures. There is room for one result, so two maps used in turn are
    // added up again each time.
    if (last.first.Get() == &surroundings) return last.second;
    // Returns the solid angle of a rectangle on a side of the cube, as seen from the middle of the cube. The rectangle
    // reaches from the middle of the side to the point (x, y).
    const auto areaUpTo = [](double x, double y) { return std::atan2(x * y, std::sqrt(x * x + y * y + 1)); };
    const int side = surroundings.Width();
    const double half = 1.0 / side;
    std::array<glm::dvec3, 9> sums{};
    double seen = 0;
    for (int row = 0; row < side; ++row)
        for (int column = 0; column < side; ++column) {
            // Middle of the pixel, from -1 to 1, with v pointing up: two pixels per side give -0.5
            // and 0.5.
            const double u = 2 * (column + 0.5) / side - 1, v = 1 - 2 * (row + 0.5) / side;
            const Vector3d directions[] = {{1, v, -u}, {-1, v, u}, {u, 1, -v}, {u, -1, v}, {u, v, 1}, {-u, v, -1}};
            // Four rectangles from the middle, added and subtracted, leave just this pixel. By
            // symmetry the area holds for all six faces.
            const double area = areaUpTo(u - half, v - half) - areaUpTo(u - half, v + half)
                - areaUpTo(u + half, v - half) + areaUpTo(u + half, v + half);
            for (int face = 0; face < 6; ++face) {
                const uint8_t* pixel = surroundings.Face(face).At(column, row);
                const glm::dvec3 color = glm::dvec3(pixel[0], pixel[1], pixel[2]) / 255.0;
                const SHWeights weights = ProjectDirection(normalize(directions[face]));
                for (size_t i = 0; i < sums.size(); ++i) sums[i] += color * (weights[i] * area);
            }
            seen += 6 * area;
        }
    SHCoefficients light;
    // The areas add up to 4 * PI, so this factor is 1 / PI and cancels the PI in ProjectDirection.
    // An evenly white map thus packs to a constant term of 1.
    for (size_t i = 0; i < sums.size(); ++i) light[i] = Vector3(sums[i] * (4 / seen));
    last = {&surroundings, light};
    return light;
}

double SHSetup::SpotAt(const Vector3& way) const {
    // The fields are full opening angles, hence 360 instead of 180: 30 and 45 degrees become the
    // cosines 0.966 and 0.924, and a cosine of 0.95 gives a strength of 0.62.
    const double inner = std::cos(innerAngle / 360 * std::numbers::pi),
                 outer = std::cos(outerAngle / 360 * std::numbers::pi);
    // Without a wider outer angle there is no soft edge, and the division below could be by zero.
    if (inner <= outer) return 1;
    const double cosine = static_cast<double>(dot(Normalized(way), -point0->Forward()));
    return std::clamp((cosine - outer) / (inner - outer), 0.0, 1.0);
}

SHWeights SHSetup::Project() const {
    // Without `point0` the lamp sits on the model itself; without `point1` a line has no length
    // and counts as a point.
    const Vector3 own = Object().Position(), from = point0 ? point0->Position() : own;
    LightSource light{FxLightType::POINT, falloffType, from, point1 ? point1->Position() : from, radius, lightRange};
    double strength = lightIntensity;
    switch (lightType) {
        case LightType::UNKNOWN:
        case LightType::CUBEMAP: return {};
        case LightType::AMBIENT: return {lightIntensity * ProjectAmbient()[0]};
        case LightType::DIRECTIONAL:
            light.Type = FxLightType::DIRECTIONAL;
            light.Position = point0 ? -point0->Forward() : AXIS_Z;
            break;
        case LightType::POINT: break;
        case LightType::SPOT:
            // SpotAt needs `point0` and a way that has a direction, so both are checked first.
            if (point0 && from != own) strength *= SpotAt(from - own);
            break;
        case LightType::SPHERE: light.Type = FxLightType::SPHERE; break;
        case LightType::LINE: light.Type = FxLightType::LINE; break;
    }
    SHWeights weights = ProjectLight(light, own);
    for (double& weight : weights) weight *= strength;
    return weights;
}

void SHSetup::OnFrame() {
    auto* renderer = Object().Get<MeshRenderer>();
    const Ref<Material> material = renderer ? renderer->OwnMaterial() : nullptr;
    if (!material) return;
    // The path is remembered even if loading fails, so a bad path is tried once and leaves the
    // model black.
    if (lightType == LightType::CUBEMAP && std::exchange(mLastCubemap, cubemap) != cubemap) {
        const Ref<ZelObject> found = DataManager::Inst().LoadFromResourcesImmediately(cubemap);
        const auto* surroundings = dynamic_cast<const CubeMap*>(found.Get());
        mSurroundings = surroundings ? ProjectCubeMap(*surroundings) : SHCoefficients{};
    }
    SHCoefficients light = mSurroundings;
    if (lightType != LightType::CUBEMAP) {
        const SHWeights weights = Project();
        for (size_t i = 0; i < light.size(); ++i) light[i] = GammaToLinear(lightColor) * static_cast<float>(weights[i]);
    }

    static const Property NAMES[] = {"cAr", "cAg", "cAb", "cBr", "cBg", "cBb", "cC"};
    std::array<Vector4, 7> vectors;
    SHPacking::Lower(light, std::span<Vector4, 3>(vectors.data(), 3));
    SHPacking::Higher(light, std::span<Vector4, 4>(vectors.data() + 3, 4));
    // The light depends on "3 * z * z - 1", but shaders only multiply by "z * z". So the 3 and the -1 are put into the
    // vectors here.
    for (size_t c = 0; c < 3; ++c) {
        // Must happen before z is tripled, or three times the right amount would be subtracted.
        vectors[c].w -= vectors[c + 3].z;
        vectors[c + 3].z *= 3;
    }
    for (size_t i = 0; i < vectors.size(); ++i) material->Set(NAMES[i], vectors[i]);
}

}  // namespace qd
