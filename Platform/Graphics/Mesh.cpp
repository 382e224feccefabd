#include "Platform/Graphics/Mesh.h"
#include "Platform/Graphics/Gl.h"
#include <bit>

namespace qd {
namespace {

GlObject NewBuffer() {
    GLuint name = 0;
    glGenBuffers(1, &name);
    return {name, [](unsigned freed) { glDeleteBuffers(1, &freed); }};
}

// The list of triangles that all meshes of quads share. It grows when a larger mesh is drawn.
template <class Index> struct QuadTriangles {
    static constexpr GLenum TYPE = sizeof(Index) == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
    GlObject Buffer;
    size_t Quads = 0;

    void Bind(size_t quads) {
        if (!Buffer) {
            Buffer = NewBuffer();
            Quads = 0;
        }
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Buffer.Name());
        if (quads <= Quads) return;
        Quads = std::max<size_t>(std::bit_ceil(quads), 256);
        std::vector<Index> indices;
        indices.reserve(Quads * 6);
        for (size_t first = 0; first < Quads * 4; first += 4)
            for (size_t corner : {2, 1, 0, 2, 3, 1}) indices.push_back(static_cast<Index>(first + corner));
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(Index)), indices.data(),
            GL_STATIC_DRAW);
    }

    bool Draw(size_t quads, const QuadRange& part) {
        Bind(quads);
        const size_t first = std::min(part.First, quads), count = std::min(part.Count, quads - first);
        if (count == 0) return false;
        glDrawRangeElements(GL_TRIANGLES, static_cast<GLuint>(first * 4), static_cast<GLuint>((first + count) * 4 - 1),
            static_cast<GLsizei>(count * 6), TYPE, reinterpret_cast<const void*>(first * 6 * sizeof(Index)));
        return true;
    }
};

QuadTriangles<uint16_t> sQuadTriangles;  // used for small meshes, since drivers read 16-bit indices faster
QuadTriangles<uint32_t> sManyQuadTriangles;

}  // namespace

std::byte* Mesh::Reserve(std::span<const VertexPart> parts, size_t size, size_t count) {
    if (!Holds(parts)) {
        mPartsChanged = true;
        mVertexCount = 0;
    }
    mParts = parts;
    mVertexSize = size;
    if (mMemory.size() < count * size) mMemory.resize(std::max(count, 2 * mVertexCount) * size);
    return mMemory.data();
}

void Mesh::SetVertexCount(size_t count) {
    mVertexCount = count;
    mVerticesChanged = true;
    CountChange();
}

void Mesh::SetTriangles(std::span<const uint32_t> indices) {
    mTriangles.assign(indices.begin(), indices.end());
    mTrianglesChanged = true;
    CountChange();
    mShape = MeshShape::TRIANGLES;
}

void Mesh::Clear() {
    SetVertexCount(0);
    mTriangles.clear();
    mBounds = {};
}

void Mesh::CalculateBounds() {
    mBounds = {};
    for (size_t i = 0; i < mVertexCount; ++i) {
        // A vertex always begins with its position.
        const Vector3& position = reinterpret_cast<const Vector3&>(mMemory[i * mVertexSize]);
        if (i == 0) mBounds = {position, {}};
        else mBounds.Add(position);
    }
}

void Mesh::MarkChanged(size_t first, size_t last) {
    CountChange();
    if (mChangedPieces.size() <= last / PIECE) mChangedPieces.resize(last / PIECE + 1);
    std::fill(mChangedPieces.begin() + static_cast<std::ptrdiff_t>(first / PIECE),
        mChangedPieces.begin() + static_cast<std::ptrdiff_t>(last / PIECE + 1), true);
}

void Mesh::SendChanged() {
    const auto begin = mChangedPieces.begin(), end = mChangedPieces.end();
    for (auto from = std::find(begin, end, true); from != end;) {
        const auto to = std::find(from, end, false);
        const size_t first = static_cast<size_t>(from - begin) * PIECE,
                     last = std::min(static_cast<size_t>(to - begin) * PIECE, mVertexCount);
        glBufferSubData(GL_ARRAY_BUFFER, static_cast<GLintptr>(first * mVertexSize),
            static_cast<GLsizeiptr>((last - first) * mVertexSize), mMemory.data() + first * mVertexSize);
        from = std::find(to, end, true);
    }
}

void Mesh::Prepare() {
    if (!mLayout) {
        GLuint name = 0;
        glGenVertexArrays(1, &name);
        mLayout = {name, [](unsigned freed) {
                       GlState::ForgetMesh(freed);
                       glDeleteVertexArrays(1, &freed);
                   }};
        mVertexBuffer = NewBuffer();
        mTriangleBuffer = {};
        mPartsChanged = mVerticesChanged = mTrianglesChanged = true;
    }
    GlState::BindMesh(mLayout.Name());
    glBindBuffer(GL_ARRAY_BUFFER, mVertexBuffer.Name());
    if (std::exchange(mVerticesChanged, false))
        glBufferData(
            GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mVertexCount * mVertexSize), mMemory.data(), GL_DYNAMIC_DRAW);
    else SendChanged();
    mChangedPieces.clear();
    if (std::exchange(mPartsChanged, false)) {
        for (GLuint channel = 0; channel <= static_cast<GLuint>(VertexChannel::SUN); ++channel)
            glDisableVertexAttribArray(channel);
        size_t offset = 0;
        for (const VertexPart& part : mParts) {
            const auto channel = static_cast<GLuint>(part.Channel);
            const bool isBytes = part.Floats == VertexPart::BYTES;
            glEnableVertexAttribArray(channel);
            glVertexAttribPointer(channel, isBytes ? 4 : part.Floats, isBytes ? GL_UNSIGNED_BYTE : GL_FLOAT, isBytes,
                static_cast<GLsizei>(mVertexSize), reinterpret_cast<const void*>(offset));
            offset += part.Size();
        }
    }
}

bool Mesh::Draw(const QuadRange& part) {
    if (mVertexCount == 0 || !GlObject::HasContext()) return false;
    Prepare();
    if (mShape == MeshShape::LINES) {
        glDrawArrays(GL_LINES, 0, static_cast<GLsizei>(mVertexCount));
        return true;
    }
    if (mShape == MeshShape::QUADS) {
        constexpr size_t MAX_SHARED_VERTICES = 65536;
        return mVertexCount <= MAX_SHARED_VERTICES ? sQuadTriangles.Draw(mVertexCount / 4, part)
                                                   : sManyQuadTriangles.Draw(mVertexCount / 4, part);
    }
    if (mTriangles.empty()) {  // without a list, every three vertices form a triangle
        glDrawArrays(GL_TRIANGLES, 0, static_cast<GLsizei>(mVertexCount));
        return true;
    }
    if (!mTriangleBuffer) mTriangleBuffer = NewBuffer();
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mTriangleBuffer.Name());
    if (std::exchange(mTrianglesChanged, false))
        glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mTriangles.size() * sizeof(uint32_t)),
            mTriangles.data(), GL_STATIC_DRAW);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(mTriangles.size()), GL_UNSIGNED_INT, nullptr);
    return true;
}

}  // namespace qd
