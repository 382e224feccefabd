// Draws one mesh after another. Cameras and the interface use it.
#pragma once
#include "Platform/Graphics/Framebuffer.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/Mesh.h"

namespace qd {

struct DrawItem {
    Mesh* DrawnMesh = nullptr;
    QuadRange Part = {};
    Material* DrawnMaterial = nullptr;
    const ShaderValues* Own = nullptr;  // values for this draw call only; they replace the material's values
    const Matrix4* World = nullptr;     // null if the vertices are already in world coordinates
    std::span<const Matrix4> Bones = {};
    // The fourth number is the brightness of the side that the light doesn't reach. 1: there is no light, and all sides
    // are equally bright.
    Vector4 LightDirection = {0, 0, 0, 1};
    Vector4 LightColor = Vector4(1);
    Vector2 Depth = {1, 0};  // changes the depth on the screen: it is multiplied by `x`, then `y` is added
};

enum class Clearing { COLOR_AND_DEPTH, DEPTH, NOTHING };

class Painter {
public:
    struct View {
        Framebuffer* Target = nullptr;
        Matrix4 ViewProjection = Matrix4(1);
        bool IsMirrored = false;  // whether the matrix mirrors, which swaps the front and back of triangles
        // The camera's position. For an orthographic camera, the fourth number is 0, and the others are the direction
        // to the camera.
        Vector4 Eye = {0, 0, -1, 0};
    };
    static void Begin(const View& view);  // everything until `End` is drawn to the view's target
    static void End();
    static const View& Current();  // its target is null before `Begin` and after `End`
    static void Clear(Clearing what, const Color& color);
    static void Draw(const DrawItem& item);
    // Fills a whole target with the texture. This also works between `Begin` and `End`.
    static void FillTarget(Framebuffer& target, const Ref<Texture>& source, Material& look);
    static uint32_t& GlobalKeywords();
};

}  // namespace qd
