/*
 * Turns a detailed hull into a coarse shell seen from above, and paints the picture that lies on
 * it. `SeenHull` finds what lies at a point with vertical rays. `MakeRelief` uses it to sample
 * heights on a grid, adds walls, simplifies the result and then looks up light for each corner.
 * `PaintRelief` sends rays for each texel and reads colours from the sheet. Shell and picture fit
 * together only through `SPAN` and the ship's length, so both functions need the same hull.
 */
#include "Content/Tool/Ships/Relief.h"
#include "Content/Tool/Ships/Simplify.h"
#include <algorithm>

namespace qd::ships {
namespace {

constexpr size_t MOST_VERTICES = 290;                    // where edges are sharp, some count twice
// Leaves a margin: the ship's length fills 0.8 of the picture, about 154 of its 192 pixels.
constexpr float SPAN = 1.25f;                           // of its picture, in lengths of the ship

// v falls as y rises, so the bow is at the top. `PaintRelief` does the reverse by hand, so the two
// must change together.
Vector2 PlaceOnPicture(const Vector3& point, float length) { return Vector2(0.5f + point.x / (length * SPAN), 0.5f - point.y / (length * SPAN)); }

// What lies at a point, seen from above.
struct SeenHull {
    explicit SeenHull(const Ship& ship) : Hull(ship.Hull), High(ship.Length * 3), Tree(ship.Hull) {}
    RayTree::Hit From(float x, float y, float side) const { return Tree.Find({x, y, side * High}, {1e-5f, 1e-5f, -side}, High * 2); }
    const Corner* TriangleAt(float x, float y, Vector3& parts) const {
        const RayTree::Hit hit = From(x, y, 1);
        if (hit.Triangle < 0) return nullptr;
        const Corner* c = &Hull[static_cast<size_t>(hit.Triangle) * 3];
        const Vector3 point(x, y, High - hit.Distance), whole = glm::cross(c[1].Position - c[0].Position, c[2].Position - c[0].Position);
        // A corner's share is the area of the triangle between the point and the other two
        // corners, divided by the whole area. In the middle each share is 1/3. Rounding and the
        // ray's slant can put the point slightly outside, hence the clamp.
        const auto part = [&](const Corner& a, const Corner& b) { return glm::dot(glm::cross(a.Position - point, b.Position - point), whole) / glm::dot(whole, whole); };
        parts = glm::clamp(Vector3(part(c[1], c[2]), part(c[2], c[0]), part(c[0], c[1])), 0.0f, 1.0f);
        return c;
    }
    // Only a reference, so the ship must outlive this object.
    const Corners& Hull;
    const float High;
    const RayTree Tree;
};

// A fine grid of heights, with walls at its edges down to the hull's underside.
Triangles MakeGrid(const Ship& ship, const SeenHull& surface) {
    const float step = ship.Length / 110;
    Vector2 low(1e9f), high(-1e9f);
    for (const Corner& corner : ship.Hull) low = glm::min(low, Vector2(corner.Position)), high = glm::max(high, Vector2(corner.Position));
    // Leaves at least half a step around the hull: for a width of 10 steps, 12 columns run from
    // -0.5 to 10.5.
    const int columns = static_cast<int>((high.x - low.x) / step) + 2, rows = static_cast<int>((high.y - low.y) / step) + 2;
    Triangles grid;
    std::vector<int> places(static_cast<size_t>(columns * rows), -1);
    const auto at = [&](int x, int y) { return places[static_cast<size_t>(y * columns + x)]; };
    for (int y = 0; y < rows; ++y)
        for (int x = 0; x < columns; ++x) {
            const Vector2 point = low + (Vector2(x, y) - 0.5f) * step;
            const RayTree::Hit hit = surface.From(point.x, point.y, 1);
            if (hit.Triangle >= 0) places[static_cast<size_t>(y * columns + x)] = grid.Add({point, surface.High - hit.Distance});
        }
    for (int y = 0; y + 1 < rows; ++y)
        for (int x = 0; x + 1 < columns; ++x) {
            std::vector<int> corners;
            for (int corner : {at(x, y), at(x + 1, y), at(x + 1, y + 1), at(x, y + 1)})
                if (corner >= 0) corners.push_back(corner);
            for (size_t i = 2; i < corners.size(); ++i) grid.Faces.push_back({corners[0], corners[i - 1], corners[i]});
        }
    // Each top point gets at most one foot, which the walls on both sides of it share.
    std::vector<int> below(grid.Points.size(), -1);
    const auto under = [&](int point) {
        int& found = below[static_cast<size_t>(point)];
        if (found >= 0) return found;
        const Vector3 top = grid.Points[static_cast<size_t>(point)];
        const RayTree::Hit hit = surface.From(top.x, top.y, -1);
        // The foot lies on the underside, but at least one step below the top, so that a thin wing
        // still gets a wall. With a step of 0.1, a top at 2 and an underside at 1.95, it is at
        // 1.9.
        return found = grid.Add({top.x, top.y, std::min(hit.Triangle >= 0 ? hit.Distance - surface.High : top.z, top.z - step)});
    };
    for (const auto& [a, b] : grid.FindEdges()) {
        const int lowA = under(a), lowB = under(b);
        grid.Faces.push_back({b, a, lowA});
        grid.Faces.push_back({b, lowA, lowB});
    }
    return grid;
}

}  // namespace

Ship MakeRelief(const Ship& hull) {
    const SeenHull surface(hull);
    Triangles shape = MakeGrid(hull, surface);
    Simplify(shape, MOST_VERTICES);
    Ship relief;
    relief.Length = hull.Length;
    for (const auto& face : shape.Faces)
        for (int index : face) {
            const Vector3& point = shape.Points[static_cast<size_t>(index)];
            // Paint is white because the colour is in the picture. The tangent along y settles how
            // `PaintRelief` must write its normals.
            Corner& corner = relief.Hull.emplace_back(Corner{point, AXIS_Z, {0, 1, 0, 1}, PlaceOnPicture(point, hull.Length), Vector3(1)});
            Vector3 parts;
            // Drawn in by half a percent towards the middle, because a point on the very outline
            // could miss the hull. A corner that still misses keeps its default light.
            const Corner* above = surface.TriangleAt(point.x * 0.995f, point.y * 0.995f, parts);
            if (!above) continue;
            const Corner& nearest = above[parts.x > std::max(parts.y, parts.z) ? 0 : parts.y > parts.z ? 1 : 2];
            corner.Light = parts.x * above[0].Light + parts.y * above[1].Light + parts.z * above[2].Light;
            corner.Sun = nearest.Sun;
            const float top = parts.x * above[0].Position.z + parts.y * above[1].Position.z + parts.z * above[2].Position.z;
            // For example, a foot that is 0.05 lengths below the hull's top keeps 0.65 of the
            // light.
            corner.Light *= std::clamp(1 - (top - point.z) / hull.Length * 7, 0.35f, 1.0f);         // walls get dark towards their foot
        }
    return relief;
}

ReliefPicture PaintRelief(const Ship& hull, const Ship& lit, const Sheet& sheet) {
    constexpr int SIDE = ReliefPicture::SIDE, FINER = 3, RIM = 5;
    constexpr float SHADE = 0.4f, CONTRAST = 1.1f;      // small things would be pale without the dark lines between their plates
    const SeenHull surface(hull), shades(lit);
    struct ReliefTexel {
        Vector4 Color{0}, Detail{0};
        float Hits = 0;
    };
    std::vector<ReliefTexel> texels(SIDE * SIDE);
    const auto read = [](const std::vector<uint8_t>& pixels, const Vector2& uv) {
        const int x = static_cast<int>((uv.x - std::floor(uv.x)) * Sheet::SIZE) % Sheet::SIZE, y = std::clamp(static_cast<int>(uv.y * Sheet::SIZE), 0, Sheet::SIZE - 1);
        const uint8_t* pixel = &pixels[static_cast<size_t>(y * Sheet::SIZE + x) * 4];
        return Vector4(pixel[0], pixel[1], pixel[2], pixel[3]) / 255.0f;
    };
    for (int i = 0; i < SIDE * SIDE * FINER * FINER; ++i) {
        const int column = i % (SIDE * FINER), row = i / (SIDE * FINER);
        const Vector2 place = (Vector2(column, row) + 0.5f) / static_cast<float>(SIDE * FINER) - 0.5f;
        Vector3 parts;
        const Corner* c = surface.TriangleAt(place.x * hull.Length * SPAN, -place.y * hull.Length * SPAN, parts);
        if (!c) continue;
        const auto mixed = [&](auto field) { return field(c[0]) * parts.x + field(c[1]) * parts.y + field(c[2]) * parts.z; };
        const Vector2 uv = mixed([](const Corner& corner) { return corner.Uv; });
        const Vector4 color = read(sheet.Color, uv), detail = read(sheet.Detail, uv);
        // The mixed normal need not be square to the tangent, so the tangent's part along it is
        // taken out.
        const Vector3 up = glm::normalize(mixed([](const Corner& corner) { return corner.Normal; })), along = glm::normalize(Vector3(c[0].Tangent) - up * glm::dot(up, Vector3(c[0].Tangent)));
        const Vector2 bump = Vector2(detail) * 2.0f - 1.0f;
        // Only two parts of the normal are read from the sheet; the third follows from a length of
        // 1. The sign in `w` tells on which side the second axis lies.
        const Vector3 normal = along * bump.x + glm::cross(up, along) * (c[0].Tangent.w < 0 ? -1.0f : 1.0f) * bump.y + up * std::sqrt(std::max(1 - glm::dot(bump, bump), 0.05f));
        float open = 1;
        if (Vector3 shares; const Corner* shade = shades.TriangleAt(place.x * hull.Length * SPAN, -place.y * hull.Length * SPAN, shares))
            open = shares.x * shade[0].Light + shares.y * shade[1].Light + shares.z * shade[2].Light;
        const Vector3 paint = Vector3(color) * mixed([](const Corner& corner) { return corner.Paint; });
        ReliefTexel& texel = texels[static_cast<size_t>(row / FINER * SIDE + column / FINER)];
        // Only some of the shade is painted: light of 0.5 leaves 0.8 of the colour.
        texel.Color += Vector4(glm::pow(paint, Vector3(CONTRAST)) * (1 - SHADE * (1 - open)), color.a);
        // Written for the tangent that `MakeRelief` sets: the first axis is y and the second is
        // -x.
        texel.Detail += Vector4(normal.y, -normal.x, detail.z, detail.w);
        texel.Hits += 1;
    }
    // Only rays that hit are counted, so texels on the outline don't fade towards black.
    for (ReliefTexel& texel : texels)
        if (texel.Hits > 0) texel.Color /= texel.Hits, texel.Detail /= texel.Hits, texel.Hits = 1;
    for (int round = 0; round < RIM; ++round) {         // its edges go on outside, since they are drawn a little larger
        // Reading from a copy lets the rim grow by just one texel in each round.
        const std::vector<ReliefTexel> before = texels;
        for (int i = SIDE + 1; i < SIDE * (SIDE - 1) - 1; ++i) {
            if (before[static_cast<size_t>(i)].Hits > 0) continue;
            ReliefTexel& texel = texels[static_cast<size_t>(i)];
            for (int side : {-1, 1, -SIDE, SIDE})
                if (const ReliefTexel& other = before[static_cast<size_t>(i + side)]; other.Hits > 0) texel.Color += other.Color, texel.Detail += other.Detail, texel.Hits += 1;
            if (texel.Hits > 0) texel.Color /= texel.Hits, texel.Detail /= texel.Hits, texel.Hits = 1;
        }
    }
    ReliefPicture picture;
    const auto add = [](std::vector<uint8_t>& to, const Vector4& value) { for (int i = 0; i < 4; ++i) to.push_back(static_cast<uint8_t>(std::clamp(value[i], 0.0f, 1.0f) * 255 + 0.5f)); };
    for (const ReliefTexel& texel : texels) {
        add(picture.Color, texel.Color);
        // Brings the normal from -1..1 back to 0..1. A texel that is still empty gets 128 in both
        // parts, which is a flat normal.
        add(picture.Detail, {texel.Detail.x * 0.5f + 0.5f, texel.Detail.y * 0.5f + 0.5f, texel.Detail.z, texel.Detail.w});
    }
    return picture;
}

}  // namespace qd::ships
