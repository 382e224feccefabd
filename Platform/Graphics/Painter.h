// Draws one mesh after another: what cameras and the interface are made of.
#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"

namespace qd {

struct DrawItem {
    Mesh* Shape = nullptr;
    QuadRange Part = {};  // if the mesh has quads for several materials: those for this one
    Material* Look = nullptr;
    const ShaderValues* Own = nullptr;  // for this draw alone; they hold over the material's
    const Matrix4* World = nullptr;     // none: the mesh is drawn where its vertices are
    std::span<const Matrix4> Bones = {};
    // The last number is the least light that any side gets. Without a light it is 1: everything is fully lit.
    Vector4 LightDirection = {0, 0, 0, 1};
    Vector4 LightColor = Vector4(1);
    Vector2 Depth = {1, 0};  // a factor for its depth on the screen, and what is added to it
};

enum class Clearing { COLOR_AND_DEPTH, DEPTH, NOTHING };

class Painter {
public:
    struct View {
        Framebuffer* Target = nullptr;
        Matrix4 ViewProjection = Matrix4(1);
        bool IsMirrored = false;      // the matrix mirrors, so triangles turn the other way round
        Vector4 Eye = {0, 0, -1, 0};  // the camera's place, or with 0 at the end the direction to it
    };
    static void Begin(const View& view);  // all that follows is drawn to this view's target
    static void End();
    static const View& Current();  // has no target outside of `Begin` and `End`
    static void Clear(Clearing what, const Color& color);
    static void Draw(const DrawItem& item);  // only after `Begin`
    // Fills a whole target with the texture, also while another one is drawn to.
    static void Cover(Framebuffer& target, const Ref<Texture>& source, Material& look);
    static uint32_t& GlobalKeywords();
};

}  // namespace qd
