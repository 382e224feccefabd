// Makes shields over buildings: half a globe over a circle on the ground, tilted as the game's view shows it.
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Ships/Recipe.h"
#include <numbers>

namespace qd {

// Makes a dome from a recipe such as {"rings": 10, "sectors": 40, "height": 0.8}. The dome stands on a circle with the
// radius 1. It is brightest where it is seen from the side.
std::string MakeDome(const ContentJob::Sources& sources, std::string& problem) {
    // The dome is seen from 45 degrees above the ground; y goes down the picture.
    constexpr float TILT = 0.70710678f;
    Json recipe;
    if (!ParseJson(sources.begin()->second, recipe, &problem)) return {};
    const int rings = recipe.value("rings", 10), sectors = recipe.value("sectors", 40);
    const float height = recipe.value("height", 0.8f);
    const auto at = [&](int ring, int sector) {
        const float up = static_cast<float>(ring) / static_cast<float>(rings),
                    round = static_cast<float>(sector) / static_cast<float>(sectors);
        const float rise = up * std::numbers::pi_v<float> / 2, angle = round * 2 * std::numbers::pi_v<float>;
        // On the ground y leads to the viewer, and z up.
        const Vector3 ground(
            std::cos(rise) * std::cos(angle), std::cos(rise) * std::sin(angle), std::sin(rise) * height);
        const Vector3 outward = normalize(ground / Vector3(1, 1, height * height)), viewer(0, TILT, TILT);
        const float facing = dot(outward, viewer),
                    light = facing < 0 ? 0.12f : 0.1f + 0.75f * std::pow(1 - facing, 1.6f);
        ships::Corner corner{.Position = {ground.x, -(ground.y - ground.z) * TILT, 0},
            .Normal = outward,
            .Tangent = {1, 0, 0, 1},
            .Uv = {round * 3, up},
            .Paint = Vector3(light)};
        return corner;
    };
    ships::Ship dome;
    for (int ring = 0; ring < rings; ++ring)
        for (int sector = 0; sector < sectors; ++sector)
            for (const auto& [a, b] : {std::pair(0, 0), {0, 1}, {1, 1}, {0, 0}, {1, 1}, {1, 0}})
                dome.Hull.push_back(at(ring + a, sector + b));
    return ships::WriteModel(dome, "GameAssets/MaterialTemplates/ModuleShield.mat");
}

}  // namespace qd
