#pragma once
#include "Platform/Graphics/Shader.h"
#include <span>

namespace qd {

class Material;
class Mesh;
class RenderTexture;
class Framebuffer;

// What was drawn since the last frame was shown. The numbers are exact, so that tests can check them.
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

// Settings for all drawing, and functions that draw without a camera. Main thread.
class Graphics {
public:
    static ShaderValues& Globals();  // values for shaders whose materials don't have them
    static void EnableKeyword(Keyword keyword);

    static DrawCounts LastFrame();
    static const GraphicsDevice& Device();  // empty before the first window opens

    // Fills the whole target with the texture, using the material if there is one. If `target` is null, it fills the
    // screen.
    static void Blit(
        const Ref<Texture>& source, const Ref<RenderTexture>& target, const Ref<Material>& material = nullptr);

    // Adds a mesh to a camera's picture. Call it only in `OnAfterDraw`.
    static void DrawNow(Mesh& mesh, Material& material, const Matrix4& place = Matrix4(1));
    // Adds a line of text in the same way. `pixel` is where the text begins, from the left top of the picture.
    static void DrawLabel(std::string_view text, const Vector2& pixel, int size, const Color32& color,
        FontWeight weight = FontWeight::PLAIN);
};

}  // namespace qd
