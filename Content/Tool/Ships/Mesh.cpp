/*
 * Turns modelled ship parts into textured, lit triangles. Append fits each patch of a part to a
 * strip of the texture, smooths the normals and adds triangles to a plain list of corners, three
 * to a triangle. DropHidden and BakeLight then work on such a list: both build a ray tree over it
 * and ask how open or buried its points are, the one to remove triangles inside other parts, the
 * other to store light in the corners and split edges where that light changes too unevenly.
 * Results of the rays are kept between calls under a digest of the hull, behind a lock.
 */
#include "Content/Tool/Ships/Mesh.h"
#include "Content/Tool/Ships/TrimSheet.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <mutex>
#include <unordered_map>

namespace qd::ships {

// Each step can be undone, so different inputs never give the same output. Zero stays zero, which
// is why Random adds a constant before it calls this.
uint32_t Hash(uint32_t value) {
    value = (value ^ (value >> 16)) * 0x7feb352dU;
    value = (value ^ (value >> 15)) * 0x846ca68bU;
    return value ^ (value >> 16);
}

// Steps the caller's state and returns a number from 0 up to but not including 1. Only the upper
// 24 bits are used, since a float holds these exactly; with all 32 bits the largest values would
// round up to 1.
float Random(uint32_t& state) {
    state = Hash(state + 0x9e3779b9U);
    return static_cast<float>(state >> 8) / 16777216.0f;
}

// Reversing the order of the points flips the direction of AreaNormal. The texture coordinates are
// reversed with them, so each point keeps its own. A triangle repeats its last point in the fourth
// place, because AreaNormal looks up four points for triangles too.
void Part::TurnFaces() {
    for (Face& face : Faces) {
        std::reverse(face.Points.begin(), face.Points.begin() + face.Count);
        std::reverse(face.Uv.begin(), face.Uv.begin() + face.Count);
        if (face.Count == 3) face.Points[3] = face.Points[2];
    }
}

// The length of the result is the area of the face, and Append relies on this for weighting. For
// four points it is half the cross product of the diagonals: a unit square has the diagonals (1,
// 1) and (-1, 1), whose cross product is 2, so the length is 1.
Vector3 Part::AreaNormal(const Face& face) const {
    const Vector3 &a = Points[face.Points[0]], &b = Points[face.Points[1]], &c = Points[face.Points[2]],
                  &d = Points[face.Points[3]];
    return face.Count == 4 ? glm::cross(c - a, d - b) * 0.5f : glm::cross(b - a, c - a) * 0.5f;
}

// ---- Texture coordinates and normals ----

// Computes where a patch lies on the texture. Its width is fitted to its strip, which is a long picture in the texture.
static void Map(
    const Part& part, const std::vector<Vector3>& normals, int index, float texels, std::vector<Face>& faces) {
    const Patch& patch = part.Patches[index];
    Vector3 normal(0), along(0, 1, 0);
    float width = 0, widths = 0;
    for (size_t i = 0; i < faces.size(); ++i)
        if (faces[i].Patch == index) normal += normals[i];
    // A patch without faces, or one whose faces cancel each other out, has no direction to lay the
    // texture along. Its faces keep the coordinates they came with.
    if (glm::length(normal) < 1e-9f) return;
    normal = glm::normalize(normal);
    Vector2 low(1e9f), high(-1e9f);
    if (patch.IsMapped) {
        for (const Face& face : faces) {
            if (face.Patch != index) continue;
            // Edges across the strip give the width of the patch.
            for (int i = 0; i < face.Count; ++i) {
                const int next = (i + 1) % face.Count;
                const float share = std::abs(face.Uv[i].y - face.Uv[next].y);
                if (share < 0.02f) continue;
                // Each edge counts by how much of the strip it crosses. An edge of length 2 that
                // crosses half and one of length 4 that crosses all of it give 6 / 1.5 = 4 as the
                // full width.
                width += glm::distance(part.Points[face.Points[i]], part.Points[face.Points[next]]);
                widths += share;
            }
        }
        width = widths > 0 ? width / widths : 0;
        for (const Face& face : faces)
            if (face.Patch == index)
                for (int i = 0; i < face.Count; ++i) {
                    low = glm::min(low, face.Uv[i]);
                    high = glm::max(high, face.Uv[i]);
                }
        // Mapped patches already give y as a share of the strip, so the full range is set here. A
        // patch that covers only 0.2 to 0.6 then stays there and is not stretched over the strip.
        low.y = 0;
        high.y = 1;
    } else {
        // The texture runs along y, except on faces that look mostly along y, where almost nothing
        // of that axis would be left after the projection onto the patch.
        if (std::abs(normal.y) > 0.85f) along = Vector3(1, 0, 0);
        along = glm::normalize(along - normal * glm::dot(normal, along));
        // The cross product changes its sign between the left and right side of a ship. Turning it
        // back for a negative x makes the texture run the same way up on both, at the price of a
        // mirrored picture on one side, which Append records in the tangent.
        const Vector3 across = glm::cross(normal, along) * (normal.x < -0.01f ? -1.0f : 1.0f);
        for (Face& face : faces) {
            if (face.Patch != index) continue;
            for (int i = 0; i < face.Count; ++i) {
                const Vector3& point = part.Points[face.Points[i]];
                face.Uv[i] = {glm::dot(point, along), glm::dot(point, across)};
                low = glm::min(low, face.Uv[i]);
                high = glm::max(high, face.Uv[i]);
            }
        }
        width = high.y - low.y;
    }
    const Strip& strip = FindStrip(patch.Strip, width * texels);
    // Shifts the patch along the strip by 0 to 1023 texels, so patches with different seeds
    // usually don't show the same piece of the picture.
    const float begin = static_cast<float>(Hash(patch.Seed) % 1024) / 1024;
    const float margin = strip.Height > 40 ? 2.0f : 4.0f;
    for (Face& face : faces) {
        if (face.Patch != index) continue;
        for (int i = 0; i < face.Count; ++i) {
            Vector2& uv = face.Uv[i];
            // The position along the patch from 0 to 1, which Append also uses to blend the paint.
            // It has to be taken before uv.x is overwritten below. The lower limit avoids a
            // division by zero for a patch without length.
            face.Share[i] = (uv.x - low.x) / std::max(high.x - low.x, 1e-6f);
            const float v = (uv.y - low.y) / std::max(high.y - low.y, 1e-6f);
            // A patch that is much narrower than its strip shows only a part of the strip, which would otherwise look
            // squeezed.
            const float share = std::clamp(
                width * texels / static_cast<float>(strip.Height), strip.Width < 1024 ? 1.0f : 0.25f, 1.0f);
            // For a strip 100 texels high with a margin of 2 and a patch 50 texels wide, share is
            // 0.5, so v = 1 lands at Top + 2 + 0.5 * 96 = Top + 50.
            uv.y = (static_cast<float>(strip.Top) + margin
                       + v * share * (static_cast<float>(strip.Height) - 2 * margin))
                / 1024;
            // A strip narrower than the texture holds one picture, so the patch is stretched over
            // all of it, less 2 texels at each end. A strip of full width keeps its true scale
            // instead, and its coordinate may run past 1.
            if (strip.Width < 1024) {
                uv.x = (static_cast<float>(strip.Left) + 2 + face.Share[i] * static_cast<float>(strip.Width - 4))
                    / 1024;
            } else {
                uv.x = uv.x * texels / 1024 + begin;
            }
        }
    }
}

void Append(const Part& part, float texels, int turret, Corners& to) {
    // A copy, since Map writes coordinates and shares into the faces while the part itself must
    // stay as it is.
    std::vector<Face> faces = part.Faces;
    std::vector<Vector3> normals;
    // For each point, the faces that use it. Smoothing only reaches faces that share the same
    // point index; two points at the same position stay apart.
    std::vector<std::vector<int>> users(part.Points.size());
    for (size_t i = 0; i < faces.size(); ++i) {
        normals.push_back(part.AreaNormal(faces[i]));
        for (int k = 0; k < faces[i].Count; ++k) users[faces[i].Points[k]].push_back(static_cast<int>(i));
    }
    for (size_t i = 0; i < part.Patches.size(); ++i) Map(part, normals, static_cast<int>(i), texels, faces);

    const float crease = std::cos(glm::radians(part.Crease));
    for (size_t i = 0; i < faces.size(); ++i) {
        const Face& face = faces[i];
        if (glm::length(normals[i]) < 1e-9f) continue;
        const Vector3 flat = glm::normalize(normals[i]);
        std::array<Corner, 4> corners;
        for (int k = 0; k < face.Count; ++k) {
            // The normal of a larger face is longer, so it counts more in the sum. This keeps flat faces flat, and
            // makes bevels look round.
            Vector3 normal(0);
            // Only faces turned away by no more than the crease angle are blended in. Multiplying
            // by the length saves normalizing each one. With a crease of 30 degrees the limit is
            // 0.866, so a neighbour at 20 degrees (0.940) joins and one at 45 degrees (0.707)
            // leaves a hard edge.
            for (int user : users[face.Points[k]])
                if (glm::dot(normals[user], flat) >= crease * glm::length(normals[user])) normal += normals[user];
            const Patch& patch = part.Patches[face.Patch];
            // A negative red value in Root marks a patch with a single paint. Otherwise the color
            // goes from Root at share 0 to Paint at share 1.
            const Vector3 paint = patch.Root.x < 0 ? patch.Paint : glm::mix(patch.Root, patch.Paint, face.Share[k]);
            corners[k] = {part.Points[face.Points[k]], glm::normalize(normal), {}, face.Uv[k], paint, turret};
        }
        // Cuts the face into a fan around its first corner: four corners give the triangles 0 1 2
        // and 0 2 3. If two corners coincide, the triangle without area is left out below.
        for (int k = 2; k < face.Count; ++k) {
            const Corner triangle[] = {corners[0], corners[k - 1], corners[k]};
            const Vector3 ab = triangle[1].Position - triangle[0].Position,
                          ac = triangle[2].Position - triangle[0].Position;
            if (glm::length(glm::cross(ab, ac)) < 1e-9f) continue;
            const Vector2 u = triangle[1].Uv - triangle[0].Uv, v = triangle[2].Uv - triangle[0].Uv;
            // Twice the signed area of the triangle on the texture. It is negative where the
            // picture is mirrored. Only its sign is needed for the tangent, since the length is
            // normalized away later.
            const float turn = u.x * v.y - v.x * u.y;
            Vector3 tangent = (ab * v.y - ac * u.y) * (turn < 0 ? -1.0f : 1.0f);
            if (glm::length(tangent) < 1e-9f) tangent = ab;
            for (Corner corner : triangle) {
                const Vector3 t = tangent - corner.Normal * glm::dot(corner.Normal, tangent);
                // The fourth number carries two facts: its sign tells whether the texture is
                // mirrored, and its size is 0.5 for patches with IsOwners and 1 for others. Code
                // that needs only the direction must therefore take the sign.
                corner.Tangent = {glm::length(t) > 1e-9f ? glm::normalize(t) : Vector3(0, 1, 0),
                    (turn < 0 ? -1.0f : 1.0f) * (part.Patches[face.Patch].IsOwners ? 0.5f : 1.0f)};
                to.push_back(corner);
            }
        }
    }
}

// ---- Rays ----

RayTree::RayTree(const Corners& corners) {
    // Each shape remembers the number of its triangle, since Split sorts the shapes and their
    // place in the list no longer tells it.
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
        mShapes.push_back({corners[i].Position, corners[i + 1].Position - corners[i].Position,
            corners[i + 2].Position - corners[i].Position, static_cast<int>(i / 3)});
    mNodes.reserve(mShapes.size() * 2 + 2);
    mNodes.push_back({{}, {}, 0, static_cast<int>(mShapes.size())});
    if (mShapes.empty()) return;
    Split(0, 0);
    Widen(0);
}

void RayTree::Split(int index, int depth) {
    // Works on a copy and writes it back at the end, because adding the child nodes may move the
    // list in memory.
    Node node = mNodes[index];
    node.Low = Vector3(1e9f);
    node.High = Vector3(-1e9f);
    for (int i = node.First; i < node.First + node.Count; ++i) {
        const Shape& s = mShapes[i];
        node.Low = glm::min(node.Low, glm::min(s.A, glm::min(s.A + s.Ab, s.A + s.Ac)));
        node.High = glm::max(node.High, glm::max(s.A, glm::max(s.A + s.Ab, s.A + s.Ac)));
    }
    const int first = node.First, count = node.Count;
    // Nodes with up to three triangles stay leaves. The depth limit also bounds how many nodes can
    // wait in Find, whose list has a fixed size.
    if (count > 3 && depth < 60) {
        const Vector3 size = node.High - node.Low;
        int axis = size.y > size.z ? 1 : 2;  // the longest axis of the node, along which it is split
        if (size.x > size.y && size.x > size.z) axis = 0;
        const auto middle = [&](const Shape& s) { return s.A[axis] + (s.Ab[axis] + s.Ac[axis]) / 3; };
        std::sort(mShapes.begin() + first, mShapes.begin() + first + count,
            [&](const Shape& a, const Shape& b) { return middle(a) < middle(b); });
        // Splits the node where rays will need the least time for the two halves. The estimate for each half is the
        // surface of its box, multiplied by its number of triangles.
        std::vector<float> weights(static_cast<size_t>(count));
        // The forward pass adds the cost of the triangles before each cut, the backward pass that
        // of the triangles after it. With four triangles, weights[1] becomes the surface around
        // the first one times 1 plus the surface around the last three times 3.
        for (const bool isBackward : {false, true}) {
            Vector3 low(1e9f), high(-1e9f);
            for (int i = 0; i < count; ++i) {
                const int at = isBackward ? count - 1 - i : i;
                const Shape& s = mShapes[static_cast<size_t>(first + at)];
                low = glm::min(low, glm::min(s.A, glm::min(s.A + s.Ab, s.A + s.Ac)));
                high = glm::max(high, glm::max(s.A, glm::max(s.A + s.Ab, s.A + s.Ac)));
                const Vector3 d = high - low;
                // the number of triangles before the cut
                const size_t cut = static_cast<size_t>(isBackward ? at : at + 1);
                if (cut < weights.size())
                    weights[cut] += (d.x * d.y + d.y * d.z + d.z * d.x) * static_cast<float>(i + 1);
            }
        }
        // Place 0 is left out, as a cut there would leave one half empty and the node would never
        // get smaller.
        const int half = static_cast<int>(std::min_element(weights.begin() + 1, weights.end()) - weights.begin());
        // A count of 0 marks a node with children. First then names the first child, and the
        // second child directly follows it, so both must be added together before either is split.
        node.First = static_cast<int>(mNodes.size());
        node.Count = 0;
        mNodes.push_back({{}, {}, first, half});
        mNodes.push_back({{}, {}, first + half, count - half});
    }
    mNodes[index] = node;
    if (node.Count > 0) return;
    Split(node.First, depth + 1);
    Split(node.First + 1, depth + 1);
}

// Turns nodes with two child nodes into nodes with four, since the processor can test four at once.
int RayTree::Widen(int index) {
    const auto surface = [&](int part) {
        const Vector3 size = mNodes[part].High - mNodes[part].Low;
        return mNodes[part].Count > 0 ? -1.0f : size.x * size.y + size.y * size.z + size.z * size.x;
    };
    // Starts with the node itself and keeps replacing the part with the largest surface by its two
    // children. Leaves count as -1, so when the largest part is a leaf, only leaves remain and the
    // loop ends early.
    std::vector<int> parts{index};
    while (parts.size() < WIDTH) {
        const auto largest = std::ranges::max_element(parts, {}, surface);
        if (mNodes[*largest].Count > 0) break;
        const int half = *largest = mNodes[*largest].First;
        parts.push_back(half + 1);
    }
    const int made = static_cast<int>(mFours.size());
    // The place is taken before the children are made, so the root gets index 0, where Find
    // begins.
    mFours.emplace_back();
    for (size_t i = 0; i < parts.size(); ++i) {
        const Node& part = mNodes[parts[i]];
        // The call may add to mFours and move it, so the reference to the node is taken only
        // afterwards.
        const int first = part.Count > 0 ? part.First : Widen(parts[i]);
        FourNodes& four = mFours[made];
        for (int axis = 0; axis < 3; ++axis)
            four.Ends[0][axis][i] = part.Low[axis], four.Ends[1][axis][i] = part.High[axis];
        four.First[i] = first;
        four.Count[i] = part.Count;
    }
    return made;
}

// Solves for the distance along the ray and the place u, v within the triangle. A positive turn
// means the ray runs against the normal and meets the front; a negative one means it comes from
// behind. The hit changes only if this one is closer.
void RayTree::Meet(const Shape& shape, const Vector3& from, const Vector3& direction, Hit& hit) {
    const Vector3 p = glm::cross(direction, shape.Ac);
    const float turn = glm::dot(shape.Ab, p);
    if (std::abs(turn) < 1e-12f) return;
    const Vector3 to = from - shape.A;
    const float u = glm::dot(to, p) / turn;
    if (u < 0 || u > 1) return;
    const Vector3 q = glm::cross(to, shape.Ab);
    const float v = glm::dot(direction, q) / turn;
    if (v < 0 || u + v > 1) return;
    const float distance = glm::dot(shape.Ac, q) / turn;
    if (distance > 0 && distance < hit.Distance) hit = {distance, shape.Index, turn < 0};
}

RayTree::Hit RayTree::Find(const Vector3& from, const Vector3& direction, float most, Want want) const {
    Hit hit{most};
    // A component of 0 gives infinity here, which the comparisons in the box test below can deal
    // with.
    const Vector3 inverse = 1.0f / direction;
    struct Open {
        float Enter;
        int First, Count;
    } open[256];
    int count = 0;
    if (!mFours.empty()) open[count++] = {0, 0, 0};
    while (count > 0) {
        const Open next = open[--count];
        // A closer hit may have been found since this node was put on the list.
        if (next.Enter > hit.Distance) continue;
        for (int i = next.First; i < next.First + next.Count; ++i) {
            Meet(mShapes[i], from, direction, hit);
            if (want == Want::ANY && hit.Triangle >= 0) return hit;
        }
        if (next.Count > 0) continue;
        const FourNodes& four = mFours[next.First];
        // Starting with the range from 0 to the best hit drops boxes that lie behind the origin or
        // beyond that hit.
        Four enter{}, leave = Four{} + hit.Distance;
        for (int axis = 0; axis < 3; ++axis) {
            const bool isBackward = inverse[axis] < 0;
            const Four near = (four.Ends[isBackward][axis] - from[axis]) * inverse[axis],
                       far = (four.Ends[!isBackward][axis] - from[axis]) * inverse[axis];
            // If the ray runs parallel to a side and starts exactly on it, the product is not a
            // number. The comparison is then false and the old limit stays, so the order of the
            // operands matters.
            enter = near > enter ? near : enter;
            leave = far < leave ? far : leave;
        }
        // Only the children of this node are sorted among themselves; nodes that already waited
        // stay below them.
        const int first = count;
        for (int i = 0; i < WIDTH; ++i) {
            if (enter[i] > leave[i] || four.First[i] < 0) continue;
            int at = count++;  // the nearest node is put last, so it is looked at first
            for (; at > first && open[at - 1].Enter < enter[i]; --at) open[at] = open[at - 1];
            open[at] = {enter[i], four.First[i], four.Count[i]};
        }
    }
    return hit;
}

// ---- Baked light ----

namespace {

struct SkyVisibility {
    float Open;    // how much of the sky's light reaches the point, from 0 to 1
    float Buried;  // the share of rays that hit the inside of another part
    // One value from 0 to 15 for each of eight directions of the sun around the ship. They stay 0
    // if the sun was not asked for or the point is buried.
    std::array<uint8_t, 8> Sun{};
};

// Keeps the light that was computed for a hull, since all paints of the hull share it.
class LightCache {
public:
    using Skies = std::unordered_map<uint64_t, SkyVisibility>;

    // Returns a copy, so that a baker can read and extend it without holding the lock. If two
    // bakers work on the same hull, the last one to finish replaces the entry.
    static Skies Find(uint64_t hull) {
        std::lock_guard guard(sLock);
        const auto found = sHulls.find(hull);
        return found == sHulls.end() ? Skies() : found->second;
    }

    static void Keep(uint64_t hull, Skies&& skies) {
        std::lock_guard guard(sLock);
        sHulls[hull] = std::move(skies);
    }

    // Covers only the positions and normals, in their order, as paint and texture coordinates have
    // no influence on the rays. The use keeps results with 16 rays and no sun apart from those
    // with 60 rays.
    static uint64_t DigestOf(const Corners& corners, float size, uint64_t use) {
        uint64_t digest = use;
        const auto add = [&](float number) {
            digest = (digest ^ std::bit_cast<uint32_t>(number)) * 0x9E3779B97F4A7C15ULL;
            digest ^= digest >> 31;
        };
        add(size);
        for (const Corner& corner : corners)
            for (int i = 0; i < 3; ++i) add(corner.Position[i]), add(corner.Normal[i]);
        return digest;
    }
private:
    static inline std::mutex sLock;
    static inline std::unordered_map<uint64_t, Skies> sHulls;
};

// Finds with rays how much light reaches a point of the ship, and whether it lies inside another part.
class OcclusionBaker {
public:
    enum class For { HIDDEN, LIGHT };

    // The rays are spread over a disk and lifted onto the half sphere, so a plain average already
    // weights them by their angle. Of 60 rays the first has a height of about 0.996 and the last
    // about 0.09.
    OcclusionBaker(const Corners& corners, float size, For use)
        : mTree(corners), mSize(size), mHasSun(use == For::LIGHT), mRays(use == For::LIGHT ? 60 : 16),
          mHull(LightCache::DigestOf(corners, size, mHasSun)), mKnown(LightCache::Find(mHull)) {
        const auto count = static_cast<float>(mRays.size());
        // More rays lie near the normal, since light from there counts more.
        for (size_t i = 0; i < mRays.size(); ++i) {
            const float r = (static_cast<float>(i) + 0.5f) / count, turn = static_cast<float>(i) * 2.39996323f;
            mRays[i] = {std::sqrt(r) * std::cos(turn), std::sqrt(r) * std::sin(turn), std::sqrt(1 - r)};
        }
    }

    ~OcclusionBaker() { LightCache::Keep(mHull, std::move(mKnown)); }

    // Points that round to the same key share one result, so corners that meet at a position with
    // the same normal cost rays only once. The key fits its 16 bits while positions stay within
    // about 2.7 times the size.
    SkyVisibility At(const Vector3& position, const Vector3& normal) {
        struct Key {
            int16_t N[6];
        } key;

        for (int i = 0; i < 3; ++i) {
            key.N[i] = static_cast<int16_t>(std::lround(position[i] / mSize * 12000));
            key.N[i + 3] = static_cast<int16_t>(std::lround(normal[i] * 20));
        }
        uint64_t hash = 1469598103934665603ULL;
        for (int16_t n : key.N) {
            hash = (hash ^ static_cast<uint16_t>(n)) * 1099511628211ULL;
            hash ^= hash >> 29;
        }
        const auto [found, isNew] = mKnown.try_emplace(hash);
        if (!isNew) return found->second;
        // Any direction at right angles to the normal will do. The second axis is for normals
        // close to z, where the first cross product would almost vanish.
        const Vector3 side = glm::normalize(
            std::abs(normal.z) < 0.9f ? glm::cross(normal, Vector3(0, 0, 1)) : glm::cross(normal, Vector3(1, 0, 0)));
        const Vector3 other = glm::cross(normal, side);
        // Starts slightly above the surface, so the rays don't hit the triangle the point lies on.
        const Vector3 from = position + normal * (mSize * 0.0012f);
        const float reach = mSize * 0.22f;
        SkyVisibility sky{0, 0};
        for (const Vector3& ray : mRays) {
            const RayTree::Hit hit = mTree.Find(from, side * ray.x + other * ray.y + normal * ray.z, reach);
            // A hit from behind means the ray began inside a part. A hit from the front still lets
            // some light through, more the farther away it is: at half the reach it counts 0.5 ^
            // 0.75 * 0.9, about 0.54.
            if (hit.Triangle < 0) sky.Open += 1;
            else if (hit.IsBack) sky.Buried += 1;
            else sky.Open += std::pow(hit.Distance / reach, 0.75f) * 0.9f;
        }
        sky.Open /= static_cast<float>(mRays.size());
        sky.Buried /= static_cast<float>(mRays.size());
        if (!mHasSun || sky.Buried > 0.3f) return found->second = sky;
        for (size_t i = 0; i < 8; ++i) {  // four rays for each direction: a light with some width gives soft shadows
            float lit = 0;
            constexpr float SPREAD[][2] = {{-0.3f, -0.05f}, {-0.1f, 0.09f}, {0.1f, -0.09f}, {0.3f, 0.05f}};
            for (const auto& [aside, higher] : SPREAD) {
                // The directions are 45 degrees apart, beginning at +y. SUN_HEIGHT plus the
                // largest offset of 0.09 must not exceed 1, or the square root has no result.
                const float turn = static_cast<float>(i) * 0.78539816f + aside, up = SUN_HEIGHT + higher,
                            flat = std::sqrt(1 - up * up);
                const Vector3 ray(-std::sin(turn) * flat, std::cos(turn) * flat, up);
                // A surface that faces away from the light is dark anyway. It counts as lit here, since the surfaces
                // beside it would become darker otherwise.
                const bool isAway = glm::dot(ray, normal) < 0;
                if (isAway || mTree.Find(from, ray, mSize * 0.5f, RayTree::Want::ANY).Triangle < 0) lit += 0.25f;
            }
            // Rounds to the 16 steps from 0 to 15: one free ray of four gives 3.75 and is stored
            // as 4, two give 8, three give 11 and four give 15.
            sky.Sun[i] = static_cast<uint8_t>(lit * 15 + 0.5f);
        }
        return found->second = sky;
    }

private:
    // The order of these members matters, since they are set up in it: the digest in mHull needs
    // mHasSun, and mKnown is looked up with mHull.
    RayTree mTree;
    float mSize;
    bool mHasSun;
    std::vector<Vector3> mRays;
    const uint64_t mHull;
    LightCache::Skies mKnown;
};

// The tangent, sun and turret are taken from the first corner and not averaged. BakeLight computes
// the light and sun of new corners again after each round.
Corner Between(const Corner& a, const Corner& b) {
    Corner middle = a;
    middle.Position = (a.Position + b.Position) * 0.5f;
    middle.Normal = glm::normalize(a.Normal + b.Normal);
    middle.Uv = (a.Uv + b.Uv) * 0.5f;
    middle.Paint = (a.Paint + b.Paint) * 0.5f;
    middle.Light = (a.Light + b.Light) * 0.5f;
    return middle;
}

// Adding the two hashes makes the key the same in both directions, which is needed because
// neighbouring triangles usually run along their common edge in opposite ways. Only positions
// count, so corners with different normals or paint still find the same edge.
uint64_t EdgeKey(const Vector3& a, const Vector3& b, float size) {
    const auto key = [&](const Vector3& p) {
        uint64_t hash = 7;
        for (int i = 0; i < 3; ++i) {
            hash = (hash ^ static_cast<uint64_t>(static_cast<int64_t>(std::lround(p[i] / size * 20000)) + 100000))
                * 0x9E3779B97F4A7C15ULL;
            hash ^= hash >> 31;
        }
        return hash;
    };
    return key(a) + key(b);
}

}  // namespace

// Expects three corners for each triangle, and triangles with some area, as Append makes them. The
// order of the kept triangles doesn't change.
void DropHidden(Corners& corners, float size) {
    OcclusionBaker baker(corners, size, OcclusionBaker::For::HIDDEN);
    Corners kept;
    for (size_t i = 0; i < corners.size(); i += 3) {
        const Corner* c = &corners[i];
        const Vector3 normal = glm::normalize(glm::cross(c[1].Position - c[0].Position, c[2].Position - c[0].Position));
        const Vector3 middle = (c[0].Position + c[1].Position + c[2].Position) / 3.0f;
        bool isSeen = baker.At(middle, normal).Buried < 0.55f;
        // Large triangles may be buried in the middle and still show at the rim, so the corners
        // and edge middles are tried as well. They are pulled 8 percent inward to lie within the
        // triangle, and one visible point is enough to keep it.
        for (int k = 0; k < 3 && !isSeen; ++k)
            isSeen = baker.At(glm::mix(c[k].Position, middle, 0.08f), normal).Buried < 0.55f
                || baker.At(glm::mix((c[k].Position + c[(k + 1) % 3].Position) * 0.5f, middle, 0.08f), normal).Buried
                    < 0.55f;
        if (isSeen) kept.insert(kept.end(), c, c + 3);
    }
    corners = std::move(kept);
}

// The baker keeps its rays on the triangles as they were at the start. That stays right while
// edges are split, since splitting adds corners but doesn't move the surface.
void BakeLight(Corners& corners, float size, size_t mostTriangles) {
    OcclusionBaker baker(corners, size, OcclusionBaker::For::LIGHT);
    const auto bake = [&](Corners& all) {
        for (size_t i = 0; i < all.size(); i += 3) {
            const Vector3 middle = (all[i].Position + all[i + 1].Position + all[i + 2].Position) / 3.0f;
            for (size_t k = i; k < i + 3; ++k) {
                SkyVisibility sky = baker.At(all[k].Position, all[k].Normal);
                // A corner inside another part takes the light of a point beside it.
                for (float pull : {0.2f, 0.45f, 0.75f}) {
                    // Stops at the first point that is clear enough. If even the last pull of 0.75
                    // is buried, its result is used anyway.
                    if (sky.Buried < 0.3f) break;
                    sky = baker.At(glm::mix(all[k].Position, middle, pull), all[k].Normal);
                }
                // Buried rays add nothing to Open, so part of their share is given back: Open 0.5
                // with Buried 0.25 becomes 0.5 / 0.85, about 0.59.
                all[k].Light = std::min(sky.Open / std::max(1 - sky.Buried * 0.6f, 0.3f), 1.0f);
                all[k].Sun = sky.Sun;
            }
        }
    };
    bake(corners);
    for (int round = 0; round < 4; ++round) {
        struct Edge {
            uint64_t Key;
            float Worth;
        };

        std::unordered_map<uint64_t, float> worth;
        for (size_t i = 0; i < corners.size(); i += 3) {
            for (size_t k = 0; k < 3; ++k) {
                const Corner &a = corners[i + k], &b = corners[i + (k + 1) % 3];
                const float length = glm::distance(a.Position, b.Position) / size;
                if (length < 0.022f) continue;
                const Corner middle = Between(a, b);
                const SkyVisibility sky = baker.At(middle.Position, middle.Normal);
                if (sky.Buried > 0.3f) continue;
                // Compares the light measured in the middle of the edge with what blending its two
                // ends would show. The sun adds little for each direction, at most 15 * 0.0022 =
                // 0.033, so a change in one direction alone stays below the limit of 0.06.
                float error = std::abs(sky.Open - middle.Light);
                for (size_t s = 0; s < 8; ++s)
                    error += std::abs(static_cast<float>(sky.Sun[s]) - static_cast<float>(a.Sun[s] + b.Sun[s]) / 2)
                        * 0.0022f * std::max(a.Normal.z, 0.2f);
                // Triangles on both sides may judge the edge differently because of their normals;
                // the larger error counts for both.
                float& known = worth[EdgeKey(a.Position, b.Position, size)];
                known = std::max(known, error > 0.06f ? error * std::sqrt(length) : 0.0f);
            }
        }
        std::vector<Edge> edges;
        for (const auto& [key, value] : worth)
            if (value > 0) edges.push_back({key, value});
        // Equal worth is ordered by key, as the order of the map is not fixed and the choice of
        // edges would otherwise depend on it.
        std::sort(edges.begin(), edges.end(),
            [](const Edge& a, const Edge& b) { return a.Worth != b.Worth ? a.Worth > b.Worth : a.Key < b.Key; });
        // The first three rounds spend about half of what is left, so later rounds can refine the
        // new edges, and the last may spend all. With 1000 triangles left, an early round splits
        // up to 250 edges and the last one up to 500.
        const size_t triangles = corners.size() / 3, left = mostTriangles > triangles ? mostTriangles - triangles : 0;
        // Splitting an edge adds two triangles, since most edges belong to two triangles.
        edges.resize(std::min(edges.size(), left / 2 * (round == 3 ? 2 : 1) / 2));
        if (edges.empty()) break;
        std::unordered_map<uint64_t, bool> split;
        for (const Edge& edge : edges) split[edge.Key] = true;
        Corners next;
        for (size_t i = 0; i < corners.size(); i += 3) {
            Corner c[] = {corners[i], corners[i + 1], corners[i + 2]};
            bool isSplit[3];
            int count = 0;
            // The choice is made by edge and not by triangle, so both neighbours split a common
            // edge at the same point and no gap opens between them.
            for (int k = 0; k < 3; ++k)
                count += isSplit[k] = split.contains(EdgeKey(c[k].Position, c[(k + 1) % 3].Position, size));
            const auto add = [&](const Corner& x, const Corner& y, const Corner& z) {
                next.insert(next.end(), {x, y, z});
            };
            const Corner ab = Between(c[0], c[1]), bc = Between(c[1], c[2]), ca = Between(c[2], c[0]);
            const Corner middles[] = {ab, bc, ca};
            if (count == 0) add(c[0], c[1], c[2]);
            else if (count == 3) {
                add(c[0], ab, ca);
                add(ab, c[1], bc);
                add(ca, bc, c[2]);
                add(ab, bc, ca);
            } else
                for (int k = 0; k < 3; ++k) {
                    const Corner &a = c[k], &b = c[(k + 1) % 3], &d = c[(k + 2) % 3];
                    // One split edge: the triangle is cut in two from the new point to the
                    // opposite corner.
                    if (count == 1 && isSplit[k]) {
                        add(a, middles[k], d);
                        add(middles[k], b, d);
                    }
                    // Two split edges: a and b are the ends of the whole edge. The tip at d is cut
                    // off, and the remaining four-sided piece becomes two triangles, all in the
                    // original turning direction.
                    if (count == 2 && !isSplit[k]) {
                        const Corner &bd = middles[(k + 1) % 3], &da = middles[(k + 2) % 3];
                        add(bd, d, da);
                        add(a, b, bd);
                        add(a, bd, da);
                    }
                }
        }
        corners = std::move(next);
        // New corners only have blended light so far, and the next round compares against measured
        // values. Points already known are looked up, so mostly the new ones cost rays.
        bake(corners);
    }
}

}  // namespace qd::ships
