#pragma once
#include "Content/Tool/Ships/Mesh.h"
#include "Platform/Base/Json.h"

namespace qd::ships {

struct Dummy {
    std::string Name;
    Vector3 Position;
    float Radius;
};
struct Ship {
    Corners Hull;
    std::vector<Dummy> Dummies;
    // The points about which turrets turn. `Corner::Turret` is a position in this list, counted from 1.
    std::vector<Dummy> Turrets;
    float Length = 10;
};
// `DISTANT` makes a model for far away, with at most a quarter of the triangles. `PLACES` makes no model, but only the
// points that have names, such as the places of guns.
enum class Detail { ALL, DISTANT, PLACES };
// Any thread may call this. If the recipe has a mistake, this function throws an exception that names the wrong part.
Ship Build(const Json& recipe, const Json& faction, Detail detail = Detail::ALL);
// Returns a glTF binary file with a bone for each turret.
std::string WriteModel(const Ship& ship, const std::string& material);
Json WriteDummies(const Ship& ship);  // returns the ship's named points in the form in which `VisualParams` reads them

}  // namespace qd::ships
