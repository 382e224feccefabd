#pragma once
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Platform/Base/Random.h"

namespace qd {

// Makes random bolts from (0, 0) to (0, 1), with branches. It repeatedly halves a straight line and moves the new
// points sideways.
class GfxLightningGenerator {
public:
    struct Point {
        Vector2 Position;
        Vector2 Normal;       // points to one side, with the length 1
        float Parameter = 0;  // from 0 at the root to 1 at the tip
        Vector2 Side{0};      // half of the width at this point, as a vector
    };
    using String = std::vector<Point>;  // the bolt itself, or one of its branches, which become thinner
    using Bolt = std::vector<String>;

    static Bolt Generate(const LightningGeneratorParams& params, Random& random);
    static const std::vector<Bolt>& Prepared();  // the bolts that all lightning shows; they are made at the first call
};

}  // namespace qd
