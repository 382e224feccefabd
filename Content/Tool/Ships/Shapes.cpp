/*
 * Makes the meshes of boxes, lathes and hangars in their own coordinates, for the caller to turn
 * and move into place. Each shape is a row of rings joined by quads, and a point's index follows
 * from its ring and its position in that ring. Each quad is given a patch with a strip of the
 * texture, a paint and a seed, mostly derived from the coat by `Cover` and `Edge`. For ships far
 * away, boxes lose their bevels and lathes have six sides.
 */
#include "Content/Tool/Ships/Parts.h"
#include <algorithm>
#include <cmath>
#include <numbers>

namespace qd::ships {

// ---- Paint ----

const Vector3& Look::PaintOf(const std::string& name) const {
    const auto paint = Paints.find(name);
    if (paint == Paints.end()) throw std::runtime_error("there is no paint \"" + name + "\"");
    return paint->second;
}

Patch Look::Cover(const Coat& coat, const std::string& strip) const {
    // A root of -1 can't be a colour and so marks a coat without one.
    return {.Strip = strip,
        .Paint = PaintOf(coat.Paint),
        .Root = coat.Root.empty() ? Vector3(-1) : PaintOf(coat.Root),
        .Seed = Seed,
        .IsOwners = coat.Paint == "accent"};
}

Patch Look::Edge(const Coat& coat) const {
    // Edges are darker than the coat in the grown style and otherwise lighter. The result is cut
    // at 1: 0.9 times 1.18 would be 1.062.
    const float worn = Style == Kind::GROWN ? 0.8f : 1.18f;
    return {.Strip = "edge",
        .Paint = glm::min(PaintOf(coat.Paint) * worn, Vector3(1)),
        .Seed = Seed + 3,
        .IsOwners = coat.Paint == "accent"};
}

// ---- Boxes ----

Part MakeBox(const Box& box, const Look& look) {
    const Vector3& size = box.Size;
    // At most 30 percent of the shortest side, so that the bevel can't use up a thin box: 4 by 2
    // by 1 allows 0.3.
    const float bevel = look.IsFar ? 0 : std::min(box.Bevel, std::min({size.x, size.y, size.z}) * 0.3f);
    const bool hasCorners = box.HasCorners && !look.IsFar && std::min(size.x, size.y) > 0.05f * look.Length;
    const int count = hasCorners ? 8 : 4;
    Part part;
    const auto ring = [&](float z, float inset) {
        const float up = z / size.z, x = box.Shift.x * up, y = box.Shift.y * up;
        const float w = size.x / 2 * glm::mix(1.0f, box.Taper.x, up) - inset,
                    l = size.y / 2 * glm::mix(1.0f, box.Taper.y, up) - inset,
                    c = hasCorners ? std::min(bevel * 1.5f, std::min(w, l) * 0.4f) : 0;
        // Counterclockwise from above, starting beside the corner at +x and +y. Without cut
        // corners `c` is 0 and neighbours coincide, so the loop takes every second point.
        const Vector2 points[] = {
            {w, l - c}, {w - c, l}, {-w + c, l}, {-w, l - c}, {-w, -l + c}, {-w + c, -l}, {w - c, -l}, {w, -l + c}};
        for (int i = 0; i < 8; i += 8 / count) part.Add({x + points[i].x, y + points[i].y, z});
    };
    ring(0, 0);
    ring(size.z - bevel, 0);
    ring(size.z, bevel);
    for (int i = 0; i < count; ++i) {
        const int next = (i + 1) % count;
        // Even sides are the cut corners, since points 0 and 1 lie on either side of one.
        const bool isCorner = hasCorners && i % 2 == 0;
        part.Quad(i, next, count + next, count + i,
            part.AddPatch(isCorner ? look.Edge(box.Skin) : look.Cover(box.Skin, box.Side)));
        part.Quad(count + i, count + next, 2 * count + next, 2 * count + i, part.AddPatch(look.Edge(box.Skin)));
    }
    const int top = part.AddPatch(look.Cover(box.Skin, box.Top)), t = 2 * count;
    part.Quad(t, t + 1, t + 2, t + 3, top);
    if (hasCorners) {
        part.Quad(t, t + 3, t + 4, t + 7, top);
        part.Quad(t + 4, t + 5, t + 6, t + 7, top);
    }
    return part;
}

// ---- Round shapes ----

static Patch PatchOf(const Lathe& lathe, size_t ring, const Look& look) {
    // There may be fewer strips than bands; the remaining bands take `Strip`.
    const std::string& strip = ring < lathe.Strips.size() ? lathe.Strips[ring] : lathe.Strip;
    Patch patch = strip == "edge" ? look.Edge(lathe.Skin) : look.Cover(lathe.Skin, strip);
    if (strip == "glow") patch.Paint = Vector3(0.95f);
    if (strip == "dark" || strip == "machine") patch.Paint = Vector3(1);
    patch.IsMapped = true;
    return patch;
}

static Patch CapOf(const Lathe& lathe, const Look& look) {
    Patch cap = look.Cover(lathe.Skin, lathe.Cap == "dome" ? "sac" : lathe.Cap);
    if (lathe.Cap == "nozzle" || lathe.Cap == "dome") cap.Paint = Vector3(1);
    return cap;
}

Part MakeLathe(const Lathe& lathe, const Look& look) {
    constexpr float TURN = 2 * std::numbers::pi_v<float>;
    const int sides = look.IsFar ? 6 : lathe.Sides, rings = static_cast<int>(lathe.Points.size());
    const auto round = [&](float side) { return TURN * side / static_cast<float>(sides); };
    Part part;
    part.Crease = 42;
    for (const Vector2& point : lathe.Points)
        for (int i = 0; i < sides; ++i) {
            // The extra half step makes a flat side, not an edge, face along x.
            const float angle = round(static_cast<float>(i) + 0.5f);
            part.Add({std::cos(angle) * point.x * lathe.Squash.x, std::sin(angle) * point.x * lathe.Squash.y, point.y});
        }
    for (int ring = 0; ring + 1 < rings; ++ring) {
        const Vector2 &from = lathe.Points[static_cast<size_t>(ring)],
                      &to = lathe.Points[static_cast<size_t>(ring) + 1];
        const Patch patch = PatchOf(lathe, static_cast<size_t>(ring), look);
        const int index = part.AddPatch(patch);
        const bool isWhole = patch.Strip == "dome";  // the texture of a dome is one picture that covers all rings
        // With profile heights of 0, 1 and 4, the second band of a dome covers 0.25 to 1 of the
        // picture.
        const float whole = lathe.Points.back().y, low = isWhole ? from.y / whole : 0,
                    high = isWhole ? to.y / whole : 1, radius = std::max(from.x, to.x);
        for (int i = 0; i < sides; ++i) {
            const int a = ring * sides + i, b = ring * sides + (i + 1) % sides;
            // u is a length around the wider ring, so it grows with the radius. `i + 1` is not
            // wrapped here, so the last quad ends at the full circumference and not at 0.
            const float u0 = TURN * radius * static_cast<float>(i) / static_cast<float>(sides),
                        u1 = TURN * radius * static_cast<float>(i + 1) / static_cast<float>(sides);
            part.Quad(a, b, b + sides, a + sides, index, {Vector2(u0, low), {u1, low}, {u1, high}, {u0, high}});
        }
    }
    const int cap = part.AddPatch(CapOf(lathe, look)), first = (rings - 1) * sides;
    // Quads reach across the last ring: with eight sides they join 0-1-6-7, 1-2-5-6 and 2-3-4-5. A
    // ring that ends in a point needs no cap.
    if (lathe.Points.back().x > 1e-4f)
        for (int i = 0; i < sides / 2 - 1; ++i)
            part.Quad(first + i, first + i + 1, first + sides - 2 - i, first + sides - 1 - i, cap);
    return part;
}

// ---- Hangars ----

Part MakeHangar(const Hangar& hangar, const Look& look) {
    const float w = hangar.Size.x / 2, h = hangar.Size.y / 2, l = hangar.Size.z, frame = std::min(w, h) * 0.2f;
    Part part;
    const auto ring = [&](float x, float z, float y) {
        for (const auto& [a, b] : {std::pair(x, z), {x, -z}, {-x, -z}, {-x, z}}) part.Add({a, y, b});
    };
    // The rings go from the back along the outside to the front, over the frame and then inwards
    // to 0.7 of the depth. The mouth is at y = 0.
    ring(w, h, -l);
    ring(w, h, -frame * 0.4f);
    ring(w - frame * 0.4f, h - frame * 0.4f, 0);
    ring(w - frame, h - frame, 0);
    ring(w - frame, h - frame, -l * 0.7f);
    const auto inside = [&](const char* strip) { return Patch{.Strip = strip, .Seed = look.Seed}; };
    // The surfaces between each ring and the next.
    const Patch walls[] = {look.Cover(hangar.Skin, "hull"), look.Edge(hangar.Skin), inside("hazard"), inside("dark")};
    for (int r = 0; r < 4; ++r)
        for (int i = 0; i < 4; ++i) {
            // Side 1 joins the two points at -z.
            const bool isFloor = r == 3 && i == 1;
            part.Quad(r * 4 + i, r * 4 + (i + 1) % 4, r * 4 + 4 + (i + 1) % 4, r * 4 + 4 + i,
                part.AddPatch(isFloor ? inside("hangar") : walls[r]));
        }
    part.Quad(16, 17, 18, 19, part.AddPatch(inside("hangar")));
    // The quads between the rings all run the same way round, so it is enough to check the first
    // wall, which must look towards +x.
    const Vector3 normal = glm::cross(part.Points[1] - part.Points[0], part.Points[4] - part.Points[0]);
    if (normal.x < 0) part.TurnFaces();
    return part;
}

}  // namespace qd::ships
