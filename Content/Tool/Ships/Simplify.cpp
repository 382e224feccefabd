/*
 * Thins a triangle mesh by pulling the two ends of an edge into one point, cheapest edge first,
 * until few enough points are left. A point carries the summed squared distances to the planes
 * that once met there, and a join adds both sums, so loss is measured against the first shape.
 * Consider prices an edge and queues it, Run takes the cheapest, Folds may refuse it, and Join
 * changes points, faces and errors. Outdated entries stay queued and are known by their version
 * numbers. Vanished faces are only marked until Run builds the final mesh.
 */
#include "Content/Tool/Ships/Simplify.h"
#include <algorithm>
#include <queue>
#include <set>

namespace qd::ships {

// Neighbouring triangles with the same winding run along their common edge in opposite directions,
// so an edge is open if its reverse is unknown. A lone triangle 0, 1, 2 gives all three of its
// edges.
std::vector<std::pair<int, int>> Triangles::FindEdges() const {
    std::set<std::pair<int, int>> known;
    for (const auto& face : Faces)
        for (size_t i = 0; i < 3; ++i) known.emplace(face[i], face[(i + 1) % 3]);
    std::vector<std::pair<int, int>> open;
    for (const auto& [a, b] : known)
        if (!known.contains({b, a})) open.emplace_back(a, b);
    return open;
}

namespace {

// The sum of squared distances to planes.
struct Error {
    glm::dmat3 Square{0};
    glm::dvec3 Line{0};
    double Rest = 0;
    // Expands weight * (normal·p + distance)² into a matrix, a vector and a number, so that many
    // planes fit into one Error. For the plane z = 2 with weight 1, At gives 25 - 20 + 4 = 9 at z
    // = 5, which is 3². `normal` must have length 1.
    void AddPlane(const glm::dvec3& normal, const glm::dvec3& point, double weight) {
        const double distance = -glm::dot(normal, point);
        Square += glm::outerProduct(normal, normal) * weight;
        Line += normal * (distance * weight);
        Rest += distance * distance * weight;
    }
    void Add(const Error& other) { Square += other.Square, Line += other.Line, Rest += other.Rest; }
    double At(const glm::dvec3& point) const { return glm::dot(point, Square * point) + 2 * glm::dot(Line, point) + Rest; }
};

class Simplifier {
public:
    explicit Simplifier(Triangles& shape) : mShape(shape), mErrors(shape.Points.size()), mFaces(shape.Points.size()), mVersions(shape.Points.size()) {
        for (size_t face = 0; face < shape.Faces.size(); ++face) {
            const auto& [a, b, c] = shape.Faces[face];
            const glm::dvec3 across = glm::cross(At(b) - At(a), At(c) - At(a));
            const double area = glm::length(across);
            // The weight is twice the triangle's area, so large faces resist more than small ones.
            // A triangle without area has no normal and would cause a division by zero; it is
            // still listed with its corners.
            for (int corner : {a, b, c}) {
                mFaces[Index(corner)].push_back(static_cast<int>(face));
                if (area > 0) mErrors[Index(corner)].AddPlane(across / area, At(a), area);
            }
        }
        constexpr double OUTLINE = 3;                   // counts more than what lies inside
        // An open edge gets a plane through itself and the z axis, which keeps the outline seen
        // along z in place. An edge parallel to z has no such plane and is left out. The squared
        // length makes the weight comparable with an area.
        for (const auto& [a, b] : shape.FindEdges()) {
            const glm::dvec3 way = At(b) - At(a);
            const glm::dvec3 aside = glm::cross(way, glm::dvec3(0, 0, 1));
            if (glm::length(aside) > 0)
                for (int end : {a, b}) mErrors[Index(end)].AddPlane(glm::normalize(aside), At(a), glm::dot(way, way) * OUTLINE);
        }
        mLeft = static_cast<size_t>(std::ranges::count_if(mFaces, [](const auto& faces) { return !faces.empty(); }));
    }
    void Run(size_t mostPoints) {
        // The first round drops edges whose join would turn a triangle over, so the second must
        // queue all edges anew. If the first round has reached the goal, the second joins nothing.
        for (bool mayFold : {false, true}) {            // only where nothing else is left
            for (const auto& face : mShape.Faces)
                for (size_t i = 0; i < 3 && face[0] != NONE; ++i) Consider(face[i], face[(i + 1) % 3]);
            while (mLeft > mostPoints && !mEdges.empty()) {
                const Edge edge = mEdges.top();
                mEdges.pop();
                // A differing version means that an end has moved or gone since the edge was
                // priced. Join has already queued new prices for the edges around the moved point.
                if (edge.VersionA == mVersions[Index(edge.A)] && edge.VersionB == mVersions[Index(edge.B)] && (mayFold || !Folds(edge))) Join(edge);
            }
        }
        std::vector<int> places(mShape.Points.size(), -1);
        Triangles left;
        for (const auto& face : mShape.Faces) {
            if (face[0] == NONE) continue;
            // Numbers points in the order in which faces first use them, so points without a face
            // drop out and the old indices no longer hold.
            for (int point : face)
                if (int& place = places[Index(point)]; place < 0) place = left.Add(mShape.Points[Index(point)]);
            left.Faces.push_back({places[Index(face[0])], places[Index(face[1])], places[Index(face[2])]});
        }
        mShape = std::move(left);
    }

private:
    static constexpr int NONE = -1;                     // of faces that have gone
    struct Edge {
        double Cost;
        int A, B, VersionA, VersionB;
        glm::dvec3 Place;
        // Turned round because std::priority_queue puts the greatest element on top, and Run needs
        // the cheapest.
        bool operator<(const Edge& other) const { return Cost > other.Cost; }
    };
    static size_t Index(int point) { return static_cast<size_t>(point); }
    glm::dvec3 At(int point) const { return glm::dvec3(mShape.Points[Index(point)]); }
    void Consider(int a, int b) {
        Error error = mErrors[Index(a)];
        error.Add(mErrors[Index(b)]);
        std::vector<glm::dvec3> places{At(a), At(b), (At(a) + At(b)) * 0.5};
        const double turn = glm::determinant(error.Square);
        // The determinant grows with the cube of the matrix's size, so this test doesn't depend on
        // scale. On flat ground or along a straight crease, many places are equally good and the
        // matrix can't be inverted reliably; then just the ends and the middle compete.
        if (const double size = glm::length(error.Square[0]) + glm::length(error.Square[1]) + glm::length(error.Square[2]); turn > 1e-6 * size * size * size) {
            const glm::dvec3 best = glm::inverse(error.Square) * -error.Line;
            // Nearly parallel planes can put the best place far away, which would draw out a
            // spike.
            if (glm::distance(best, places[2]) < 2 * glm::distance(At(a), At(b))) places.push_back(best);
        }
        const glm::dvec3 place = *std::ranges::min_element(places, {}, [&](const glm::dvec3& point) { return error.At(point); });
        // Rounding can push the error slightly below zero. The small share of the length decides
        // between edges that cost nothing, as on flat ground, so that short ones go first.
        mEdges.push({std::max(error.At(place), 0.0) + 1e-7 * glm::distance(At(a), At(b)), a, b, mVersions[Index(a)], mVersions[Index(b)], place});
    }
    bool Folds(const Edge& edge) const {                // a triangle would turn over
        for (const auto& [moved, other] : {std::pair(edge.A, edge.B), {edge.B, edge.A}})
            for (int index : mFaces[Index(moved)]) {
                const auto& face = mShape.Faces[Index(index)];
                // Faces that hold both ends vanish in the join, so they can't turn over.
                if (face[0] == NONE || std::ranges::find(face, other) != face.end()) continue;
                std::array<glm::dvec3, 3> now{At(face[0]), At(face[1]), At(face[2])}, then = now;
                for (size_t i = 0; i < 3; ++i)
                    if (face[i] == moved) then[i] = edge.Place;
                const glm::dvec3 before = glm::cross(now[1] - now[0], now[2] - now[0]), after = glm::cross(then[1] - then[0], then[2] - then[0]);
                // True if the normal turns by more than about 84 degrees, whose cosine is 0.1.
                if (glm::dot(before, after) < 0.1 * glm::length(before) * glm::length(after)) return true;
            }
        return false;
    }
    // A survives at the new place and takes over B's faces and errors. A face that would then hold
    // A twice has collapsed and is marked. Other points may still list it, which is why readers of
    // mFaces test for NONE.
    void Join(const Edge& edge) {
        mShape.Points[Index(edge.A)] = Vector3(edge.Place);
        mErrors[Index(edge.A)].Add(mErrors[Index(edge.B)]);
        std::vector<int> kept;
        for (int end : {edge.A, edge.B})
            for (int index : mFaces[Index(end)]) {
                auto& face = mShape.Faces[Index(index)];
                if (face[0] == NONE) continue;
                std::ranges::replace(face, edge.B, edge.A);
                if (std::ranges::count(face, edge.A) > 1) face.fill(NONE);
                else if (std::ranges::find(kept, index) == kept.end()) kept.push_back(index);
            }
        mFaces[Index(edge.A)] = std::move(kept);
        mFaces[Index(edge.B)].clear();
        ++mVersions[Index(edge.A)], ++mVersions[Index(edge.B)];
        --mLeft;
        for (int index : mFaces[Index(edge.A)])
            for (int point : mShape.Faces[Index(index)])
                if (point != edge.A) Consider(edge.A, point);
    }

    Triangles& mShape;
    std::vector<Error> mErrors;                         // of each point
    std::vector<std::vector<int>> mFaces;
    std::vector<int> mVersions;
    std::priority_queue<Edge> mEdges;
    size_t mLeft = 0;
};

}  // namespace

// `shape` is replaced as a whole. If it already has few enough points, its triangles stay, but
// points are renumbered and unused ones dropped.
void Simplify(Triangles& shape, size_t mostPoints) { Simplifier(shape).Run(mostPoints); }

}  // namespace qd::ships
