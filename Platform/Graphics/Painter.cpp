#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/Program.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Texture.h"

namespace qd {
namespace {

Painter::View sView;
uint64_t sViewNumber = 0;
float sViewportScale = 1;  // the size of the viewport, divided by the size of the picture

Texture& White(bool isCube) {
    static const Image image = [] {
        Image six(6, 1);
        std::ranges::fill(six.Pixels, uint8_t(255));
        return six;
    }();
    static const Ref<Texture> white = New<PixelTexture>(image), cube = New<CubeMap>(image);
    return isCube ? *cube : *white;
}

const ShaderValues::Value* FindValue(const DrawItem& item, Property name) {
    if (item.Own)
        if (auto* own = item.Own->Find(name)) return own;
    if (auto* value = item.DrawnMaterial->Find(name)) return value;
    return Graphics::Globals().Find(name);
}

const Texture* MainTexture(const DrawItem& item) {
    static const Property MAIN_TEXTURE = "_MainTex";
    const ShaderValues::Value* value = FindValue(item, MAIN_TEXTURE);
    const auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
    return texture ? texture->Get() : nullptr;
}

bool HasValue(const DrawItem& item, Property name) {
    const ShaderValues::Value* value = FindValue(item, name);
    const auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
    return value && (!texture || *texture);
}

void Fill(const Program::Uniform& uniform, const ShaderValues::Value* value) {
    if (uniform.Type == GL_FLOAT_MAT4) {
        const Matrix4* matrix = value ? std::get_if<Matrix4>(value) : nullptr;
        static constexpr Matrix4 NONE(1);
        glUniformMatrix4fv(uniform.Place, 1, GL_FALSE, &(matrix ? *matrix : NONE)[0][0]);
        return;
    }
    Vector4 numbers = uniform.Default;
    if (value) {
        if (const float* single = std::get_if<float>(value)) numbers = Vector4(*single, 0, 0, 0);
        else if (const Vector4* vector = std::get_if<Vector4>(value)) numbers = *vector;
    }
    if (uniform.Type == GL_FLOAT) glUniform1f(uniform.Place, numbers.x);
    else glUniform4fv(uniform.Place, 1, &numbers[0]);
}

// Makes the viewport larger than the picture if the device allows it, so that sprites at the edge needn't be clipped.
// With the software driver, this saves a sixth of the time.
void SetViewport(int width, int height) {
    const bool hasRoom = width % 2 == 0 && height % 2 == 0 && 2 * std::max(width, height) <= GlState::LargestViewport();
    sViewportScale = hasRoom ? 2 : 1;
    if (hasRoom) glViewport(-width / 2, -height / 2, 2 * width, 2 * height);
    else glViewport(0, 0, width, height);
}

}  // namespace

uint32_t& Painter::GlobalKeywords() {
    static uint32_t keywords = 0;
    return keywords;
}

void Painter::Begin(const View& view) {
    sView = view;
    ++sViewNumber;
    view.Target->IsResolved = false;
    GlState::BindForDrawing(view.Target->Drawn());
    SetViewport(view.Target->GetFormat().Width, view.Target->GetFormat().Height);
}

void Painter::End() { sView.Target = nullptr; }

const Painter::View& Painter::Current() { return sView; }

void Painter::Clear(Clearing what, const Color& color) {
    if (what == Clearing::NOTHING) return;
    GLbitfield buffers = what == Clearing::COLOR_AND_DEPTH ? GL_COLOR_BUFFER_BIT : 0;
    if (!std::exchange(sView.Target->IsDepthClear, true)) {
        buffers |= GL_DEPTH_BUFFER_BIT;
        GlState::Set({.WritesDepth = true});  // the depth buffer is only cleared if writing to it is enabled
    }
    glClearColor(color.r, color.g, color.b, color.a);
    if (buffers) glClear(buffers);
}

void Painter::Draw(const DrawItem& item) {
    Material& look = *item.DrawnMaterial;
    if (!look.GetShader() || item.DrawnMesh->VertexCount() == 0) return;
    static const Keyword SKINNED = "SKINNED", MULTIPLIED = "MULTIPLIED", ADDED = "ADDED", COMPARED = "COMPARED";
    const Texture* main = MainTexture(item);
    const uint32_t wanted = look.Keywords() | GlobalKeywords() | (item.Bones.empty() ? 0 : SKINNED.Bit())
        | (main && main->IsMultiplied() ? MULTIPLIED.Bit() : 0) | (look.State().IsLight() ? ADDED.Bit() : 0)
        | (look.State().IsCompared() ? COMPARED.Bit() : 0);
    uint32_t keywords = 0;
    for (const Shader::Switch& known : look.GetShader()->Switches())
        if ((known.IsAlwaysOn || wanted & known.Bit) && (!known.Needs || HasValue(item, *known.Needs)))
            keywords |= known.Bit;
    Program& program = *look.GetShader()->Prepare(keywords);
    GlState::Use(program.Compiled.Name());
    RenderState state = look.State();
    if (keywords & MULTIPLIED.Bit() && state.BlendSource == RenderState::SOURCE_ALPHA)
        state.BlendSource = RenderState::ONE;
    GlState::Set(state);
    if (state.WritesDepth) sView.Target->IsDepthClear = false;

    const bool isNewView = std::exchange(program.View, sViewNumber) != sViewNumber;
    if (std::exchange(program.Depth, item.Depth) != item.Depth || isNewView) {
        Matrix4 matrix = sView.ViewProjection;
        for (int i = 0; i < 4; ++i) {
            matrix[i].z = matrix[i].z * item.Depth.x + matrix[i].w * item.Depth.y;
            matrix[i].x /= sViewportScale, matrix[i].y /= sViewportScale;
        }
        glUniformMatrix4fv(program.ViewProjection, 1, GL_FALSE, &matrix[0][0]);
    }
    if (isNewView) {
        if (program.Eye >= 0) glUniform4fv(program.Eye, 1, &sView.Eye[0]);
        if (program.Room >= 0) glUniform1f(program.Room, sViewportScale);
    }
    static constexpr Matrix4 IDENTITY(1);
    const Matrix4& world = item.World ? *item.World : IDENTITY;
    glUniformMatrix4fv(program.World, 1, GL_FALSE, &world[0][0]);
    if (state.Cull)
        GlState::SetMirrored(
            sView.IsMirrored != (determinant(glm::mat3(item.Bones.empty() ? world : item.Bones[0])) < 0));
    if (program.LightDirection >= 0) glUniform4fv(program.LightDirection, 1, &item.LightDirection[0]);
    if (program.LightColor >= 0) glUniform4fv(program.LightColor, 1, &item.LightColor[0]);
    if (!item.Bones.empty())
        glUniformMatrix4fv(program.Bones, static_cast<GLsizei>(std::min<size_t>(item.Bones.size(), MAX_BONES)),
            GL_FALSE, &item.Bones[0][0][0]);

    const std::array<uint64_t, 3> values = {
        look.Revision(), item.Own ? item.Own->Revision() : 0, Graphics::Globals().Revision()};
    if (program.Filled != values) {
        program.Filled = values;
        for (const Program::Uniform& uniform : program.Uniforms) Fill(uniform, FindValue(item, uniform.Name));
        for (Program::Unit& unit : program.Units) {
            const ShaderValues::Value* value = FindValue(item, unit.Name);
            const auto* texture = value ? std::get_if<Ref<Texture>>(value) : nullptr;
            Texture* shown = texture ? texture->Get() : nullptr;
            unit.BoundTexture = shown && (dynamic_cast<CubeMap*>(shown) != nullptr) == unit.IsCube ? shown : nullptr;
        }
    }
    for (const Program::Unit& unit : program.Units)
        if (!unit.BoundTexture || !unit.BoundTexture->Bind(unit.Index)) White(unit.IsCube).Bind(unit.Index);
    // Binds the target again, since preparing a texture may have bound another one.
    GlState::BindForDrawing(sView.Target->Drawn());
    if (item.DrawnMesh->Draw(item.Part)) ++GlState::Counts().Calls;
}

void Painter::FillTarget(Framebuffer& target, const Ref<Texture>& source, Material& look) {
    static const Property MAIN_TEXTURE = "_MainTex";
    static const Ref<Mesh> whole = [] {
        auto mesh = New<Mesh>();
        SpriteWriter(*mesh).Add({-1, -1, 2, 2}, {0, 0, 1, 1}, {255, 255, 255});
        return mesh;
    }();
    static ShaderValues shown;
    shown.Set(MAIN_TEXTURE, source);
    const View before = Current();
    Begin({&target});
    Draw({.DrawnMesh = whole.Get(), .DrawnMaterial = &look, .Own = &shown});
    if (before.Target) Begin(before);
    else End();
    shown.Set(MAIN_TEXTURE, Ref<Texture>());  // releases the texture
}

}  // namespace qd
