// The finished shape of a loft, on which its skin and its plates lie.
#pragma once
#include "Content/Tool/Ships/Parts.h"

namespace qd::ships {

struct Ring {
    float At;  // the ring's place along the loft
    std::vector<Vector3> Points;
};

// Neighbouring sides of the rings that take their texture together, such as the top.
struct Band {
    std::string Name;
    int First, Last;
    bool IsPort;  // its texture runs the other way, so that both sides look the same

    float ShareOf(int side) const {
        const float share = static_cast<float>(side - First) / static_cast<float>(Last - First);
        return IsPort ? 1 - share : share;
    }
};

struct Shell {
    std::vector<Ring> Rings;
    std::vector<Band> Bands = {};
    Loft::Way Along = Loft::Way::Y;

    Vector3 Middle(float at) const;
    Vector3 Surface(const Band& band, float at, float across) const;  // a point of the skin; `across` is from 0 to 1

private:
    // Returns the ring before a place, and how far the place lies on the way to the next ring.
    std::pair<size_t, float> Find(float at) const;
};

void AddPlates(const PlateRow& plates, const Shell& shell, const Look& look, Part& part);

}  // namespace qd::ships
