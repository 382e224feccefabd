// The parts that a ship's recipe can have, with all their values, and the functions that make their shapes.
#pragma once
#include "Content/Tool/Ships/Mesh.h"
#include "Platform/Base/JsonForward.h"
#include <map>

namespace qd::ships {

// What a part is painted with: names of its faction's paints.
struct Coat {
    std::string Paint = "hull";
    std::string Root = {};  // the paint at its beginning; empty: the same as `Paint`
};

// How the parts of a ship look.
struct Look {
    enum class Kind { PLATES, FLOW, GROWN };
    Kind Style = Kind::PLATES;
    std::map<std::string, Vector3> Paints;
    float Length = 10;   // the ship's length
    bool IsFar = false;  // whether it is made to be seen from far away, with few faces
    uint32_t Seed = 0;   // start value for the random numbers of the part that is being made

    const Vector3& PaintOf(const std::string& name) const;
    Patch Cover(const Coat& coat, const std::string& strip) const;
    Patch Edge(const Coat& coat) const;
};

// ---- Lofts: hulls, wings, fins, claws. A skin over sections ----

struct Section {
    Vector3 Middle;
    float Width, Height;
    float At = 0;  // its place along the loft
};

// Raised plates on some sides of a loft. From, To and Across are shares of its sides.
struct PlateRow {
    std::string On = "top", Only = {};  // `Only`: on one side of the ship alone, "port" or "starboard"
    int Count = 1;
    float Chance = 1;  // the probability that each plate is there
    float From = 0.05f, To = 0.95f;
    Vector2 Across{0.06f, 0.94f};
    float Gap = 0.012f, Raise = 0.006f;  // as parts of the ship's length, like the next two
    float Slant = 0, Chevron = 0;  // how far forward the plate's upper edge (`Slant`) or its middle (`Chevron`) lies
    std::string Strip = "hull";
    Coat Skin = {};
};

struct Loft {
    enum class Way { X, Y, PATH };
    Way Along = Way::Y;
    std::vector<Section> Sections = {};
    int Smooth = 1;                                                   // steps from one section to the next
    float Top = 0.6f, Bottom = 0.6f, Shoulder = 0.3f, Belly = -0.3f;  // where a block has its corners
    int Sides = 16;                                                   // how many sides a round loft has
    float Power = 2.3f;                                               // 2: an ellipse; more: nearly a box
    float Flare = 0;     // how much wider each segment is at its beginning; 0.1: by a tenth
    bool Glows = false;  // light shines between its segments
    std::string Strip = "hull", Front = "fine";
    std::map<std::string, std::string> Strips, Paints;  // for single sides, by their names: "top", "slope", "side" …
    Coat Skin = {};
    std::vector<PlateRow> Plates = {};
};

Part MakeLoft(const Loft& loft, const Look& look);

// ---- Simple shapes. Boxes and lathes stand on their place ----

struct Box {
    Vector3 Size;
    Vector2 Taper{1}, Shift{0};  // the top's size compared with the bottom's, and how far the top is moved
    float Bevel = 0;
    bool HasCorners = true;  // a large box has its corners cut off
    std::string Side = "hull", Top = "hull";
    Coat Skin = {};
};

// A round shape about the z axis, as made on a lathe.
struct Lathe {
    std::vector<Vector2> Points = {};  // the outline from bottom to top: radius and height
    int Sides = 12;
    Vector2 Squash{1};
    std::string Strip = "fine", Cap = "fine";
    std::vector<std::string> Strips = {};  // a strip for each pair of neighbouring points; `Strip` where none is given
    Coat Skin = {};
};

// A box with a lit room in its bow-side face.
struct Hangar {
    Vector3 Size;  // width, height, length
    Coat Skin = {};
};

Part MakeBox(const Box& box, const Look& look);
Part MakeLathe(const Lathe& lathe, const Look& look);
Part MakeHangar(const Hangar& hangar, const Look& look);

// ---- Parts made of several shapes ----

struct Engine {
    float Radius, Length;
    Coat Skin = {};
};

struct Turret {
    float Size;
    int Barrels = 2;
    std::string Slot = "LB";  // the kind of weapon that it can bear
    Coat Skin = {};
};

// Small things strewn over flat places.
struct Greebles {
    int Count;
    Vector2 X, Y;                // the area's limits along the ship's x and y axes
    Vector2 Size{0.02f, 0.06f};  // the smallest and the largest, as parts of the ship's length
};

// Where a part is placed, and how many copies of it.
struct Stand {
    Vector3 At{0};
    bool IsOnHull = false;  // places it on the hull's surface, whatever height `At` says
    float Sink = 0.01f;     // how deep it sinks into the hull of a ship with the length 10
    Vector3 Turn{0};        // degrees
    int Copies = 1;
    Vector3 Step{0};  // the distance from one copy to the next
    bool IsMirrored = false;
};

// ---- Reading the parts of a recipe. Mistakes throw ----

Look ReadLook(const Json& faction);
Stand ReadStand(const Json& json);
Loft ReadLoft(const Json& json);
Box ReadBox(const Json& json, const Look& look);
Lathe ReadLathe(const Json& json);
Hangar ReadHangar(const Json& json);
Engine ReadEngine(const Json& json);
Turret ReadTurret(const Json& json);
Greebles ReadGreebles(const Json& json);

}  // namespace qd::ships
