#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Math/Shapes.h"
#include <span>
#include <vector>

namespace qd {

// Finds the lines that carry power between the modules of a base.
namespace PowerGrid {
enum class Role { CONSUMER, SOURCE, CENTRE };  // `CENTRE` is the base's bridge, which is also a source
struct Module {
    Rect Area;  // in cells
    Role Is = Role::CONSUMER;
};
// The position of a power line, from the module that gives power to the module that gets it. Each half of the line may
// be behind buildings.
struct Line {
    Vector2 Start, End;
    bool IsStartHidden = false, IsEndHidden = false;
};
constexpr int POWERED_DISTANCE = 2;  // in cells; the server may send another distance

// Connects each module to modules that have power already, over as few cells as possible. If one of the `obstacles` is
// in the way, the line isn't drawn, but the module still gets power. `obstacles` are the middles of cells.
std::vector<Line> FindLines(
    std::span<const Module> modules, std::span<const Vector2> obstacles, int poweredDistance, const IsoCartXForms& iso);
// the distance along the rows and columns of the grid, in cells; 1 if the two areas touch
int StepsBetween(const Rect& one, const Rect& other);
// The cells on which a building would have power.
std::vector<Vector2> FindPoweredCells(std::span<const Module> modules, int gridSize, int poweredDistance);
}  // namespace PowerGrid

}  // namespace qd
