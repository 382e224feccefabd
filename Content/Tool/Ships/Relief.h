// A ship as a relief: what battles see of it from above, with one picture laid over it. For hulls of some 60 to 100 pixels.
#pragma once
#include "Content/Tool/Ships/Recipe.h"
#include "Content/Tool/Ships/TrimSheet.h"

namespace qd::ships {

// Of a hull with baked light. It has at most 300 vertices, which all look up: its picture knows which way the surface really looks.
Ship MakeRelief(const Ship& hull);

struct ReliefPicture {
    static constexpr int SIDE = 192;
    std::vector<uint8_t> Color, Detail;                 // as in `Sheet`
};
// `lit` is a simpler hull with baked light: its shades are painted, too.
ReliefPicture PaintRelief(const Ship& hull, const Ship& lit, const Sheet& sheet);

}  // namespace qd::ships
