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
    std::vector<Dummy> Turrets;  // the points that turrets turn about: `Corner::Turret` is a place in this list, from 1
    float Length = 10;
};
// How much of the ship is made. DISTANT is for the mesh state "lod", with a quarter of the triangles or less. PLACES is
// enough for a caller that needs only the dummies.
enum class Detail { ALL, DISTANT, PLACES };
// Makes a ship. If a part of the recipe is wrong, it throws a text that names the part. Any thread.
Ship Build(const Json& recipe, const Json& faction, Detail detail = Detail::ALL);
// Returns a glTF binary file with a bone for each turret.
std::string WriteModel(const Ship& ship, const std::string& material);
Json WriteDummies(const Ship& ship);  // the ship's named points, as `VisualParams` reads them

}  // namespace qd::ships
