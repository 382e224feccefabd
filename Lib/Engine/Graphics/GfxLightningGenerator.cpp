/*
 * Builds a bolt by moving midpoints: string 0 is the bolt itself, and the strings after it are
 * branches. Generate begins with one straight segment and sends each string through Subdivide once
 * per level, while Subdivide may append new branches to the same bolt. Widths are set last, since
 * they depend on the final normals and parameters.
 */
#include "Lib/Engine/Graphics/GfxLightningGenerator.h"

namespace qd {

using Point = GfxLightningGenerator::Point;
using String = GfxLightningGenerator::String;
using Bolt = GfxLightningGenerator::Bolt;

static Vector2 NormalOf(const Vector2& way) { return Normalized(Vector2(way.y, -way.x)); }

// The end gets parameter 1 whatever the length, so even a short branch runs up to 1 at its tip.
static String Line(const Vector2& from, const Vector2& to, float parameter) {
    const Vector2 normal = NormalOf(to - from);
    return {{from, normal, parameter}, {to, normal, 1}};
}

// How far points at this height of the bolt may be moved sideways.
static float SpreadAt(float height, const LightningGeneratorParams& params) {
    // Rises from 0 to MidSpread at height 0.5, then goes linearly to EndSpread at 1. A height of
    // 0.75 gives 1.5 here, halfway between the two. Points can be moved past the ends, hence the
    // clamp.
    const float part = std::clamp(height, 0.0f, 1.0f) * 2;
    return part < 1 ? params.MidSpread * part : params.MidSpread + (params.EndSpread - params.MidSpread) * (part - 1);
}

// Keeps the old points and adds a middle to each segment that is long enough, so the ends of a
// string stay where they are.
static String Subdivide(const String& string, Bolt& bolt, const LightningGeneratorParams& params, Random& random) {
    String finer{string.front()};
    for (size_t i = 1; i < string.size(); ++i) {
        const Point &start = string[i - 1], &end = string[i];
        const float size = distance(start.Position, end.Position);
        if (size > params.MinSegmentLength) {
            Point middle{(start.Position + end.Position) * 0.5f, {}, (start.Parameter + end.Parameter) / 2};
            const float spread = SpreadAt(middle.Position.y, params);
            // The shift is in proportion to the segment, so finer levels add smaller bends: size
            // 0.5 and spread 0.4 move x by at most 0.1.
            middle.Position.x += (random.Unit() - 0.5f) * size * spread;
            middle.Position.y += (random.Unit() - 0.5f) * size * 0.3f;
            middle.Normal = Normalized(
                NormalOf(middle.Position - start.Position) + NormalOf(end.Position - middle.Position));
            if (random.Unit() < params.SplitProbability) {
                const float side = random.Unit() < 0.5f ? -0.4f : 0.4f;
                const Vector2 way = Normalized(Normalized(middle.Position - start.Position) + middle.Normal * side);
                String branch = Line(
                    middle.Position, middle.Position + way * (0.1f * random.Unit()), middle.Parameter * 0.1f);
                branch.front().Normal = middle.Normal;
                bolt.push_back(std::move(branch));
            }
            finer.push_back(middle);
        }
        finer.push_back(end);
    }
    return finer;
}

Bolt GfxLightningGenerator::Generate(const LightningGeneratorParams& params, Random& random) {
    Bolt bolt{Line({0, 0}, {0, 1}, 0)};
    for (int level = 0; level < params.SubdivideLevel; ++level)
        for (size_t i = 0; i < bolt.size(); ++i) {  // by index, since branches are added meanwhile
            // moved to a variable, since the list moves its elements when it grows
            const String coarse = std::move(bolt[i]);
            // Branches that are appended here lie behind index i, so the same level still reaches
            // and divides them.
            String finer = Subdivide(coarse, bolt, params, random);
            bolt[i] = std::move(finer);
        }
    for (size_t i = 0; i < bolt.size(); ++i)
        for (Point& point : bolt[i]) {
            // The bolt keeps its full width. A branch narrows towards its tip: parameter 0.7 gives
            // 0.3, and 0.9 gives the minimum of 0.2.
            const float thinner = i == 0 ? 1 : std::max(1 - point.Parameter, 0.2f);
            point.Side = point.Normal * (params.Width * thinner);
        }
    // A branch begins with a width of 0.
    for (size_t i = 1; i < bolt.size(); ++i) bolt[i].front().Side = Vector2(0);
    return bolt;
}

const std::vector<Bolt>& GfxLightningGenerator::Prepared() {
    static const std::vector<Bolt> bolts = [] {
        const LightningGeneratorParams params;
        std::vector<Bolt> made;
        for (int i = 0; i < params.Variations; ++i) made.push_back(Generate(params, Random::Shared()));
        return made;
    }();
    return bolts;
}

}  // namespace qd
