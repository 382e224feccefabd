#include "Platform/Graphics/GlyphTextures.h"
#include "Platform/Graphics/Graphics.h"
#include "Tests/Support/PictureScene.h"
#include <cstring>
#include <gtest/gtest.h>

using namespace qd;

namespace {

// Returns a tile with a bright top left corner, so that rotated and mirrored pictures can be recognised.
Ref<Texture> CornerTile(Color32 color) {
    Image image(32, 32);
    for (int y = 0; y < 32; ++y)
        for (int x = 0; x < 32; ++x) {
            const bool isCorner = x < 12 && y < 12, isEdge = x == 0 || y == 0 || x == 31 || y == 31;
            Color32 pixel = isEdge ? Color32(0, 0, 0) : color;
            if (isCorner) pixel = Color32(255, 255, 255);
            std::memcpy(image.At(x, y), &pixel, 4);
        }
    return New<PixelTexture>(image);
}

void AddBox(Mesh& mesh, float half) {
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> triangles;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f}) {
            Vector3 normal, across, up;
            normal[axis] = side;
            across[(axis + 1) % 3] = side;
            up[(axis + 2) % 3] = 1;
            const auto first = static_cast<uint32_t>(vertices.size());
            for (const Vector2& corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(-1, 1), Vector2(1, 1)})
                vertices.push_back(
                    {(normal + across * corner.x + up * corner.y) * half, normal, {}, corner * 0.5f + 0.5f});
            for (uint32_t corner : {0, 1, 2, 1, 3, 2}) triangles.push_back(first + corner);
        }
    mesh.SetVertices(std::span<const ModelVertex>(vertices));
    mesh.SetTriangles(triangles);
}

void WriteText(SpriteWriter& writer, std::string_view text, Vector2 pen, Color32 color,
    Rect (&uv)(const Glyph&) = GlyphTextures::Uv) {
    SizedFont& font = Font::Plain()->AtSize(24);
    while (!text.empty()) {
        const Glyph& glyph = font.Get(NextCharacter(text));
        const float top = pen.y + glyph.Top;
        writer.Add({pen.x + glyph.Left, top - glyph.Height, float(glyph.Width), float(glyph.Height)}, uv(glyph), color);
        pen.x += glyph.Advance;
    }
}

}  // namespace

TEST(Pictures, SpritesTextAndModelsInOneScene) {
    PictureScene scene(640, 400);
    Camera& camera = scene.AddCamera(200);
    camera.SetBackground({0.1f, 0.12f, 0.2f});
    camera.SetLayers({~(1u << 5)});

    // Sprites: only the queue number decides which one is in front. By position and age, it would be the later one.
    const Ref<Texture> red = CornerTile({200, 40, 30}), green = CornerTile({40, 180, 60});
    constexpr Color32 AS_IT_IS(255, 255, 255);
    scene.AddSprite({-300, 100, 80, 80}, AS_IT_IS, 34999, {0, 0, 50}, red);
    scene.AddSprite({-270, 70, 80, 80}, AS_IT_IS, 7, {0, 0, -50}, green);

    // Clips an upright and a rotated picture.
    {
        SpriteWriter writer(*scene.Add("TexturedColorSprite", red, 100).GetMesh());
        writer.SetClip({-150, 80, 100, 100});
        writer.Add({-170, 130, 64, 64}, {0, 0, 1, 1}, AS_IT_IS);
        const Color32 half(255, 255, 255, 128);
        writer.Add({{{-90, 60, 0}, {0, 0}, half}, {{-30, 100, 0}, {1, 0}, half}, {{-130, 120, 0}, {0, 1}, half},
            {{-70, 160, 0}, {1, 1}, half}});
    }

    // Draws text.
    MeshRenderer& text = scene.Add("Font", nullptr, 200);
    {
        SpriteWriter writer(*text.GetMesh());
        WriteText(writer, "Sector 12: Флот 艦隊", {0, 150}, {255, 220, 120});
    }
    text.SharedMaterial()->Set("_MainTex", GlyphTextures::Page(0));

    // Draws pictures and texts of the interface in one mesh, some above and some below others.
    MeshRenderer& panel = scene.Add("Interface", green, 210);
    {
        SpriteWriter writer(*panel.GetMesh());
        writer.Add({200, 60, 110, 32}, {0, 0, 1, 1}, AS_IT_IS);
        WriteText(writer, "Launch", {215, 68}, AS_IT_IS, GlyphTextures::InterfaceUv);
        writer.Add({270, 50, 20, 50}, {0, 0, 1, 1}, {255, 255, 255, 128});
    }
    panel.SharedMaterial()->Set("_FontTex", GlyphTextures::Page(0));

    // Draws a model with light and depth. The nearer part must be in front, though it is drawn first.
    DirectionalLight& light = New<SceneObject>("Light")->Add<DirectionalLight>();
    light.Object().SetRotation(FromEuler({50, 30, 0}));
    for (float x : {-240.0f, -200.0f}) {
        MeshRenderer& box = scene.Add("TexturedMesh", green, 300, {x, -80, x == -240 ? -60.0f : 60.0f});
        AddBox(*box.GetMesh(), 40);
        box.Object().SetRotation(FromEuler({-30, 40, 10}));
    }

    // A mirrored camera draws the layer 5 to a texture. The texture is then shown upright and with a tint.
    Camera& mirrored = scene.AddCamera(50, -1);
    mirrored.SetMirrored(true);
    mirrored.SetLayers({1u << 5});
    mirrored.SetBackground({0.4f, 0.1f, 0.4f});
    mirrored.SetTarget(New<RenderTexture>(100, 100, DepthBuffer::MADE, "Mirror"));
    scene.AddSprite({-30, -30, 60, 60}, AS_IT_IS, 1, {}, red).Object().SetLayer(5);
    MeshRenderer& model = scene.Add("TexturedMesh", green, 2, {25, 25, 0});
    AddBox(*model.GetMesh(), 12);
    model.Object().SetRotation(FromEuler({-30, 40, 0}));
    model.Object().SetLayer(5);
    scene.AddSprite({0, -150, 150, 150}, AS_IT_IS, 400, {}, mirrored.Target());

    scene.Draw();
    ExpectPicture("everything");
}

namespace {

struct CrossDrawer : ZelObject {
    CrossDrawer() {
        const SpriteVertex ends[] = {{{-30, -30, 0}, {}, {255, 255, 0}}, {{30, 30, 0}, {}, {255, 0, 0}},
            {{-30, 30, 0}, {}, {0, 255, 255}}, {{30, -30, 0}, {}, {0, 0, 255}}};
        Lines->SetVertices(std::span<const SpriteVertex>(ends));
        Lines->SetShape(MeshShape::LINES);
    }

    void Draw() {
        Graphics::DrawNow(*Lines, *Look, PlacementMatrix({130, -50, 0}, Quaternion(1, 0, 0, 0), Vector3(1)));
    }

    Ref<Mesh> Lines = New<Mesh>();
    Ref<Material> Look = New<Material>("VertexColor");
};

}  // namespace

TEST(Pictures, MaterialSettings) {
    PictureScene scene(400, 200);
    Camera& camera = scene.AddCamera(100);
    camera.SetBackground({0.3f, 0.3f, 0.5f});
    const Ref<Texture> tile = CornerTile({200, 120, 30});

    // All ways to mix colours: not at all, by opacity, by adding, and by taking the larger value.
    struct Blend {
        float Operation, Source, Target;
    };

    float x = -190;
    for (const Blend& blend : {Blend{0, 1, 0}, {0, 5, 10}, {0, 5, 1}, {4, 1, 1}}) {
        const Ref<Material>& look =
            scene.AddSprite({x, 40, 40, 40}, {255, 255, 255, 128}, 0, {}, tile).SharedMaterial();
        look->Set("_BlendOp", blend.Operation);
        look->Set("_AlphaSrcBlend", blend.Source);
        look->Set("_AlphaDstBlend", blend.Target);
        x += 50;
    }

    // The first picture takes its opacity from a second texture. The other one repeats its texture and moves it.
    Image rounded(64, 64, PixelFormat::RGB);
    for (int row = 0; row < 64; ++row)
        for (int column = 0; column < 64; ++column)
            if ((row - 32) * (row - 32) + (column - 32) * (column - 32) < 900) *rounded.At(column, row) = 255;
    const Ref<Material>& cut = scene.AddSprite({20, 40, 40, 40}, {255, 255, 255}, 0, {}, tile).SharedMaterial();
    cut->Set("_AlphaTex", New<PixelTexture>(rounded));
    cut->EnableKeyword("USE_ALPHA_TEXTURES");
    const Ref<Texture> repeated = CornerTile({30, 160, 160});
    repeated->SetWrap(TextureWrap::REPEAT);
    repeated->SetFilter(TextureFilter::POINT);
    const Ref<Material>& moved = scene.AddSprite({70, 40, 40, 40}, {255, 255, 255}, 0, {}, repeated).SharedMaterial();
    moved->SetTextureScale("_MainTex", {2, 2});
    moved->SetTextureOffset("_MainTex", {0.25f, 0.5f});

    // Text that is drawn in a small size and then enlarged.
    MeshRenderer& text = scene.Add("Font", nullptr, 0);
    {
        SpriteWriter writer(*text.GetMesh());
        WriteText(writer, "Asteroid belt", {0, 0}, {255, 255, 255});
    }
    text.SharedMaterial()->Set("_MainTex", GlyphTextures::Page(0));
    text.SharedMaterial()->Set("_UVOffsets", Vector2(0.25f / GlyphPages::SIDE));
    text.Object().SetPosition({-190, 0, 0});
    text.Object().SetLocalScale(Vector3(1 / 1.5f));

    // A mesh with two bones, of which the second one is rotated. The bones' positions are in world coordinates, so the
    // position of the model itself doesn't matter.
    MeshRenderer& old = scene.Add("TexturedMesh", tile, 0, {50, 0, 0});
    auto& skinned = old.Object().Add<SkinnedMeshRenderer>();
    std::vector<ModelVertex> vertices;
    for (int i = 0; i < 6; ++i)
        vertices.push_back({.Position = {float(i / 2) * 30, float(i % 2) * 30, 0},
            .Normal = {0, 0, -1},
            .Tangent = {},
            .Uv = {float(i / 2) / 2, float(i % 2)},
            .Bone = i < 4 ? 0.0f : 1.0f});
    old.GetMesh()->SetVertices(std::span<const ModelVertex>(vertices));
    const uint32_t triangles[] = {0, 1, 2, 1, 3, 2, 2, 3, 4, 3, 5, 4};
    old.GetMesh()->SetTriangles(triangles);
    old.GetMesh()->SetBindPoses({Matrix4(1), PlacementMatrix({-30, 0, 0}, Quaternion(1, 0, 0, 0), Vector3(1))});
    skinned.SetMesh(old.GetMesh());
    skinned.SetMaterial(old.SharedMaterial());
    old.Destroy();
    auto hip = New<SceneObject>("Hip", &old.Object()), knee = New<SceneObject>("Knee", hip.Get());
    hip->SetLocalPosition({-90, -80, 0});
    knee->SetLocalPosition({30, 0, 0});
    knee->SetLocalRotation(FromEuler({0, 0, 40}));
    skinned.SetBones({hip, knee});

    const auto cross = New<CrossDrawer>();
    camera.OnAfterDraw.Add<&CrossDrawer::Draw>(cross.Get());
    scene.Draw();
    ExpectPicture("materials");
}

namespace {

Ref<Texture> SoftDot() {
    Image image(64, 64);
    std::ranges::fill(image.Pixels, uint8_t(255));
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 64; ++x) {
            const float far = length(Vector2(x, y) - 31.5f) / 31.5f;
            image.At(x, y)[3] = static_cast<uint8_t>(255 * std::pow(std::max(1 - far, 0.0f), 1.5f));
        }
    return New<PixelTexture>(WithMipMaps(image));
}

struct ShieldVertex {
    Vector3 Position, Next;
    Vector4 Tint;
    Vector2 Uv, Uv1;
    static constexpr VertexPart PARTS[] = {{VertexChannel::POSITION, 3}, {VertexChannel::NORMAL, 3},
        {VertexChannel::TANGENT, 4}, {VertexChannel::UV, 2}, {VertexChannel::UV1, 2}};
};

// Adds a whole globe, or only the part above its middle.
template <class V, class F> void AddGlobe(Mesh& mesh, float radius, int lowest, F vertexAt) {
    constexpr int AROUND = 48, UP = 24;
    std::vector<V> vertices;
    std::vector<uint32_t> triangles;
    for (int row = lowest; row <= UP; ++row)
        for (int column = 0; column <= AROUND; ++column) {
            const Vector2 uv(float(column) / AROUND, float(row) / UP);
            const float turn = uv.x * 6.2831853f, height = (uv.y - 0.5f) * 3.1415927f;
            const Vector3 way(std::cos(turn) * std::cos(height), std::sin(height), std::sin(turn) * std::cos(height));
            if (row > lowest && column > 0) {
                const auto corner = static_cast<uint32_t>(vertices.size()), below = corner - AROUND - 1;
                for (uint32_t index : {corner, below, corner - 1, below, below - 1, corner - 1})
                    triangles.push_back(index);
            }
            vertices.push_back(vertexAt(way * radius, way, uv));
        }
    mesh.SetVertices(std::span<const V>(vertices));
    mesh.SetTriangles(triangles);
}

}  // namespace

TEST(Pictures, LightAndPlanets) {
    PictureScene scene(640, 400);
    scene.AddCamera(200).SetBackground({0.02f, 0.05f, 0.12f});
    DirectionalLight& light = New<SceneObject>("Light")->Add<DirectionalLight>();
    light.Object().SetRotation(FromEuler({35, 55, 0}));

    // Sprites of effects: one is rotated, one is drawn ahead of its object, and some lie side by side and have a white
    // centre.
    const Ref<Texture> dot = SoftDot();
    std::vector<ModelVertex> corners;
    const auto addSprite = [&](Vector2 place, float turn, Vector2 direction, Vector2 offset, Vector2 half,
                               Color32 tint) {
        const Vector2 ahead = glm::dot(direction, direction) > 0 ? direction : Vector2(0, -1), aside(-ahead.y, ahead.x);
        for (const Vector2& corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(-1, 1), Vector2(1, 1)}) {
            const Vector2 turned = Vector2(AngleAxis(glm::degrees(turn), AXIS_Z) * Vector3(corner * half, 0));
            corners.push_back({.Position = {place + ahead * (offset.x - turned.y) + aside * (offset.y + turned.x), 0},
                .Normal = {},
                .Tangent = {},
                .Uv = corner * 0.5f + 0.5f,
                .Tint = tint});
        }
    };
    addSprite({-260, 120}, 0, {0, 0}, {0, 0}, {45, 45}, {255, 90, 20});
    addSprite({-170, 120}, 0.6f, {0, 0}, {0, 0}, {60, 12}, {40, 160, 255});
    addSprite({-80, 120}, 0, {1, 0}, {30, 0}, {8, 40}, {60, 255, 90});
    MeshRenderer& effects = scene.Add("Fx", dot, 500);
    effects.GetMesh()->SetVertices(std::span<const ModelVertex>(corners));

    // A curved trail of twelve pieces, of which the first ones have nearly faded.
    corners.clear();
    const auto onBow = [](int i) { return Vector2(-280 + i * 24, 20 + 40 * std::sin(static_cast<float>(i) * 0.25f)); };
    for (int i = 0; i < 12; ++i)
        for (int end : {i, i + 1})
            for (float side : {5.0f, -5.0f})
                corners.push_back({.Position = {onBow(end) + Vector2(0, side), 0},
                    .Normal = {},
                    .Tangent = {side > 0 ? 0.0f : 1.0f, 0.5f, 0.9f, 3},
                    .Uv = {end * 0.25f, 1}});
    MeshRenderer& trail = scene.Add("FxTrail", dot, 501);
    trail.GetMesh()->SetVertices(std::span<const ModelVertex>(corners));
    trail.SharedMaterial()->Set("_CurrentTime", 3.0f);

    // A shield whose colour changes from blue to green.
    MeshRenderer& shield = scene.Add("ModuleShield", nullptr, 502, {-180, -110, 0});
    AddGlobe<ShieldVertex>(*shield.GetMesh(), 70, 12, [](const Vector3& place, const Vector3& way, const Vector2& uv) {
        const float thick = std::pow(1 - std::abs(way.z), 1.5f) * 0.8f + 0.15f;
        return ShieldVertex{place * Vector3(1, 0.9f, 1), {0.3f, 1, 0.5f}, {0.2f, 0.6f, 1, thick}, uv * Vector2(2, 1),
            uv * Vector2(2, 1)};
    });
    shield.SharedMaterial()->Set("_ShieldLerp", Vector4(6.28f, 0, 0.3f, 0.3f));
    shield.SharedMaterial()->Set("_ScrollOffset", 0.2f);

    // A planet with an atmosphere, and its star.
    const auto globeVertex = [](const Vector3& place, const Vector3& way, const Vector2& uv) {
        return ModelVertex{.Position = place, .Normal = way, .Tangent = {}, .Uv = uv};
    };
    Image land(128, 64);
    for (int y = 0; y < 64; ++y)
        for (int x = 0; x < 128; ++x) {
            const bool isLand = std::sin(float(x) * 0.1f) + std::cos(float(y) * 0.23f + float(x) * 0.05f) > 0.4f;
            const Color32 color = isLand ? Color32(120, 110, 70, 10) : Color32(30, 80, 130, 200);
            std::memcpy(land.At(x, y), &color, 4);
        }
    MeshRenderer& planet = scene.Add("Planet", New<PixelTexture>(land, MipMaps::MADE), 10, {90, 0, 0});
    AddGlobe<ModelVertex>(*planet.GetMesh(), 110, 0, globeVertex);
    MeshRenderer& star = scene.Add("Star", nullptr, 10, {250, 110, 0});
    AddGlobe<ModelVertex>(*star.GetMesh(), 45, 0, globeVertex);
    MeshRenderer& flare = scene.Add("StarFlare", nullptr, 11, {250, 110, 0});
    const ModelVertex square[] = {{.Position = {-110, -110, 0}, .Normal = {}, .Tangent = {}, .Uv = {0, 0}},
        {.Position = {110, -110, 0}, .Normal = {}, .Tangent = {}, .Uv = {1, 0}},
        {.Position = {-110, 110, 0}, .Normal = {}, .Tangent = {}, .Uv = {0, 1}},
        {.Position = {110, 110, 0}, .Normal = {}, .Tangent = {}, .Uv = {1, 1}}};
    flare.GetMesh()->SetVertices(std::span<const ModelVertex>(square));
    flare.SharedMaterial()->Set("_ZTest", 8.0f);

    scene.Draw();
    ExpectPicture("light");
}
