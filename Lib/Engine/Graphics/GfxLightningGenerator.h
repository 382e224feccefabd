#pragma once
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Platform/Base/Random.h"

namespace qd {

// Draws bolts from (0, 0) to (0, 1) that jump sideways and branch, by halving a straight line again and again.
class GfxLightningGenerator {
public:
    struct Point {
        Vector2 Position;
        Vector2 Normal;       // to one side, of length 1
        float Parameter = 0;  // from 0 at the root to 1 at the tip
        Vector2 Side{0};      // half of the width there
    };
    using String = std::vector<Point>;  // the bolt itself, or a branch, which becomes thinner
    using Bolt = std::vector<String>;

    static Bolt Generate(const LightningGeneratorParams& params, Random& random);
    static const std::vector<Bolt>& Prepared();  // the bolts that all lightning shows, made at the first use
};

}  // namespace qd
