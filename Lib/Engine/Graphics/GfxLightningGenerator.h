#pragma once
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Platform/Base/Random.h"

namespace qd {

// Creates random bolts of lightning from (0, 0) to (0, 1), with branches. A straight line is divided repeatedly, and
// the new points are moved sideways.
class GfxLightningGenerator {
public:
    struct Point {
        Vector2 Position;
        Vector2 Normal;       // at a right angle to the line, with the length 1
        float Parameter = 0;  // 0 at the beginning of the bolt, 1 at its end
        Vector2 Side{0};      // from the middle of the line to its edge
    };
    using String = std::vector<Point>;  // a line of points: the bolt itself or a branch
    using Bolt = std::vector<String>;

    static Bolt Generate(const LightningGeneratorParams& params, Random& random);
    // The bolts that are used for all lightning. The first call creates them.
    static const std::vector<Bolt>& Prepared();
};

}  // namespace qd
