#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

ShaderValues& Graphics::Globals() {
    static ShaderValues values;
    return values;
}

void Graphics::EnableKeyword(Keyword keyword) { Painter::GlobalKeywords() |= keyword.Bit(); }
void Graphics::DisableKeyword(Keyword keyword) { Painter::GlobalKeywords() &= ~keyword.Bit(); }

void Graphics::Blit(const Ref<Texture>& source, const Ref<RenderTexture>& target, const Ref<Material>& material) {
    Framebuffer* memory = target ? target->Memory() : Screen::Memory();
    if (!memory) return;
    static const Ref<Material> copy = New<Material>("Copy");
    static const Ref<Mesh> whole = [] {
        auto mesh = New<Mesh>();
        SpriteWriter(*mesh).Add({-1, -1, 2, 2}, {0, 0, 1, 1}, {255, 255, 255});
        return mesh;
    }();
    static ShaderValues shown;
    static const Property MAIN_TEXTURE = "_MainTex";
    shown.Set(MAIN_TEXTURE, source);
    const Painter::View before = Painter::Current();
    Painter::Begin({memory});
    Painter::Draw({.Shape = whole.Get(), .Look = (material ? material : copy).Get(), .Own = &shown});
    if (before.Target) Painter::Begin(before);
    else Painter::End();
    shown.Set(MAIN_TEXTURE, Ref<Texture>());            // isn't kept alive
}

void Graphics::DrawNow(Mesh& mesh, Material& material, const Matrix4& place) {
    if (Painter::Current().Target) Painter::Draw({.Shape = &mesh, .Look = &material, .World = &place});
}

}  // namespace qd
