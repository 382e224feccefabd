/*
 * Builds a ship from a JSON recipe: a hull of triangles, a list of named points and the pivots of
 * the turrets. The constructor of `Builder` goes through the parts in order, and `Put` appends the
 * mesh of each one to the hull. A part may stand on the hull as it is at that moment, whose height
 * a vertical ray finds, so the order of the parts matters. Hidden triangles are dropped and light
 * is baked only after the last part, and `Build` then moves the ship out.
 */
#include "Content/Tool/Ships/Recipe.h"
#include "Content/Tool/Ships/Parts.h"
#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <numbers>
#include <optional>

namespace qd::ships {

namespace {

constexpr float QUARTER_TURN = std::numbers::pi_v<float> / 2;

struct Place {
    Vector3 At{0};
    glm::quat Turn{1, 0, 0, 0};
    bool IsMirrored = false;  // whether there is a mirrored copy on the ship's other side

    // Both functions use the place's own axes, not the ship's. `Tilted` turns the place about its x axis.
    Place Moved(const Vector3& by) const { return {At + Turn * by, Turn, IsMirrored}; }
    // The tilt is multiplied on the right, so it acts in the place's own axes. It leaves `At`
    // alone: an offset in the untilted axes needs `Moved` first.
    Place Tilted(float angle) const { return {At, Turn * glm::angleAxis(angle, Vector3(1, 0, 0)), IsMirrored}; }
    // The place itself comes first and its mirror image second. The numbers of mirrored turrets
    // rely on this order.
    std::vector<Vector3> Points() const {
        if (!IsMirrored) return {At};
        return {At, {-At.x, At.y, At.z}};
    }
};

// Adds the parts of a ship one after another, since later parts can stand on earlier ones.
class Builder {
public:
    Builder(const Json& recipe, const Json& faction, Detail detail);
    Ship mShip;

private:
    void Add(const Json& json);
    void Add(const Engine& engine, const Place& place);
    void Add(const Turret& turret, const Place& place);
    void Add(const Hangar& hangar, const Place& place);
    void Add(const Greebles& greebles, bool isMirrored);

    struct SurfacePoint {
        float Height;
        Vector3 Normal;
    };
    std::optional<SurfacePoint> FindSurface(float x, float y);  // finds the highest surface of the hull at this point
    Place PlaceOf(const Placement& stand, int copy);
    void Put(Part part, const Place& place, int turret = 0);
    void AddPoint(const std::string& kind, const Vector3& at, float radius);

    // The place for a greeble, which is a small thing on the hull.
    struct Spot {
        Vector3 At, Normal, Size;
        int Kind;
    };
    std::vector<Spot> FindSpots(const Greebles& greebles);
    bool IsFlat(const Spot& spot);
    Part MakeGreeble(const Spot& spot) const;

    Look mLook;
    float mTexels;  // pixels of the texture for each unit of length
    // Finds the surface of the hull at a point. It is made again when `mTreeSize` shows that parts have been added.
    std::unique_ptr<RayTree> mTree;
    size_t mTreeSize = 0;
    std::map<std::string, int> mPoints;  // how many named points of each kind the ship has
};

Builder::Builder(const Json& recipe, const Json& faction, Detail detail) : mLook(ReadLook(faction)) {
    mShip.Length = mLook.Length = recipe.value("length", 10.0f);
    mLook.IsFar = detail == Detail::DISTANT;
    mTexels = recipe.value("texels", 850.0f) / mShip.Length;
    size_t index = 0;
    for (const Json& part : recipe.at("parts")) {
        try {
            // The seed comes from the part's position: part 0 gets 5, part 2 gets 199. A part put
            // in between therefore changes the seeds of the parts behind it.
            mLook.Seed = static_cast<uint32_t>(index) * 97U + 5;
            Add(part);
        } catch (const std::exception& error) {
            throw std::runtime_error(
                "part " + std::to_string(index) + " " + part.dump().substr(0, 60) + ": " + error.what());
        }
        ++index;
    }
    // The hull had to be built even for `PLACES`, because parts that stand on it take their height
    // from it. Only the last two steps are left out.
    if (detail == Detail::PLACES) return;
    DropHidden(mShip.Hull, mShip.Length);
    BakeLight(mShip.Hull, mShip.Length, mLook.IsFar ? 0 : recipe.value("triangles", 5000U));
}

void Builder::Add(const Json& json) {
    const Placement stand = ReadStand(json);
    // Greebles take only the mirror flag from the stand. Their spots come from their own ranges,
    // so copies and steps don't affect them.
    if (json.contains("greebles")) return Add(ReadGreebles(json), stand.IsMirrored);
    for (int copy = 0; copy < stand.Copies; ++copy) {
        const Place place = PlaceOf(stand, copy);
        // The first key found in this order decides the kind. A `point` keeps its own name,
        // without a number, and gets no mirrored copy.
        if (json.contains("loft")) Put(MakeLoft(ReadLoft(json), mLook), place);
        else if (json.contains("box")) Put(MakeBox(ReadBox(json, mLook), mLook), place);
        else if (json.contains("lathe")) Put(MakeLathe(ReadLathe(json), mLook), place);
        else if (json.contains("engine")) Add(ReadEngine(json), place);
        else if (json.contains("turret")) Add(ReadTurret(json), place);
        else if (json.contains("hangar")) Add(ReadHangar(json), place);
        else if (json.contains("point")) mShip.Dummies.push_back({json["point"], place.At, json.value("radius", 0.0f)});
        else throw std::runtime_error("unknown kind of part");
    }
}

// ---- Placing ----

std::optional<Builder::SurfacePoint> Builder::FindSurface(float x, float y) {
    // Comparing sizes is enough, because the hull only grows while parts are added.
    if (!mTree || mTreeSize != mShip.Hull.size()) {
        mTree = std::make_unique<RayTree>(mShip.Hull);
        mTreeSize = mShip.Hull.size();
    }
    const float high = mShip.Length * 3;
    // The slight slant keeps the ray from running exactly along upright walls. It is so small that
    // the distance still serves as the difference in height.
    const RayTree::Hit hit = mTree->Find({x, y, high}, {1e-5f, 1e-5f, -1}, high * 2);
    if (hit.Triangle < 0) return {};
    const Corner* c = &mShip.Hull[static_cast<size_t>(hit.Triangle) * 3];
    return SurfacePoint{
        high - hit.Distance, glm::normalize(glm::cross(c[1].Position - c[0].Position, c[2].Position - c[0].Position))};
}

Place Builder::PlaceOf(const Placement& stand, int copy) {
    Place place{
        stand.At + stand.Step * static_cast<float>(copy), glm::quat(glm::radians(stand.Turn)), stand.IsMirrored};
    if (!stand.IsOnHull) return place;
    // Each copy looks for the hull under its own x and y, so a row of copies follows a slope. The
    // height found replaces the z of the stand.
    const auto surface = FindSurface(place.At.x, place.At.y);
    if (!surface) throw std::runtime_error("nothing below it to stand on");
    // `Sink` is in tenths of the ship's length: on a ship of length 20, a value of 0.1 sinks the
    // part by 0.2.
    place.At.z = surface->Height - stand.Sink * mShip.Length / 10;
    return place;
}

void Builder::Put(Part part, const Place& place, int turret) {
    for (Vector3& point : part.Points) point = place.Turn * point + place.At;
    Append(part, mTexels, turret, mShip.Hull);
    if (!place.IsMirrored) return;
    // A mirror image reverses the order of the corners, so the faces would look inwards without
    // `TurnFaces`. The mirrored copy of a turret gets the next number, while 0 stays 0.
    for (Vector3& point : part.Points) point.x = -point.x;
    part.TurnFaces();
    Append(part, mTexels, turret ? turret + 1 : 0, mShip.Hull);
}

void Builder::AddPoint(const std::string& kind, const Vector3& at, float radius) {
    mShip.Dummies.push_back({kind + "_" + std::to_string(++mPoints[kind]), at, radius});
}

// ---- Engines, turrets, hangars ----

void Builder::Add(const Engine& engine, const Place& place) {
    const float r = engine.Radius, l = engine.Length;
    Lathe lathe{.Cap = "nozzle", .Skin = engine.Skin};
    if (mLook.Style == Look::Kind::PLATES) {
        lathe.Sides = 8;
        // The profile runs along the outside, over the rim at `l` and back inside to 0.66 `l`,
        // where the cap closes it. Nine points make eight bands, hence eight strips.
        lathe.Points = {{0.8f * r, 0}, {r, 0.12f * l}, {r, 0.55f * l}, {0.86f * r, 0.6f * l}, {0.86f * r, 0.74f * l},
            {0.98f * r, 0.8f * l}, {0.94f * r, l}, {0.78f * r, l}, {0.62f * r, 0.66f * l}};
        lathe.Strips = {"edge", "fine", "edge", "machine", "edge", "fine", "edge", "glow"};
    } else {  // a nozzle in the form of a bell
        lathe.Sides = 14;
        lathe.Points = {{0.62f * r, 0}, {0.95f * r, 0.3f * l}, {r, 0.65f * l}, {0.9f * r, l}, {0.8f * r, l},
            {0.66f * r, 0.72f * l}};
        lathe.Strips = {"fine", "fine", "fine", "edge", "glow"};
    }
    Put(MakeLathe(lathe, mLook), place.Tilted(QUARTER_TURN));  // tilted, so that its z axis points aft
    // This place is not tilted, so aft is along its negative y axis and the mouth lies `l` behind
    // the foot.
    for (const Vector3& mouth : place.Moved({0, -l, 0}).Points()) AddPoint("exhaust", mouth, r);
}

void Builder::Add(const Turret& turret, const Place& place) {
    const float s = turret.Size;
    // The number this turret will have in `mShip.Turrets`, which is filled only at the end of this
    // function. With three turrets in the list, a mirrored pair gets 4 and 5, the second from
    // `Put`.
    const int turning = mLook.IsFar ? 0 : static_cast<int>(mShip.Turrets.size()) + 1;
    if (mLook.Style == Look::Kind::PLATES) {
        const Lathe base{.Points = {{0.56f * s, -0.1f * s}, {0.52f * s, 0.16f * s}},
            .Sides = 8,
            .Strips = {"dark"},
            .Skin = {"dark"}};
        const Box house{.Size = {0.92f * s, 1.0f * s, 0.44f * s},
            .Taper = {0.72f, 0.62f},
            .Shift = {0, -0.06f * s},
            .Bevel = 0.06f * s,
            .HasCorners = false,
            .Skin = turret.Skin};
        Put(MakeLathe(base, mLook), place);
        Put(MakeBox(house, mLook), place.Moved({0, -0.05f * s, 0.14f * s}), turning);
    } else {
        const Lathe house{
            .Points = {{0.6f * s, -0.1f * s}, {0.55f * s, 0.14f * s}, {0.4f * s, 0.34f * s}, {0.16f * s, 0.43f * s}},
            .Sides = 10,
            .Strips = {"dark", "fine", "fine"},
            .Skin = turret.Skin};
        Put(MakeLathe(house, mLook), place, turning);
    }
    const Lathe barrel{
        .Points = {{0.085f * s, 0}, {0.06f * s, 0.85f * s}, {0.085f * s, 0.86f * s}, {0.085f * s, 1.02f * s}},
        .Sides = 5,
        .Cap = "dark",
        .Strips = {"plain", "plain", "edge"},
        .Skin = {"dark"}};
    for (int i = 0; i < turret.Barrels && !mLook.IsFar; ++i) {
        // Centres the row: two barrels lie at -0.135 and 0.135 `s`, three at -0.27, 0 and 0.27
        // `s`.
        const float x = (static_cast<float>(i) - static_cast<float>(turret.Barrels - 1) / 2) * 0.27f * s;
        // The offset must come before the tilt, which turns the barrel's z axis forward.
        Put(MakeLathe(barrel, mLook), place.Moved({x, 0.3f * s, 0.32f * s}).Tilted(-QUARTER_TURN), turning);
    }
    for (const Vector3& at : place.Points()) {
        AddPoint(turret.Slot, {at.x, at.y, at.z + 0.3f * s}, s);
        if (!mLook.IsFar) mShip.Turrets.push_back({mShip.Dummies.back().Name, at, s});
    }
}

void Builder::Add(const Hangar& hangar, const Place& place) {
    Put(MakeHangar(hangar, mLook), place);
    for (const Vector3& at : place.Points()) AddPoint("hangar", at, hangar.Size.x / 2);
}

// ---- Greebles ----

void Builder::Add(const Greebles& greebles, bool isMirrored) {
    if (mLook.IsFar) return;
    // All spots are found before the first greeble is added, so greebles of one part don't stand
    // on each other. Mirrored copies get no search of their own and fit only where both sides have
    // the same shape.
    for (const Spot& spot : FindSpots(greebles)) {
        Place place{.At = spot.At - spot.Normal * spot.Size.z * 0.15f, .IsMirrored = isMirrored};
        // The length of this cross product is the sine of the angle between the z axis and the
        // normal: 0.6 for a normal of (0.6, 0, 0.8), which is about 37 degrees. `FindSpots`
        // rejects steep hull, so the angle stays below 90 degrees and `asin` is enough.
        const Vector3 axis = glm::cross(Vector3(0, 0, 1), spot.Normal);
        if (const float sine = glm::length(axis); sine > 1e-4f)
            place.Turn = glm::angleAxis(std::asin(std::min(sine, 1.0f)), glm::normalize(axis));
        ++mLook.Seed;
        Put(MakeGreeble(spot), place);
    }
}

std::vector<Builder::Spot> Builder::FindSpots(const Greebles& greebles) {
    uint32_t luck = mLook.Seed * 7 + 1;
    const auto between = [&](const Vector2& ends) { return glm::mix(ends.x, ends.y, Random(luck)); };
    std::vector<Spot> spots;
    // For 10 greebles it gives up after 120 tries, so a crowded hull may get fewer.
    for (int tries = 0; tries < greebles.Count * 12 && static_cast<int>(spots.size()) < greebles.Count; ++tries) {
        const float x = between(greebles.X), y = between(greebles.Y);
        // The power favours small sizes: a random 0.5 becomes about 0.29.
        const float size = glm::mix(greebles.Size.x, greebles.Size.y, std::pow(Random(luck), 1.8f)) * mShip.Length,
                    ratio = between({0.45f, 2.2f}), tall = between({0.22f, 0.6f});
        const int kind = static_cast<int>(Random(luck) * 6);
        const auto surface = FindSurface(x, y);
        if (!surface || surface->Normal.z < 0.6f) continue;
        // The ratio changes the form but not the area: size 1 and ratio 0.64 give a width of 1.25
        // and a length of 0.8.
        const Spot spot{{x, y, surface->Height}, surface->Normal,
            {size / std::sqrt(ratio), size * std::sqrt(ratio), size * tall}, kind};
        const auto isClear = [&](const Spot& other) {
            return std::abs(other.At.x - x) > (other.Size.x + spot.Size.x) * 0.52f
                || std::abs(other.At.y - y) > (other.Size.y + spot.Size.y) * 0.52f;
        };
        if (std::ranges::all_of(spots, isClear) && IsFlat(spot)) spots.push_back(spot);
    }
    return spots;
}

// Whether the hull is flat at this spot; it may slope. At each corner of the spot, the hull must lie close to the plane
// that touches it in the spot's middle.
bool Builder::IsFlat(const Spot& spot) {
    for (const auto& [sx, sy] : {std::pair(1.0f, 1.0f), {-1.0f, 1.0f}, {-1.0f, -1.0f}, {1.0f, -1.0f}}) {
        // Looks slightly beyond the corners, at 0.55 of the size. With the normal (0.6, 0, 0.8)
        // and a `dx` of 0.4, the plane lies 0.3 lower there.
        const float dx = spot.Size.x * 0.55f * sx, dy = spot.Size.y * 0.55f * sy,
                    expected = spot.At.z - (spot.Normal.x * dx + spot.Normal.y * dy) / spot.Normal.z;
        const auto surface = FindSurface(spot.At.x + dx, spot.At.y + dy);
        if (!surface || std::abs(surface->Height - expected) >= spot.Size.z * 0.35f) return false;
    }
    return true;
}

Part Builder::MakeGreeble(const Spot& spot) const {
    const float tall = spot.Size.z;
    // Radii of 0.5, squashed by the spot's size, fill its whole width. Kinds 4 and 5 become 2.2
    // times as tall.
    if (mLook.Style == Look::Kind::GROWN)
        return MakeLathe({.Points = {{0.5f, 0}, {0.4f, tall * 0.7f}, {0.14f, tall * (spot.Kind > 3 ? 2.2f : 1.0f)}},
                             .Sides = 6,
                             .Squash = {spot.Size.x, spot.Size.y},
                             .Cap = spot.Kind < 2 ? "dome" : "plain",
                             .Strips = {"small", "small"}},
            mLook);
    constexpr const char *PAINTS[] = {"dark", "hull", "light"},
                         *TOPS[] = {"vent", "fine", "small", "machine", "fine", "vent"};
    return MakeBox({.Size = spot.Size,
                       .Taper = {0.86f, spot.Kind % 2 ? 0.7f : 0.92f},
                       .Bevel = std::min(spot.Size.x, spot.Size.y) * 0.14f,
                       .HasCorners = false,
                       .Side = spot.Kind == 2 ? "vent" : "small",
                       .Top = TOPS[spot.Kind],
                       .Skin = {PAINTS[spot.Kind % 3]}},
        mLook);
}

}  // namespace

Ship Build(const Json& recipe, const Json& faction, Detail detail) {
    return std::move(Builder(recipe, faction, detail).mShip);
}

}  // namespace qd::ships
