// Draws one mesh after another. Cameras and the interface use it.
#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"

namespace qd {

struct DrawItem {
    Mesh* Shape = nullptr;
    QuadRange Part = {};  // the quads to draw, if the mesh has quads for several materials
    Material* Look = nullptr;
    const ShaderValues* Own = nullptr;  // for this draw only; they replace the material's values
    const Matrix4* World = nullptr;     // null: the vertices are in the world's coordinates already
    std::span<const Matrix4> Bones = {};
    // The fourth number is the least light that any side gets. It is 1 without a light, so that everything is fully
    // lit.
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
        bool IsMirrored = false;      // whether the matrix mirrors, so that triangles have the opposite orientation
        Vector4 Eye = {0, 0, -1, 0};  // the camera's place; if the last number is 0, the direction to the camera
    };
    static void Begin(const View& view);  // everything after this call is drawn to the view's target
    static void End();
    static const View& Current();  // has no target outside of `Begin` and `End`
    static void Clear(Clearing what, const Color& color);
    static void Draw(const DrawItem& item);  // only after `Begin`
    // Fills a whole target with the texture, even while another target is drawn to.
    static void Cover(Framebuffer& target, const Ref<Texture>& source, Material& look);
    static uint32_t& GlobalKeywords();
};

}  // namespace qd
