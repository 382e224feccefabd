// The parts that a ship's recipe can have, with all their values, and the functions that make their shapes.
#pragma once
#include "Content/Tool/Ships/Mesh.h"
#include "Platform/Base/JsonForward.h"
#include <map>

namespace qd::ships {

// The names of the paints of a part. Each faction has its own colours for them.
struct Coat {
    std::string Paint = "hull";
    std::string Root = {};  // the paint at the part's beginning; empty: the same as `Paint`
};

struct Look {
    enum class Kind { PLATES, FLOW, GROWN };
    Kind Style = Kind::PLATES;
    std::map<std::string, Vector3> Paints;
    float Length = 10;   // the ship's length
    bool IsFar = false;  // whether the ship is only seen from far away, and so gets few faces
    uint32_t Seed = 0;   // the start value of the random numbers for the part that is being made

    const Vector3& PaintOf(const std::string& name) const;
    Patch Cover(const Coat& coat, const std::string& strip) const;
    Patch Edge(const Coat& coat) const;
};

// ---- Lofts: surfaces over several cross-sections, for hulls, wings, fins and claws ----

struct Section {
    Vector3 Middle;
    float Width, Height;
    float At = 0;  // the section's position along the body to which it belongs
};

// A row of raised plates along a loft (a body spanned over several cross-sections), on the sides that `On` names.
// `From` and `To` say where the row begins and ends, as shares of the loft's length. `Across` says where the plates
// begin and end, as shares of the side's width.
struct PlateRow {
    std::string On = "top", Only = {};  // `Only` can be "port" or "starboard", for plates on one side of the ship
    int Count = 1;
    float Chance = 1;
    float From = 0.05f, To = 0.95f;
    Vector2 Across{0.06f, 0.94f};
    float Gap = 0.012f, Raise = 0.006f;  // `Gap`, `Raise`, `Slant` and `Chevron` are shares of the ship's length
    float Slant = 0, Chevron = 0;        // `Slant` pushes the plate's upper edge forward, `Chevron` its middle
    std::string Strip = "hull";
    Coat Skin = {};
};

struct Loft {
    enum class Way { X, Y, PATH };
    Way Along = Way::Y;
    std::vector<Section> Sections = {};
    int Smooth = 1;  // steps from one section to the next
    // The flat top and bottom of an angular loft are narrower than the loft: `Top` and `Bottom` are shares of its
    // width. Its upright sides reach from `Belly` to `Shoulder`, which are shares of half its height.
    float Top = 0.6f, Bottom = 0.6f, Shoulder = 0.3f, Belly = -0.3f;
    int Sides = 16;      // how many sides the cross-section of a round loft has
    float Power = 2.3f;  // the shape of a round loft: 2 is an ellipse, more is closer to a box
    float Flare = 0;     // how much wider each segment is at its rear end; 0.1: by a tenth
    bool Glows = false;  // light shines between its segments
    std::string Strip = "hull", Front = "fine";
    // for single sides of the loft, by their names: "top", "slope", "side" …
    std::map<std::string, std::string> Strips, Paints;
    Coat Skin = {};
    std::vector<PlateRow> Plates = {};
};

Part MakeLoft(const Loft& loft, const Look& look);

// ---- Simple shapes. The bottom of boxes and lathes lies at their position ----

struct Box {
    Vector3 Size;
    Vector2 Taper{1}, Shift{0};  // the size of the top compared with the bottom, and how far the top is moved
    float Bevel = 0;
    bool HasCorners = true;  // whether the corners of a large box are cut off
    std::string Side = "hull", Top = "hull";
    Coat Skin = {};
};

// A round shape about the z axis, as made on a lathe.
struct Lathe {
    std::vector<Vector2> Points = {};  // the outline from bottom to top; x is the radius, y the height
    int Sides = 12;
    Vector2 Squash{1};
    std::string Strip = "fine", Cap = "fine";
    // The strip of texture for each part of the outline, from one point to the next. Where none is given, `Strip` is
    // used.
    std::vector<std::string> Strips = {};
    Coat Skin = {};
};

// A box with a lit room that opens towards the bow.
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
    std::string Slot = "LB";  // the kind of weapon that fits here
    Coat Skin = {};
};

// Small things that are spread over flat parts of the hull.
struct Greebles {
    int Count;
    Vector2 X, Y;                // the area's limits along the ship's x and y axes
    Vector2 Size{0.02f, 0.06f};  // the smallest and the largest, as parts of the ship's length
};

struct Placement {
    Vector3 At{0};
    bool IsOnHull = false;  // whether the part is placed on the hull's surface; the height in `At` isn't used then
    // how deep the part sinks into the hull; 0.1 is a hundredth of the ship's length
    float Sink = 0.01f;
    Vector3 Turn{0};  // degrees
    int Copies = 1;
    Vector3 Step{0};  // from one copy to the next
    bool IsMirrored = false;
};

// ---- Reading the parts of a recipe. Mistakes throw an exception ----

Look ReadLook(const Json& faction);
Placement ReadStand(const Json& json);
Loft ReadLoft(const Json& json);
Box ReadBox(const Json& json, const Look& look);
Lathe ReadLathe(const Json& json);
Hangar ReadHangar(const Json& json);
Engine ReadEngine(const Json& json);
Turret ReadTurret(const Json& json);
Greebles ReadGreebles(const Json& json);

}  // namespace qd::ships
