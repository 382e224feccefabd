#pragma once
#include "Platform/Graphics/Shader.h"
#include <span>

namespace qd {

class Material;
class Mesh;
class RenderTexture;
class Framebuffer;

// What was drawn in a frame.
struct DrawCounts {
    int Calls = 0;
    int TextureChanges = 0;
    int ShaderChanges = 0;
    bool operator==(const DrawCounts&) const = default;
};

struct GraphicsDevice {
    std::string Name, Vendor, Version;
    int ShaderLevel = 0;  // the version of the shading language: 300 is 3.00
};

enum class FontWeight { PLAIN, BOLD };

// Settings for all drawing, and functions that draw without a camera. Main thread only.
class Graphics {
public:
    static ShaderValues& Globals();  // values for all shaders; a material's own values have precedence
    static void EnableKeyword(Keyword keyword);

    static DrawCounts LastFrame();
    static const GraphicsDevice& Device();  // empty until the first window opens

    // Fills the whole target with a texture. `material` can change how it looks. If `target` is null, the screen is
    // filled.
    static void Blit(
        const Ref<Texture>& source, const Ref<RenderTexture>& target, const Ref<Material>& material = nullptr);

    // Adds a mesh to the picture that a camera has just drawn. Must be called in `Camera::OnAfterDraw`.
    static void DrawNow(Mesh& mesh, Material& material, const Matrix4& place = Matrix4(1));
    // Adds a line of text, also in `Camera::OnAfterDraw`. `pixel` is where the text begins, measured from the top left.
    static void DrawLabel(std::string_view text, const Vector2& pixel, int size, const Color32& color,
        FontWeight weight = FontWeight::PLAIN);
};

}  // namespace qd
