#pragma once
#include "Platform/Base/Object.h"
#include "Platform/Graphics/GlObject.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Shapes.h"
#include <cstddef>
#include <span>
#include <vector>

namespace qd {

// What a part of a vertex means. Shaders find the part by this.
enum class VertexChannel : uint8_t { POSITION, NORMAL, TANGENT, COLOR, UV, UV1, UV2, BONE, SUN };

struct VertexPart {
    // This value of `Floats` means that the part consists of four bytes. Shaders read each byte as a number from 0 to
    // 1.
    static constexpr uint8_t BYTES = 0;
    VertexChannel Channel;
    uint8_t Floats = BYTES;
    constexpr size_t Size() const { return Floats == BYTES ? 4 : Floats * sizeof(float); }
    bool operator==(const VertexPart&) const = default;
};

// A vertex is a struct whose `PARTS` lists all fields in order. There may be no gaps between fields. Each kind of mesh
// has its own struct.
template <class V>
concept Vertex = std::is_standard_layout_v<V> && std::is_trivially_destructible_v<V> && [] {
    size_t size = 0;
    for (const VertexPart& part : V::PARTS) size += part.Size();
    return size == sizeof(V);
}();

// The vertex of sprites, texts, lines and widgets.
struct SpriteVertex {
    Vector3 Position;
    Vector2 Uv;
    Color32 Tint;
    static constexpr VertexPart PARTS[] = {
        {VertexChannel::POSITION, 3}, {VertexChannel::UV, 2}, {VertexChannel::COLOR}};
};

constexpr int MAX_BONES = 30;

struct ModelVertex {
    Vector3 Position;
    Vector3 Normal;
    Vector4 Tangent;
    Vector2 Uv;
    Color32 Tint = {255, 255, 255};
    float Bone = 0;
    Color32 Sun = {255, 255, 255, 255};  // how much light reaches the vertex from 8 directions: see `SHIP_VERTEX`
    static constexpr VertexPart PARTS[] = {{VertexChannel::POSITION, 3}, {VertexChannel::NORMAL, 3},
        {VertexChannel::TANGENT, 4}, {VertexChannel::UV, 2}, {VertexChannel::COLOR}, {VertexChannel::BONE, 1},
        {VertexChannel::SUN}};
};

enum class MeshShape { TRIANGLES, QUADS, LINES };

struct QuadRange {
    size_t First = 0;
    size_t Count = ~size_t(0);  // the number of quads; by default all from `First` on
};

// Triangles that renderers draw. A mesh keeps its vertices in memory, and copies them to the graphics device when it is
// next drawn after a change. Filling it again allocates no memory. Main thread only.
class Mesh : public ZelObject {
public:
    template <Vertex V> void SetVertices(std::span<const V> vertices) {
        std::copy(vertices.begin(), vertices.end(), Reserve<V>(vertices.size()).begin());
        SetVertexCount(vertices.size());
    }
    template <Vertex V> std::span<const V> Vertices() const {
        if (!Holds(V::PARTS)) return {};
        return {reinterpret_cast<const V*>(mMemory.data()), mVertexCount};
    }
    size_t VertexCount() const { return mVertexCount; }
    // Changes with every change of this mesh, and is never the same as another mesh's number.
    uint64_t Revision() const { return mRevision; }

    void SetTriangles(std::span<const uint32_t> indices);
    std::span<const uint32_t> Triangles() const { return mTriangles; }
    // Says what the vertices form if there is no list of triangles: quads (four vertices each, see `QuadWriter`),
    // triangles (three) or lines (two).
    void SetShape(MeshShape shape) { mShape = shape; }
    MeshShape Shape() const { return mShape; }

    const Bounds& GetBounds() const { return mBounds; }
    void SetBounds(const Bounds& bounds) { mBounds = bounds; }
    void CalculateBounds();
    // For each bone, the matrix that converts from the mesh's coordinates to those of the bone in its initial position.
    std::span<const Matrix4> BindPoses() const { return mBindPoses; }
    void SetBindPoses(std::vector<Matrix4> poses) { mBindPoses = std::move(poses); }
    void Clear();

    // Returns memory for at least `count` vertices, including the existing ones. Call `SetVertexCount` after writing.
    template <Vertex V> std::span<V> Reserve(size_t count) {
        std::byte* memory = Reserve(V::PARTS, sizeof(V), count);
        return {reinterpret_cast<V*>(memory), mMemory.size() / sizeof(V)};
    }
    void SetVertexCount(size_t count);
    // Returns some of the vertices, so that the caller can change them. Only they and a few around them are copied to
    // the graphics device again.
    template <Vertex V> std::span<V> Change(size_t first, size_t count) {
        if (count) MarkChanged(first, first + count - 1);
        return std::span(reinterpret_cast<V*>(mMemory.data()), mVertexCount).subspan(first, count);
    }

    // Returns false if there is nothing to draw.
    bool Draw(const QuadRange& part);

private:
    std::byte* Reserve(std::span<const VertexPart> parts, size_t size, size_t count);
    bool Holds(std::span<const VertexPart> parts) const {
        return std::equal(parts.begin(), parts.end(), mParts.begin(), mParts.end());
    }
    void MarkChanged(size_t first, size_t last);
    void CountChange() { mRevision = ++sLastRevision; }
    void SendChanged();
    void Prepare();

    std::span<const VertexPart> mParts;
    std::vector<std::byte> mMemory;  // has room for more vertices than `mVertexCount`
    size_t mVertexSize = 0;
    size_t mVertexCount = 0;
    std::vector<uint32_t> mTriangles;
    MeshShape mShape = MeshShape::QUADS;
    Bounds mBounds;
    std::vector<Matrix4> mBindPoses;
    static inline uint64_t sLastRevision = 0;
    uint64_t mRevision = 0;

    bool mVerticesChanged = false;        // whether all vertices must be copied to the graphics device again
    static constexpr size_t PIECE = 256;  // changed vertices are copied in groups of this size
    std::vector<bool> mChangedPieces;
    bool mTrianglesChanged = false;
    bool mPartsChanged = true;
    GlObject mLayout;
    GlObject mVertexBuffer;
    GlObject mTriangleBuffer;
};

}  // namespace qd
