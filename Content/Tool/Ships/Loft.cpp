/*
 * Builds the mesh of a hull from a few sections, each with a middle, a width and a height. The
 * sections are smoothed, measured along the hull and, if wanted, cut into overlapping segments;
 * then each becomes a ring of points. Skin and caps join these rings with faces, which are turned
 * outward together before plates are added. All rings have the same number of points in the same
 * order, so point k of ring i has the number i * count + k, and much of the code relies on that.
 */
#include "Content/Tool/Ships/Shell.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace qd::ships {

// ---- Sections ----

// Returns a point on a smooth curve through a, b, c and d: b for t = 0, c for t = 1.
template <class T> static T Curve(const T& a, const T& b, const T& c, const T& d, float t) {
    // This is a Catmull-Rom spline. Its slope at b is (c - a) / 2 and at c (d - b) / 2, so
    // neighbouring pieces meet without a kink.
    return 0.5f
        * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * t * t
            + (3.0f * b - a - 3.0f * c + d) * t * t * t);
}

// Puts `steps` sections in place of each pair and adds the last one: 4 sections with 3 steps
// become 10. At the ends, the missing neighbour is replaced by the end section itself. `rough`
// must not be empty.
static std::vector<Section> Smooth(const std::vector<Section>& rough, int steps) {
    std::vector<Section> fine;
    for (size_t i = 0; i + 1 < rough.size(); ++i) {
        const Section &a = rough[i ? i - 1 : 0], &b = rough[i], &c = rough[i + 1],
                      &d = rough[std::min(i + 2, rough.size() - 1)];
        // The curve can swing below both of its ends, so the size is held at 80% of the smaller
        // one or more. Widths of 9, 1, 1 and 9 would give 0 halfway between the inner two; the
        // limit makes it 0.8.
        const auto size = [&](float Section::* side, float t) {
            return std::max(Curve(a.*side, b.*side, c.*side, d.*side, t), std::min(b.*side, c.*side) * 0.8f);
        };
        for (int step = 0; step < steps; ++step) {
            const float t = static_cast<float>(step) / static_cast<float>(steps);
            fine.push_back({Curve(a.Middle, b.Middle, c.Middle, d.Middle, t), size(&Section::Width, t),
                size(&Section::Height, t)});
        }
    }
    fine.push_back(rough.back());
    return fine;
}

// Sets each section's place along the hull: its coordinate on the axis, or for a path the length
// walked so far, counted from the first section's own `At`.
static void Measure(std::vector<Section>& sections, Loft::Way along) {
    for (size_t i = 0; i < sections.size(); ++i) {
        Section& section = sections[i];
        if (along == Loft::Way::X) section.At = section.Middle.x;
        else if (along == Loft::Way::Y) section.At = section.Middle.y;
        else if (i > 0) section.At = sections[i - 1].At + glm::distance(section.Middle, sections[i - 1].Middle);
    }
}

// Cuts a body into segments that overlap like scales. Each segment is wider at its rear end.
static std::vector<Section> Flare(const std::vector<Section>& sections, float flare, float gap) {
    // Inner sections appear twice, as the end of one segment and the widened start of the next, so
    // 3 sections become 4. `MakeLoft` and `AddSkin` rely on these pairs.
    std::vector<Section> segments;
    for (size_t i = 0; i + 1 < sections.size(); ++i) {
        Section& start = segments.emplace_back(sections[i]);
        start.Width *= 1 + flare;
        start.Height *= 1 + flare;
        // The two sections at a joint have the same middle. This small step in `At` alone keeps
        // them apart when a place is looked up.
        if (i > 0) start.At += gap;
        // `start` refers into `segments` and may dangle after this call, so it must be changed
        // before.
        segments.push_back(sections[i + 1]);
    }
    return segments;
}

// ---- Rings ----

static float BevelOf(const Look& look) { return look.IsFar ? 0 : 0.006f * look.Length; }

// Returns an outline with eight corners, each of which is cut off by a bevel.
static std::vector<Vector2> BlockOutline(const Loft& loft, float w, float h, float bevel) {
    // The four values are shares of half the width or half the height. The corners run from the
    // top over the positive side to the bottom and back up the other side.
    const float top = loft.Top * w, bottom = loft.Bottom * w, shoulder = loft.Shoulder * h, belly = loft.Belly * h;
    const Vector2 corners[] = {
        {top, h}, {w, shoulder}, {w, belly}, {bottom, -h}, {-bottom, -h}, {-w, belly}, {-w, shoulder}, {-top, h}};
    std::vector<Vector2> points;
    for (int i = 0; i < 8; ++i)
        for (int other : {i + 7, i + 1}) {
            // Each corner yields a point towards its predecessor and one towards its successor, 16
            // in all. They move by the bevel, but at most by a quarter of the edge, so that points
            // from both ends can't cross: a bevel of 0.1 on an edge of 0.2 moves them by 0.05. The
            // lower limit of the length avoids a division by zero when two corners coincide.
            const Vector2 to = corners[other % 8] - corners[i];
            points.push_back(corners[i] + to * std::min(bevel / std::max(glm::length(to), 1e-5f), 0.25f));
        }
    return points;
}

// A `power` of 2 gives an ellipse, a higher one a boxier shape: with 4, a part of 0.25 becomes
// 0.5. The sign is put back afterwards, since `pow` gives NaN for a negative base with a
// fractional exponent.
static std::vector<Vector2> RoundOutline(int sides, float power, float w, float h) {
    constexpr float KEEL = 0.7f;  // the height of the lower half, as a share of the upper half's height
    const auto bulge = [&](float part) { return std::copysign(std::pow(std::abs(part), 2 / power), part); };
    std::vector<Vector2> points;
    for (int i = 0; i < sides; ++i) {
        // The shift by a sixteenth of a turn puts the middle of the group "top" straight up: with
        // 8 sides, it spans 337.5 to 22.5 degrees.
        const float share = static_cast<float>(i) / static_cast<float>(sides) + 1.0f / 16,
                    angle = 2 * std::numbers::pi_v<float> * share, z = std::cos(angle);
        points.push_back({w * bulge(std::sin(angle)), h * bulge(z) * (z < 0 ? KEEL : 1)});
    }
    return points;
}

// The directions at one place of the hull: `Way` runs along it, and an outline's x and y are
// measured along `Side` and `Up`.
struct Frame {
    Vector3 Way, Side, Up;
};

// Along an axis the frame is fixed, so outlines stay upright even where the middle line bends.
// Along a path they turn with it. The frames differ in handedness, which is one reason why
// `TurnOutward` is needed.
static Frame FrameAt(const std::vector<Section>& sections, size_t here, Loft::Way along) {
    if (along == Loft::Way::X) return {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};
    if (along == Loft::Way::Y) return {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}};
    // Sections with the same middle, as `Flare` makes them, are skipped, since the direction
    // between them would have no length. A path needs at least two different middles.
    const auto isHere = [&](size_t i) { return glm::distance(sections[i].Middle, sections[here].Middle) < 1e-4f; };
    size_t before = here, after = here;
    while (before > 0 && isHere(before)) --before;
    while (after + 1 < sections.size() && isHere(after)) ++after;
    const Vector3 way = glm::normalize(sections[after].Middle - sections[before].Middle);
    // On a steep path the cross product with the z axis would come close to zero, so the y axis is
    // used instead.
    const Vector3 side = glm::normalize(glm::cross(way, std::abs(way.z) < 0.95f ? Vector3(0, 0, 1) : Vector3(0, 1, 0)));
    return {way, side, glm::cross(side, way)};
}

static std::vector<Vector2> OutlineOf(const Section& section, float shrink, const Loft& loft, const Look& look) {
    // `shrink` is taken off on each side. The lower limit keeps a small outline from vanishing or
    // turning inside out.
    const float w = std::max(section.Width / 2 - shrink, 0.0005f), h = std::max(section.Height / 2 - shrink, 0.0005f);
    if (look.Style == Look::Kind::PLATES) return BlockOutline(loft, w, h, BevelOf(look));
    return RoundOutline(look.IsFar ? 8 : loft.Sides, loft.Power, w, h);
}

static std::vector<Ring> MakeRings(const Loft& loft, const std::vector<Section>& sections, const Look& look) {
    std::vector<Ring> rings;
    // Adds the outline of section `i`, smaller by `shrink` on each side and moved by `move` along
    // the hull. `At` moves by the same amount, so that it still fits the points.
    const auto add = [&](size_t i, float shrink, float move) {
        const Frame frame = FrameAt(sections, i, loft.Along);
        Ring& ring = rings.emplace_back(sections[i].At + move);
        for (const Vector2& p : OutlineOf(sections[i], shrink, loft, look))
            ring.Points.push_back(sections[i].Middle + frame.Way * move + frame.Side * p.x + frame.Up * p.y);
    };
    // Returns the width of the bevel around one end of the loft. Small ends have no bevel.
    const auto bevelOf = [&, bevel = BevelOf(look)](const Section& section) {
        return loft.Along != Loft::Way::PATH && std::min(section.Width, section.Height) > bevel * 5 ? bevel : 0;
    };
    const size_t last = sections.size() - 1;
    const float start = bevelOf(sections[0]), end = bevelOf(sections[last]),
                forward = sections[last].At > sections[0].At ? 1.0f : -1.0f;
    if (start > 0) add(0, start, 0);
    // With a bevel, the end has two rings: a smaller one at the very end and the full one moved
    // inward by the same width, which gives a slope of 45 degrees. `forward` keeps the move inward
    // if `At` falls along the hull.
    add(0, 0, start * forward);
    for (size_t i = 1; i < last; ++i) add(i, 0, 0);
    add(last, 0, -end * forward);
    if (end > 0) add(last, end, 0);
    return rings;
}

// Divides a ring's points into named strips that run along the hull. The last group ends at
// `sides`, which stands for point 0 again, so users must take point numbers modulo the count.
static std::vector<SideGroup> MakeSideGroups(int sides, Look::Kind style) {
    constexpr const char* NAMES[] = {"slope", "side", "under", "bottom", "under", "side", "slope", "top"};
    std::vector<SideGroup> groups;
    const auto add = [&](const std::string& name, int first, int last) {
        // The last value is true for groups on the negative side of the outline. "top" is
        // excluded, as it starts in the second half but lies across the middle.
        groups.push_back({name, first, last, first * 2 >= sides - 1 && name != "top"});
    };
    for (int i = 0; i < 8; ++i) {
        // The 16 points of a block outline alternate between bevels and faces: points 0 to 1 are
        // an edge, 1 to 2 a slope, and so on.
        if (style != Look::Kind::PLATES) add(NAMES[i], i * sides / 8, (i + 1) * sides / 8);
        else add("edge", 2 * i, 2 * i + 1), add(NAMES[i], 2 * i + 1, 2 * i + 2);
    }
    return groups;
}

// Returns the ring before `at` and the share of the way to the next one. With rings at 0, 2 and 6,
// a place of 3 gives ring 1 and 0.25. Places beyond the ends are held at the ends. There must be
// at least two rings.
std::pair<size_t, float> Shell::Find(float at) const {
    size_t ring = 0;
    while (ring + 2 < Rings.size() && Rings[ring + 1].At < at) ++ring;
    const float from = Rings[ring].At, to = Rings[ring + 1].At;
    return {ring, std::clamp((at - from) / std::max(to - from, 1e-6f), 0.0f, 1.0f)};
}

Vector3 Shell::Surface(const SideGroup& group, float at, float across) const {
    const auto [ring, share] = Find(at);
    const std::vector<Vector3>&from = Rings[ring].Points, &to = Rings[ring + 1].Points;
    // For a group from 4 to 6, an `across` of 0.75 gives 5.5, halfway between points 5 and 6. At
    // 1, the limit below picks the last pair with a share of 1, instead of a pair outside the
    // group.
    const float side = static_cast<float>(group.First) + across * static_cast<float>(group.Last - group.First);
    const int first = std::min(static_cast<int>(side), group.Last - 1);
    const size_t a = static_cast<size_t>(first) % from.size(), b = (a + 1) % from.size();
    const float g = side - static_cast<float>(first);
    return glm::mix(glm::mix(from[a], from[b], g), glm::mix(to[a], to[b], g), share);
}

// This is the mean of the outline's points, which can differ from the section's own middle, for
// example because the lower half of a round outline is flatter.
Vector3 Shell::Middle(float at) const {
    const auto [ring, share] = Find(at);
    const std::vector<Vector3>&from = Rings[ring].Points, &to = Rings[ring + 1].Points;
    Vector3 middle(0);
    for (size_t i = 0; i < from.size(); ++i)
        middle += glm::mix(from[i], to[i], share) / static_cast<float>(from.size());
    return middle;
}

// ---- Skin ----

static Patch PatchOf(const SideGroup& group, const Loft& loft, const Look& look) {
    const auto paint = loft.Paints.find(group.Name), strip = loft.Strips.find(group.Name);
    const Coat coat = paint != loft.Paints.end() ? Coat{paint->second} : loft.Skin;
    Patch patch = group.Name == "edge" ? look.Edge(coat) : look.Cover(coat, loft.Strip);
    if (strip != loft.Strips.end()) patch.Strip = strip->second;
    patch.IsMapped = true;
    // The seed depends on the look and the first two letters of the name, so the left and right
    // groups of one name get the same seed.
    patch.Seed = Hash(look.Seed * 31 + static_cast<uint32_t>(group.Name[0]) * 7 + static_cast<uint32_t>(group.Name[1]));
    return patch;
}

// Makes a segment darker towards its end, where the next one covers it.
static Patch Shaded(Patch patch, int ring, int rings, uint32_t seed) {
    // A negative `Root.x` means that there is no separate colour for the root.
    const Vector3 root = patch.Root.x < 0 ? patch.Paint : patch.Root, paint = patch.Paint;
    const auto mixed = [&](int at) {
        return glm::mix(root, paint, static_cast<float>(at) / static_cast<float>(rings));
    };
    // Varies the brightness from segment to segment between 0.94 and about 1.06. It is derived
    // from the seed, so the same ship looks the same each time.
    const float shade = 0.94f + 0.12f * static_cast<float>(Hash(seed + static_cast<uint32_t>(ring)) % 100) / 100;
    patch.Root = mixed(ring) * shade * 1.12f;
    patch.Paint = mixed(ring + 2) * shade * 0.62f;
    return patch;
}

static void AddSkin(const Loft& loft, const Shell& shell, const Look& look, Part& part) {
    const int rings = static_cast<int>(shell.Rings.size()), count = static_cast<int>(shell.Rings[0].Points.size());
    // A ring is the outline of the hull at one place. If the hull consists of overlapping segments, each of them has
    // two rings. Otherwise, all rings form one segment.
    const int segment = loft.Flare > 0 ? 2 : rings;
    for (const SideGroup& group : shell.SideGroups) {
        const Patch patch = PatchOf(group, loft, look);
        // With segments, each turn covers the faces between the segment's two rings and then those
        // that lead to the next segment's wider start. Without, a single turn covers the whole
        // hull.
        for (int first = 0; first + 1 < rings; first += segment) {
            const int skin = part.AddPatch(segment == 2 ? Shaded(patch, first, rings, look.Seed) : patch);
            // Equals `skin` if nothing glows, which the test further down uses to tell the two
            // cases apart.
            const int gap = segment == 2 && loft.Glows
                ? part.AddPatch({"light", Vector3(0.6f), Vector3(-1), true, look.Seed})
                : skin;
            for (int side = group.First; side < group.Last; ++side)
                for (int i = first; i < std::min(first + segment, rings - 1); ++i) {
                    const int a = i * count + side % count, b = i * count + (side + 1) % count;
                    const float u0 = shell.Rings[static_cast<size_t>(i)].At,
                                u1 = shell.Rings[static_cast<size_t>(i) + 1].At;
                    const float v0 = group.ShareOf(side), v1 = group.ShareOf(side + 1);
                    if (i == first || gap == skin)
                        part.Quad(a, a + count, b + count, b, skin, {Vector2(u0, v0), {u1, v0}, {u1, v1}, {u0, v1}});
                    else part.Quad(a, a + count, b + count, b, gap, {Vector2(v0, 1), {v0, 0.5f}, {v1, 0.5f}, {v1, 1}});
                }
        }
    }
}

static void AddCaps(const Loft& loft, const Shell& shell, const Look& look, Part& part) {
    const int count = static_cast<int>(shell.Rings[0].Points.size()),
              last = static_cast<int>(shell.Rings.size() - 1) * count;
    for (const bool isFront : {false, true}) {
        const int patch = part.AddPatch(look.Cover(loft.Skin, isFront ? loft.Front : "fine"));
        // With 8 points, this makes the faces 0-1-6-7, 1-2-5-6 and 2-3-4-5. The count must be
        // even.
        for (int i = 0; i < count / 2 - 1; ++i) {  // closes the end with faces from one side to the other, like rungs
            const int a = i, b = i + 1, c = count - 2 - i, d = count - 1 - i;
            // The two ends list their points in opposite directions. So both caps match the skin,
            // and `TurnOutward` can treat all faces alike.
            if (isFront) part.Quad(last + a, last + d, last + c, last + b, patch);
            else part.Quad(a, b, c, d, patch);
        }
    }
}

// If the faces point towards the loft's middle line, turns all of them around, so that they point outward.
static void TurnOutward(const Shell& shell, Part& part) {
    const size_t count = shell.Rings[0].Points.size();
    float outward = 0;
    for (const Face& face : part.Faces) {
        const size_t a = static_cast<size_t>(face.Points[0]), c = static_cast<size_t>(face.Points[2]);
        const Vector3 middle = (part.Points[a] + part.Points[c]) * 0.5f;
        const float at = glm::mix(shell.Rings[a / count].At, shell.Rings[c / count].At, 0.5f);
        // Adds up how far the faces point away from the middle, weighted by their area. A few
        // faces may disagree, so only the sum decides, and it turns all faces or none.
        outward += glm::dot(part.AreaNormal(face), middle - shell.Middle(at));
    }
    if (outward < 0) part.TurnFaces();
}

Part MakeLoft(const Loft& loft, const Look& look) {
    // Seen from afar, half the steps will do, rounded up: 5 become 3, and 1 stays 1.
    std::vector<Section> sections = Smooth(loft.Sections, look.IsFar ? (loft.Smooth + 1) / 2 : loft.Smooth);
    Measure(sections, loft.Along);
    // Must follow `Measure`, which would overwrite the gaps that `Flare` adds to `At`.
    if (loft.Flare > 0) sections = Flare(sections, loft.Flare, 0.0005f * look.Length);

    Shell shell{.Rings = MakeRings(loft, sections, look), .Along = loft.Along};
    shell.SideGroups = MakeSideGroups(static_cast<int>(shell.Rings[0].Points.size()), look.Style);

    Part part;
    // The rings' points must come first in the part, since the faces of skin and caps number them
    // from 0.
    for (const Ring& ring : shell.Rings) part.Points.insert(part.Points.end(), ring.Points.begin(), ring.Points.end());
    AddSkin(loft, shell, look, part);
    AddCaps(loft, shell, look, part);
    // Finds a point's ring by dividing its number, so it must run while the part holds only the
    // points of the rings, before the plates are added.
    TurnOutward(shell, part);
    for (const PlateRow& plates : loft.Plates) AddPlates(plates, shell, look, part);
    if (look.Style != Look::Kind::PLATES) part.Crease = 55;
    return part;
}

}  // namespace qd::ships
