/*
 * Checks lights from the formula up to the material. ProjectLight is compared with a sum over many
 * points of the light, ProjectCubeMap with skies whose result is known, and FxLight with
 * intensities worked out by hand. The last two tests drive FxLighting frame by frame: models are
 * handed in again before each Update, which writes the light into their materials, where the tests
 * read it back. Owner plays the object that carries a light, and Slab the model that receives it.
 */
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Fx/FxLighting.h"
#include "Lib/Engine/Graphics/Fx/SHSetup.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Texture.h"
#include <gtest/gtest.h>
#include <numbers>

namespace qd {
namespace {

// The exact light of a body, computed from many points on it: the mean of their directions, weakened by the mean
// distance.
struct Sum {
    // The share is the part of the light that one point stands for, so the shares of all its
    // points add up to 1. Points out of range add nothing, and Reached tells how much of the light
    // was left.
    void Add(const LightSource& light, const Vector3d& from, const Vector3d& to, double share) {
        const double distance = length(from - to);
        if (distance >= light.Range) return;
        const SHWeights weights = ProjectDirection((from - to) / distance);
        for (size_t i = 0; i < weights.size(); ++i) Directions[i] += weights[i] * share;
        Falloff += PointFalloff(light.Falloff, distance, light.Range) * share;
        Reached += share;
    }

    // This is the mean direction (Directions / Reached) times the mean falloff (Falloff / Reached)
    // times the part in range (Reached), which leaves one division. If half of the points reach
    // with a falloff of 0.4 and a mean direction d, the result is 0.5 * d * 0.2 / 0.5 = 0.2 * d. A
    // light that doesn't reach at all gives 0 instead of 0 / 0.
    double At(size_t i) const { return Reached > 0 ? Directions[i] * Falloff / Reached : 0; }

    SHWeights Directions{};
    double Falloff = 0, Reached = 0;
};

// The light asks its owner through the interface, so a test moves, hides or ends a light by
// changing these fields between two updates.
struct Owner : ZelObject, IFxLightObject {
    Vector3 GetLightPosition() const override { return Position; }

    bool IsLightFinished() const override { return IsFinished; }

    bool IsLightVisible() const override { return IsVisible; }

    Vector3 Position{0, 0, 5};
    bool IsFinished = false, IsVisible = true;
};

struct ParamsHolder : ZelObject {
    FxLightParams Params;
};

// The params are a member of the holder, so the returned reference has to keep the whole holder
// alive after the local one is gone.
Ref<const FxLightParams> Params(std::vector<FxLightComponentParams> components) {
    auto holder = New<ParamsHolder>();
    holder->Params.Components = std::move(components);
    return PartOf(*holder, holder->Params);
}

// A flat box of 20 x 10 units around (0, 0).
struct Slab : GfxDisplay3D {
    void SetTransform(const Vector3&, const Vector3&, const Quaternion&) override {}

    Box GetWorldBox() const override { return {{0, 0, 0}, {10, 5, 1}, {1, 0, 0, 0}}; }

    Bounds GetWorldBound() const override { return {{0, 0, 0}, {10, 5, 1}}; }

    float GetTopZ(const Vector2&) const override { return -1; }

    // Only the distance along x counts, and each zone gets the same one: a point at x = 30 is 30 -
    // 10 = 20 away, a point above the slab 0. The return value tells how many of the four results
    // were written.
    int GetPointDistanceZone(const Vector3& point, LightZones zones, std::span<float, 4> results) const override {
        int count = 2;
        if (zones == LightZones::WHOLE) count = 1;
        if (zones == LightZones::QUARTERS) count = 4;
        for (int i = 0; i < count; ++i) results[static_cast<size_t>(i)] = std::max(std::abs(point.x) - 10, 0.0f);
        return count;
    }
};

}  // namespace

TEST(SphericalHarmonics, MatchTheSumOfManyPointsOfALight) {
    constexpr FxLightFalloffType FALLOFFS[] = {FxLightFalloffType::NONE, FxLightFalloffType::LINEAR,
        FxLightFalloffType::QUADRATIC, FxLightFalloffType::INVERSE_SQUARED_WINDOWED,
        FxLightFalloffType::INVERSE_SQUARED_ENGINE, FxLightFalloffType::INVERSE_SQUARED_ENGINE_NO_RANGE};
    // The fixed seed repeats the same lights in each run, so a failure can be reproduced by the
    // falloff and the index in its message.
    Random random(3);
    const auto any = [&](float size) { return static_cast<double>(random.Range(-size, size)); };
    for (FxLightFalloffType falloff : FALLOFFS)
        for (int i = 0; i < 60; ++i) {
            const bool isSphere = i % 3 == 0;
            // this combination has a formula of its own
            if (isSphere && falloff == FxLightFalloffType::LINEAR) continue;
            // The radius lies between 0.5 and 5.5 and the range between 3 and 13, while places
            // vary by 8 units. So some points are inside a sphere, and some lights reach only in
            // part or not at all.
            LightSource light{isSphere ? FxLightType::SPHERE : FxLightType::LINE, falloff, {any(8), any(8), any(8)},
                {any(8), any(8), any(8)}, 3 + any(2.5f), 8 + any(5)};
            Vector3d point(any(5), any(5), any(5));
            // Close to the end of a long beam, a division by zero must be avoided.
            if (i % 10 == 1) point = light.Position2 + Vector3d(0.1, 0, 0);
            const SHWeights weights = ProjectLight(light, point);
            Sum sum;
            if (isSphere) {
                constexpr int STEPS = 300;
                for (int j = 0; j < STEPS * STEPS; ++j) {
                    // The integer division j / STEPS picks one of 300 rings, and j % STEPS the
                    // place on it. Rings of equal height cut equal areas from a sphere, so each
                    // point may have the same share. The 0.5 takes the middle of a ring: the first
                    // one is at z = 0.5 * 2 / 300 - 1 = -0.9983.
                    const double z = (j / STEPS + 0.5) * 2 / STEPS - 1,
                                 angle = 2 * std::numbers::pi * (j % STEPS) / STEPS, side = std::sqrt(1 - z * z);
                    sum.Add(light,
                        light.Position + light.Radius * Vector3d(side * std::cos(angle), side * std::sin(angle), z),
                        point, 1.0 / STEPS / STEPS);
                }
            } else {
                // The middles of 20000 equal pieces of the line, so neither end gets a weight of
                // its own.
                constexpr int STEPS = 20000;
                for (int j = 0; j < STEPS; ++j)
                    sum.Add(light, mix(light.Position, light.Position2, (j + 0.5) / STEPS), point, 1.0 / STEPS);
            }
            // The tolerance is 1 % of function 0, the total light, because the other functions may
            // cancel out to nearly 0. The fixed part is for lights that hardly reach the point.
            for (size_t j = 0; j < weights.size(); ++j)
                ASSERT_NEAR(weights[j], sum.At(j), 0.01 * sum.At(0) + 5e-4)
                    << EnumName(light.Type) << " " << EnumName(falloff) << " " << i << " function " << j;
        }
    // The beam is longer than its range of 300, and the point lies only 0.1 beside its end.
    const LightSource beam{
        FxLightType::LINE, FxLightFalloffType::INVERSE_SQUARED_ENGINE, {0, 0, 0}, {400, 0, 0}, 0, 300};
    for (double weight : ProjectLight(beam, {400, 0.1, 0})) EXPECT_TRUE(std::isfinite(weight));
    for (double weight : ProjectLight({FxLightType::SPHERE, {}, {0, 0, 0}, {}, 2, 9}, {2, 0, 0}))
        EXPECT_TRUE(std::isfinite(weight)) << "on its surface";
}

// A sky that is white everywhere has no direction. A lamp on one side has one.
TEST(SphericalHarmonics, ProjectCubeMaps) {
    // The six faces of 8 x 8 pixels lie side by side. The lamp fills the first face, and only its
    // red channel.
    Image white(6 * 8, 8, PixelFormat::RGB), lamp(6 * 8, 8, PixelFormat::RGB);
    std::ranges::fill(white.Pixels, uint8_t{255});
    for (int y = 0; y < 8; ++y)
        for (int x = 0; x < 8; ++x) lamp.At(x, y)[0] = 255;  // on the right side
    const SHCoefficients sky = ProjectCubeMap(*New<CubeMap>(white)), side = ProjectCubeMap(*New<CubeMap>(lamp));
    // Function 0 has the constant value 1 / (2 * sqrt(pi)). Over the whole sphere, an area of 4 *
    // pi, white adds up to 2 * sqrt(pi), about 3.545.
    EXPECT_NEAR(sky[0].x, 2 * std::sqrt(std::numbers::pi), 0.01);
    for (size_t i = 1; i < 9; ++i) EXPECT_NEAR(sky[i].y, 0, 0.01);
    // Function 3 is the one along x and has a negative sign here. The lit face is symmetric around
    // that axis, so function 1 cancels out.
    EXPECT_LT(side[3].x, -0.5f);
    EXPECT_NEAR(side[1].x, 0, 0.01);
    EXPECT_EQ(side[0].y, 0);
}

TEST(FxLight, ChangesItsIntensityByItsComponents) {
    const FxLightComponentParams start{.Name = FxLightComponent::basic_initializer, .intensity = 2, .range = 100};
    const FxLightComponentParams cache{.Name = FxLightComponent::intensity_cache},
        wave{.Name = FxLightComponent::intensity_oscillate, .amplitude = 1, .frequency = 0.5f};
    const FxLightComponentParams fade{.Name = FxLightComponent::intensity_fadeout_end, .end_time = 2},
        cut{.Name = FxLightComponent::intensity_fadeout_end, .start_time = 1, .end_time = 1};

    // Intensities after steps of 0.5 seconds. The wave makes half a turn per second, so its sine
    // is 1, 0, -1, 0. With the cache, each step starts from 2 again: 3, 2, 1, 2. Without it the
    // changes pile up: 2 + 1 = 3, 3 + 0 = 3, 3 - 1 = 2, 2 + 0 = 2. The last row has a fade of no
    // length, which must jump to 0 at its time instead of dividing by 0.
    const struct {
        const char* Name;
        std::vector<FxLightComponentParams> Components;
        std::vector<float> Intensities;
    } ROWS[] = {
        {"waves around its start", {start, cache, wave}, {3, 2, 1, 2}},
        {"adds up without it", {start, wave}, {3, 3, 2, 2}},
        {"fades and ends", {start, cache, fade}, {1.5f, 1, 0.5f, 0}},
        {"ends at once", {start, cut}, {2, 0}},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const auto owner = New<Owner>();
        FxLight light(Params(row.Components), owner.Get());
        for (float expected : row.Intensities) {
            light.Update(0.5f);
            EXPECT_NEAR(light.Intensity(), expected, 0.001);
        }
        // Only the rows that fade to 0 end their light; the waves go on.
        EXPECT_EQ(light.IsFinished(), row.Intensities.back() == 0);
    }
}

TEST(FxLighting, LightsTheNearSideOfAModelMore) {
    GfxQualitySettings::Inst().MaxShaderLod = 1000;
    const auto model = New<Slab>();
    const std::vector<Ref<Material>> materials{New<Material>("TexturedMesh")};
    const auto owner = New<Owner>();
    owner->Position = {30, 0, 0};
    FxLighting lighting;
    // The fourth component of this vector is 0 as long as no light arrives, so it is enough to
    // tell lit from unlit.
    const auto update = [&](GfxDisplay3D::LightZones zones) {
        lighting.AddSHMaterialTarget({.Model = model.Get(), .Materials = materials, .LightZones = zones});
        lighting.Update(0.1f);
        return materials[0]->GetVector("_CombatSHAr").w;
    };
    EXPECT_EQ(update(GfxDisplay3D::LightZones::WHOLE), 0);
    // Even without a light the material is written, and the 1 marks that. The next test counts its
    // ships by it.
    EXPECT_EQ(materials[0]->GetVector("_CombatSHC"), Vector4(0, 0, 0, 1));
    lighting.AddLight(Params({{.Name = FxLightComponent::basic_initializer, .intensity = 1, .range = 100},
                          {.Name = FxLightComponent::position_object}}),
        owner.Get());
    EXPECT_GT(update(GfxDisplay3D::LightZones::SIDES), 0);
    EXPECT_EQ(lighting.LightCount(), 1u);
    owner->IsVisible = false;
    EXPECT_EQ(update(GfxDisplay3D::LightZones::WHOLE), 0);
    owner->IsVisible = true;
    // The slab ends at x = 10, so the light is 111 - 10 = 101 away, just beyond its range of 100.
    owner->Position = {111, 0, 0};
    EXPECT_EQ(update(GfxDisplay3D::LightZones::QUARTERS), 0) << "out of its range";
    // Now the side is 95 away, but the middle 105. Measuring from the middle would leave the slab
    // dark.
    owner->Position = {105, 0, 0};
    EXPECT_GT(update(GfxDisplay3D::LightZones::WHOLE), 0) << "reaches its side, not its middle";
    // A finished light is only dropped by the next update, so one has to run before the count.
    owner->IsFinished = true;
    update(GfxDisplay3D::LightZones::WHOLE);
    EXPECT_EQ(lighting.LightCount(), 0u);
}

TEST(FxLighting, LightsALimitedNumberOfModelsPerFrame) {
    const auto model = New<Slab>();
    // One more than two frames can handle, so that the third frame is needed.
    std::vector<std::vector<Ref<Material>>> ships(FxLighting::MODELS_A_FRAME * 2 + 1);
    for (auto& materials : ships) materials.push_back(New<Material>("TexturedMesh"));
    FxLighting lighting;
    // All ships are handed in each frame. Materials keep what was written earlier, so the count
    // covers the frames so far, not just the last one.
    const auto countLit = [&] {
        for (const auto& materials : ships)
            lighting.AddSHMaterialTarget({.Model = model.Get(), .Materials = materials});
        lighting.Update(0.1f);
        return std::ranges::count_if(
            ships, [](const auto& materials) { return materials[0]->GetVector("_CombatSHC").w == 1; });
    };
    const auto count = static_cast<ptrdiff_t>(ships.size());
    // The count is odd and the division rounds down, which gives exactly MODELS_A_FRAME.
    EXPECT_LE(countLit(), count / 2);
    countLit();
    // This only holds if ships that are still waiting go before those already lit.
    EXPECT_EQ(countLit(), count);
}

}  // namespace qd
