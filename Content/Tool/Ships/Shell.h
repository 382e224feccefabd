// A loft is a body whose surface is spanned over several cross-sections, such as a hull or a wing. A shell describes
// this surface by many rings of points. The faces and the plates of the loft are made from it.
#pragma once
#include "Content/Tool/Ships/Parts.h"

namespace qd::ships {

struct Ring {
    float At;
    std::vector<Vector3> Points;
};

// Several sides of a loft, next to each other, that share one piece of texture. Together they are the top of the ship,
// for example.
struct SideGroup {
    std::string Name;
    int First, Last;
    bool IsPort;  // the texture on the port side is reversed, so that both sides look the same

    float ShareOf(int side) const {
        const float share = static_cast<float>(side - First) / static_cast<float>(Last - First);
        return IsPort ? 1 - share : share;
    }
};

struct Shell {
    std::vector<Ring> Rings;
    std::vector<SideGroup> SideGroups = {};
    Loft::Way Along = Loft::Way::Y;

    Vector3 Middle(float at) const;
    // returns a point of the surface; `across` is from 0 to 1
    Vector3 Surface(const SideGroup& group, float at, float across) const;

private:
    // Returns the last ring before a position, and where the position lies between that ring and the next one, from 0
    // to 1.
    std::pair<size_t, float> Find(float at) const;
};

void AddPlates(const PlateRow& plates, const Shell& shell, const Look& look, Part& part);

}  // namespace qd::ships
