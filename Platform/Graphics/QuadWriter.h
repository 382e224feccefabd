#pragma once
#include "Platform/Graphics/Mesh.h"
#include <optional>

namespace qd {

// Replaces a mesh's content by quads. The mesh shows them when the writer is destroyed. The corners of a quad are in
// this order: bottom left, bottom right, top left, top right.
template <Vertex V> class QuadWriter {
public:
    explicit QuadWriter(Mesh& mesh) : mMesh(mesh) { Take(0); }
    QuadWriter(const QuadWriter&) = delete;
    ~QuadWriter() {
        mMesh.SetShape(MeshShape::QUADS);
        mMesh.SetVertexCount(VertexCount());
    }

    V* Add() {  // returns the four corners of a new quad, which the caller fills in
        if (mNext == mEnd) Take(VertexCount());
        return std::exchange(mNext, mNext + 4);
    }
    size_t Quads() const { return VertexCount() / 4; }

protected:
    V* TakeBack() { return mNext -= 4; }  // removes the last quad, which the next one then replaces

private:
    static constexpr size_t FIRST_QUADS = 64;
    size_t VertexCount() const { return static_cast<size_t>(mNext - mFirst); }
    void Take(size_t used) {
        mMesh.SetVertexCount(used);  // so that `Reserve` keeps these vertices if it moves the memory
        std::span<V> memory = mMesh.template Reserve<V>(std::max(used * 2, FIRST_QUADS * 4));
        mFirst = memory.data();
        mNext = mFirst + used;
        mEnd = mFirst + memory.size() / 4 * 4;
    }

    Mesh& mMesh;
    V* mFirst = nullptr;
    V* mNext = nullptr;
    V* mEnd = nullptr;
};

// Writes the quads of sprites, texts, lines and widgets.
class SpriteWriter : public QuadWriter<SpriteVertex> {
public:
    using QuadWriter::Add;
    using QuadWriter::QuadWriter;

    // `uv` is a part of the texture, measured from the bottom left. If its width or height is negative, the picture is
    // mirrored.
    void Add(const Rect& area, const Rect& uv, Color32 tint, float depth = 0) {
        Fill(Add(), area, uv, tint, depth);
        if (mClip || mFade > 0) Clip();
    }
    // Fills in the four corners of a quad, such as one returned by `Mesh::Change`.
    static void Fill(SpriteVertex* corner, const Rect& area, const Rect& uv, Color32 tint, float depth) {
        const float right = area.x + area.width, top = area.y + area.height;
        const float uvRight = uv.x + uv.width, uvTop = uv.y + uv.height;
        corner[0] = {{area.x, area.y, depth}, {uv.x, uv.y}, tint};
        corner[1] = {{right, area.y, depth}, {uvRight, uv.y}, tint};
        corner[2] = {{area.x, top, depth}, {uv.x, uvTop}, tint};
        corner[3] = {{right, top, depth}, {uvRight, uvTop}, tint};
    }
    void Add(const SpriteVertex (&corners)[4]) {  // for a rotated or slanted quad
        std::copy_n(corners, 4, Add());
        if (mClip || mFade > 0) Clip();
    }

    // Quads that are added after this are cut off outside of `area`, which is in the mesh's coordinates.
    void SetClip(const Rect& area) { mClip = area; }
    void ClearClip() { mClip.reset(); }
    // Quads that are added after this fade out at the top. `top` is where they become invisible, and `height` is the
    // height of the part that fades. If `height` is 0, nothing fades.
    void SetFade(float top, float height) {
        mTop = top;
        mFade = height;
    }

private:
    void Clip();  // clips and fades the last quad
    std::optional<Rect> mClip;
    float mTop = 0, mFade = 0;
};

}  // namespace qd
