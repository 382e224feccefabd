// Draws one mesh after another: what cameras and the interface are made of.
#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"

namespace qd {

struct DrawItem {
    Mesh* Shape = nullptr;
    QuadRange Part = {};  // of a mesh of quads, so that one may hold what several materials show
    Material* Look = nullptr;
    const ShaderValues* Own = nullptr;  // for this draw alone; they hold over the material's
    const Matrix4* World = nullptr;     // none leaves the mesh where it is
    std::span<const Matrix4> Bones = {};
    Vector4 LightDirection = {0, 0, 0, 1};  // the last number is the least light from any side: without a light, all
    Vector4 LightColor = Vector4(1);
    Vector2 Depth = {1, 0};  // what its depth on the screen is multiplied with, and what is added
};

enum class Clearing { COLOR_AND_DEPTH, DEPTH, NOTHING };

class Painter {
public:
    struct View {
        Framebuffer* Target = nullptr;
        Matrix4 ViewProjection = Matrix4(1);
        bool IsMirrored = false;      // the matrix turns triangles round
        Vector4 Eye = {0, 0, -1, 0};  // the camera's place, or with 0 at the end the direction to it
    };
    static void Begin(const View& view);  // what is drawn next goes there
    static void End();
    static const View& Current();  // its target is none outside of `Begin` and `End`
    static void Clear(Clearing what, const Color& color);
    static void Draw(const DrawItem& item);  // only after `Begin`
    // Fills a whole target with the texture, also while another one is drawn to.
    static void Cover(Framebuffer& target, const Ref<Texture>& source, Material& look);
    static uint32_t& GlobalKeywords();
};

}  // namespace qd
