#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Math/Shapes.h"
#include <span>
#include <vector>

namespace qd {

// Finds the lines by which power goes from module to module of a base.
namespace PowerGrid {
enum class Role { CONSUMER, SOURCE, CENTRE };  // the centre, an outpost, is a source, too
struct Module {
    Rect Area;  // in cells
    Role Is = Role::CONSUMER;
};
// Where a line is drawn, from the module that gives power to the one that takes it. Each half may lie behind the
// buildings.
struct Line {
    Vector2 Start, End;
    bool IsStartHidden = false, IsEndHidden = false;
};
constexpr int POWERED_DISTANCE = 2;  // in cells; the server may tell another distance

// Each module is joined to those that have power already, over as few cells as possible. Modules that touch need no
// line. An obstacle (the middle of its cell) in the way hides the line, but power still passes.
std::vector<Line> FindLines(
    std::span<const Module> modules, std::span<const Vector2> obstacles, int poweredDistance, const IsoCartXForms& iso);
int StepsBetween(const Rect& one, const Rect& other);  // 1: they lie side by side
// The cells on which a building would have power.
std::vector<Vector2> FindPoweredCells(std::span<const Module> modules, int gridSize, int poweredDistance);
}  // namespace PowerGrid

}  // namespace qd
