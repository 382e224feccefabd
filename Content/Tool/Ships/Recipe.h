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
    std::vector<Dummy> Turrets;                         // what each turns about: corners name them, from 1
    float Length = 10;
};
enum class Detail { ALL, DISTANT, PLACES };  // distant: for the mesh state "lod", a quarter of the triangles or less; places: only the dummies are right
// Throws a text that names the part which is wrong. Any thread.
Ship Build(const Json& recipe, const Json& faction, Detail detail = Detail::ALL);
std::string WriteModel(const Ship& ship, const std::string& material);      // a glTF binary file with a bone for each turret
Json WriteDummies(const Ship& ship);                    // as `VisualParams` reads them

}  // namespace qd::ships
