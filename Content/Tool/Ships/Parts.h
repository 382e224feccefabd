// What a recipe's parts are, with a name for each value, and the shapes that are made of them.
#pragma once
#include "Content/Tool/Ships/Mesh.h"
#include "Platform/Base/JsonForward.h"
#include <map>

namespace qd::ships {

// What a part is painted with: names of its faction's paints.
struct Coat {
    std::string Paint = "hull";
    std::string Root = {};  // where it begins, when that differs
};

// How the parts of a ship look.
struct Look {
    enum class Kind { PLATES, FLOW, GROWN };
    Kind Style = Kind::PLATES;
    std::map<std::string, Vector3> Paints;
    float Length = 10;   // of the ship
    bool IsFar = false;  // as few faces as will do
    uint32_t Seed = 0;   // of the part that is being made

    const Vector3& PaintOf(const std::string& name) const;
    Patch Cover(const Coat& coat, const std::string& strip) const;
    Patch Edge(const Coat& coat) const;
};

// ---- Lofts: hulls, wings, fins, claws. A skin over sections ----

struct Section {
    Vector3 Middle;
    float Width, Height;
    float At = 0;  // how far along the loft
};

// Raised plates on some sides of a loft. From, To and Across are shares of its sides.
struct PlateRow {
    std::string On = "top", Only = {};  // "port" or "starboard"
    int Count = 1;
    float Chance = 1;  // that one is there
    float From = 0.05f, To = 0.95f;
    Vector2 Across{0.06f, 0.94f};
    float Gap = 0.012f, Raise = 0.006f;  // of the ship's length, as the next
    float Slant = 0, Chevron = 0;        // how far its upper side, or its middle, lies ahead
    std::string Strip = "hull";
    Coat Skin = {};
};

struct Loft {
    enum class Way { X, Y, PATH };
    Way Along = Way::Y;
    std::vector<Section> Sections = {};
    int Smooth = 1;                                                   // steps from one section to the next
    float Top = 0.6f, Bottom = 0.6f, Shoulder = 0.3f, Belly = -0.3f;  // where a block has its corners
    int Sides = 16;                                                   // of a round one
    float Power = 2.3f;                                               // 2: an ellipse; more: nearly a box
    float Flare = 0;                                                  // how far segments stand off, as a share
    bool Glows = false;                                               // between its segments
    std::string Strip = "hull", Front = "fine";
    std::map<std::string, std::string> Strips, Paints;  // of single sides: "top", "slope", "side" …
    Coat Skin = {};
    std::vector<PlateRow> Plates = {};
};

Part MakeLoft(const Loft& loft, const Look& look);

// ---- Simple shapes. They stand on their place ----

struct Box {
    Vector3 Size;
    Vector2 Taper{1}, Shift{0};  // of its top
    float Bevel = 0;
    bool HasCorners = true;  // cut off, if it is large
    std::string Side = "hull", Top = "hull";
    Coat Skin = {};
};

// Turned about the z axis.
struct Lathe {
    std::vector<Vector2> Points = {};  // radius, height
    int Sides = 12;
    Vector2 Squash{1};
    std::string Strip = "fine", Cap = "fine";
    std::vector<std::string> Strips = {};  // from one point to the next; `Strip` where they end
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

// ---- What is put together of them ----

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
    Vector2 X, Y;                // from, to
    Vector2 Size{0.02f, 0.06f};  // of the ship's length
};

// Where a part stands, and how often.
struct Stand {
    Vector3 At{0};
    bool IsOnHull = false;  // its height is that of what lies below
    float Sink = 0.01f;     // into that; of a ship with the length 10
    Vector3 Turn{0};        // degrees
    int Copies = 1;
    Vector3 Step{0};  // from one copy to the next
    bool IsMirrored = false;
};

// ---- Reading. What is wrong throws ----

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
