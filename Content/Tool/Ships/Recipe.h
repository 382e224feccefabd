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
    std::vector<Dummy> Turrets;  // what each turns about: corners name them, from 1
    float Length = 10;
};
// DISTANT is for the mesh state "lod", a quarter of the triangles or less; with PLACES only the dummies are right.
enum class Detail { ALL, DISTANT, PLACES };
// Throws a text that names the part which is wrong. Any thread.
Ship Build(const Json& recipe, const Json& faction, Detail detail = Detail::ALL);
// a glTF binary file with a bone for each turret
std::string WriteModel(const Ship& ship, const std::string& material);
Json WriteDummies(const Ship& ship);  // as `VisualParams` reads them

}  // namespace qd::ships
