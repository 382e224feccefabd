#pragma once
#include "Platform/Math/Vector.h"
#include <array>
#include <cstdint>
#include <string>
#include <vector>

// Parts made of triangles, with their normals and their light. Triangles that nobody can see are removed. In a ship's
// coordinates x leads to starboard, y to the bow and z up.
namespace qd::ships {

uint32_t Hash(uint32_t value);
float Random(uint32_t& state);  // returns a number from 0 to 1, which is the same on every machine

// Neighbouring faces that show one piece of a strip. Strips are long pictures in the texture of a ship, such as "hull".
struct Patch {
    std::string Strip = "hull";
    Vector3 Paint{1};
    Vector3 Root{-1};  // the paint at the patch's beginning; negative: the same as `Paint`
    // Whether the faces have their texture coordinates already: x is the length along the strip, and y goes from 0 to 1
    // across it.
    bool IsMapped = false;
    uint32_t Seed = 0;      // chooses where along the strip the patch begins
    bool IsOwners = false;  // whether it shows the colour of the ship's owner
};
struct Face {
    std::array<int, 4> Points{};
    int Count = 4;
    int Patch = 0;
    std::array<Vector2, 4> Uv{};
    std::array<float, 4> Share{};  // where along its patch each corner lies, from 0 to 1
};
struct Part {
    std::vector<Vector3> Points;
    std::vector<Face> Faces;  // their corners run counter-clockwise, seen from outside
    std::vector<Patch> Patches;
    float Crease = 40;  // degrees; faces that meet at a smaller angle look like one round surface

    int Add(const Vector3& point) {
        Points.push_back(point);
        return static_cast<int>(Points.size()) - 1;
    }
    int AddPatch(const Patch& patch) {
        Patches.push_back(patch);
        return static_cast<int>(Patches.size()) - 1;
    }
    void Quad(int a, int b, int c, int d, int patch, std::array<Vector2, 4> uv = {}) {
        Faces.push_back({{a, b, c, d}, 4, patch, uv, {}});
    }
    void Triangle(int a, int b, int c, int patch) { Faces.push_back({{a, b, c, c}, 3, patch, {}, {}}); }
    void TurnFaces();
    Vector3 AreaNormal(const Face& face) const;  // the face's normal; its length is the face's area
};

struct Corner {
    Vector3 Position, Normal;
    Vector4 Tangent;
    Vector2 Uv;
    Vector3 Paint;
    int Turret = 0;   // the number of the turret to which the corner belongs; 0: none
    float Light = 1;  // how much of the sky's light reaches the corner, from 0 to 1
    // How much light reaches the corner from eight directions, 0 to 15: the first is the bow's direction, the next lies
    // 45 degrees to port, and so on.
    std::array<uint8_t, 8> Sun{15, 15, 15, 15, 15, 15, 15, 15};
};
inline Vector4 PackedSun(const Corner& c) {
    return {c.Sun[0] + c.Sun[1] * 16, c.Sun[2] + c.Sun[3] * 16, c.Sun[4] + c.Sun[5] * 16, c.Sun[6] + c.Sun[7] * 16};
}
using Corners = std::vector<Corner>;  // three corners for each triangle

// Adds the triangles of a part to `to`. Their texture coordinates belong to the texture that all ships of a faction
// share.
void Append(const Part& part, float texelsPerUnit, int turret, Corners& to);

// Finds the triangle that a ray hits.
class RayTree {
public:
    explicit RayTree(const Corners& corners);
    struct Hit {
        float Distance = 1e9f;
        int Triangle = -1;
        bool IsBack = false;
    };
    enum class Want { NEAREST, ANY };
    Hit Find(const Vector3& from, const Vector3& direction, float most, Want want = Want::NEAREST) const;

private:
    struct Node {
        Vector3 Low, High;
        int First, Count;
    };  // if `Count` is 0, the node has two child nodes, at `First` and `First + 1`
    struct Shape {
        Vector3 A, Ab, Ac;
        int Index;
    };
    static constexpr int WIDTH = 4;
    using Four = float __attribute__((vector_size(WIDTH * sizeof(float))));
    struct FourNodes {      // laid out so that the processor compares four nodes at once
        Four Ends[2][3]{};  // the lowest and the highest x, y and z of each node
        int First[WIDTH]{-1, -1, -1, -1}, Count[WIDTH]{};
    };  // where `Count` is 0, `First` is the position of four child nodes
    void Split(int node, int depth);
    int Widen(int node);
    static void Meet(const Shape& shape, const Vector3& from, const Vector3& direction, Hit& hit);
    std::vector<Node> mNodes;
    std::vector<FourNodes> mFours;
    std::vector<Shape> mShapes;
};

void DropHidden(Corners& corners, float size);
// In battles, ships only turn about their vertical axis. So light always comes from the same height, and only its
// direction around the ship changes.
constexpr float SUN_HEIGHT = 0.64f;  // the sine of the angle between the light and the deck

// Computes `Light` and `Sun` for all corners. If the light changes along a long edge, the edge is split, as long as
// `mostTriangles` allows it.
void BakeLight(Corners& corners, float size, size_t mostTriangles);

}  // namespace qd::ships
