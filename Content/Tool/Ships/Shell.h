// A loft is a body whose surface is spanned over several cross-sections, such as a hull or a wing. A shell describes
// this surface by many rings of points, from which the faces and the plates are made.
#pragma once
#include "Content/Tool/Ships/Parts.h"

namespace qd::ships {

struct Ring {
    float At;
    std::vector<Vector3> Points;
};

// Neighbouring sides of a loft that share one piece of texture, for example all sides of a ship's top.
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
