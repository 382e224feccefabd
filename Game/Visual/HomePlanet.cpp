/*
 * Shows a turning planet with a ring of air in a viewport of its own. The constructor makes the
 * root object and requests the surface; when that arrives or fails, `Show` or `ShowBare` adds the
 * globe and the air below the root. Position and size are set on the root, so both parts follow.
 * `Update` turns the globe alone and has `FindFront` refill its mesh from a shared whole ball.
 */
#include "Game/Visual/HomePlanet.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxViewport.h"
#include "Platform/Graphics/Renderer.h"
#include <map>
#include <numbers>

namespace qd {

static constexpr float FULL_TURN = 2 * std::numbers::pi_v<float>;

Ref<Mesh> MeshOf(const std::vector<ModelVertex>& vertices, const std::vector<uint32_t>& triangles) {
    const Ref<Mesh> mesh = New<Mesh>();
    mesh->SetShape(MeshShape::TRIANGLES);
    mesh->SetVertices<ModelVertex>(vertices);
    mesh->SetTriangles(triangles);
    mesh->CalculateBounds();
    return mesh;
}

Ref<Mesh> FindGlobe(int rings) {
    // Globes are kept for the rest of the program and shared by all planets with as many rings, so
    // callers mustn't change them.
    static std::map<int, Ref<Mesh>> made;
    Ref<Mesh>& globe = made[rings];
    if (globe) return globe;
    // Two rings give 4 columns, 3 * 5 = 15 vertices and 2 * 4 * 6 = 48 indices. The extra column
    // repeats the first place with a u of 1, so that the texture closes without a seam.
    const int columns = rings * 2;
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> triangles;
    vertices.reserve(static_cast<size_t>(rings + 1) * static_cast<size_t>(columns + 1));
    triangles.reserve(static_cast<size_t>(rings * columns) * 6);
    for (int row = 0; row <= rings; ++row)
        for (int column = 0; column <= columns; ++column) {
            const float u = static_cast<float>(column) / static_cast<float>(columns),
                        v = static_cast<float>(row) / static_cast<float>(rings);
            const float down = v * FULL_TURN / 2, around = u * FULL_TURN;
            // Row 0 is the lower pole at y = -1, and v grows towards the upper one. The radius is
            // 1, so a place is also its normal.
            const Vector3 place(std::sin(down) * std::cos(around), -std::cos(down), std::sin(down) * std::sin(around));
            vertices.push_back({.Position = place,
                .Normal = place,
                .Tangent = {-std::sin(around), 0, std::cos(around), 1},
                .Uv = {u, v}});
        }
    const auto at = [&](int row, int column) { return static_cast<uint32_t>(row * (columns + 1) + column); };
    for (int row = 0; row < rings; ++row)
        for (int column = 0; column < columns; ++column)
            for (const uint32_t corner : {at(row, column), at(row + 1, column), at(row, column + 1),
                     at(row, column + 1), at(row + 1, column), at(row + 1, column + 1)})
                triangles.push_back(corner);
    return globe = MeshOf(vertices, triangles);
}

// Makes the air around a planet. It begins a little inside of the ball, whose edge isn't quite round, so that there are
// no gaps between them.
Ref<Mesh> MakeAir(float height) {
    constexpr int PARTS = 96;
    std::vector<ModelVertex> vertices;
    std::vector<uint32_t> triangles;
    for (uint32_t part = 0; part <= PARTS; ++part) {
        // The last pair of vertices repeats the first place with a u of 1. A height of 0.1 makes a
        // ring from 0.985 to 1.085.
        const float u = static_cast<float>(part) / PARTS;
        const Vector3 way(std::cos(u * FULL_TURN), std::sin(u * FULL_TURN), 0);
        for (const float v : {0.f, 1.f})
            vertices.push_back(
                {.Position = way * (0.985f + v * height), .Normal = way, .Tangent = {0, 0, 1, 1}, .Uv = {u, v}});
        // The triangles of a part also use the next pair of vertices, which doesn't exist after
        // the last one.
        if (part == PARTS) break;
        for (const uint32_t corner : {0, 1, 2, 2, 1, 3}) triangles.push_back(part * 2 + corner);
    }
    return MeshOf(vertices, triangles);
}

static GfxViewport& LayerOf(GfxRenderAction& pass, int cullingLayer) {
    constexpr std::string_view NAME = "backgroundPlanet";
    GfxViewport* known = Gfx::Inst().GetViewport(NAME);  // an earlier planet may have left this viewport
    return known ? *known : pass.CreateViewport({.Name = NAME, .CullingLayer = cullingLayer});
}

HomePlanet::HomePlanet(const Look& look, GfxRenderAction& pass, int cullingLayer)
    : mLayer(&LayerOf(pass, cullingLayer)), mLight(look.Light), mBrightness(look.Brightness), mToStar(look.ToStar),
      mSpeed(look.Speed), mAxis(FromEuler(look.Axis)), mRings(look.Rings) {
    // The root must exist before the load is requested, as `Show` attaches its objects to it.
    mRoot = New<SceneObject>("HomePlanet", &pass.Object());
    mRoot->SetLocalScale(Vector3(RADIUS));
    const std::string surface = "GameAssets/Planets/" + std::string(look.Name) + ".mat";
    DataManager::Inst().Load(surface, DataManager::LoadedCall::Make<&HomePlanet::Show>(this),
        DataManager::ErrorCall::Make<&HomePlanet::ShowBare>(this));
}

// If the surface can't be loaded, the planet appears with a plain material.
void HomePlanet::ShowBare(std::string_view /*surface*/) { Show(New<Material>("Planet")); }

void HomePlanet::Show(Ref<ZelObject> surface) {
    static const Property LIGHT = "_LightDir", TINT = "_Color", BRIGHTNESS = "_Brightness";
    const auto add = [&](std::string_view name, Ref<Material> material, Ref<Mesh> mesh) -> SceneObject& {
        const Ref<SceneObject> object = New<SceneObject>(name, mRoot.Get());
        auto& renderer = object->Add<MeshRenderer>();
        material->Set(LIGHT, Vector4(mToStar, 0));
        material->Set(BRIGHTNESS, Vector4(mBrightness));
        renderer.SetMaterial(std::move(material));
        renderer.SetMesh(std::move(mesh));
        return *object;
    };
    // The copy takes this planet's light and tint, and the loaded material stays as it was. The
    // cast throws `std::bad_cast` if the loaded object isn't a material.
    const Ref<Material> ground = dynamic_cast<const Material&>(*surface).Clone();
    // Colour parts from 0 to 255 become 0 to 1, and alpha becomes 1.
    ground->Set(TINT, Vector4(mLight.r, mLight.g, mLight.b, 255) / 255.f);
    // The renderer is given the mesh that `FindFront` refills, so the mesh needn't be set again
    // when the planet turns.
    mGlobe = &add("Globe", ground, mFront);
    add("Air", New<Material>("Atmosphere"), MakeAir());
    mLayer->AddEngineMesh(*mRoot, GfxViewport::Whole::WITH_SUBTREE);
    // Turns the globe to its present angle at once, without letting time pass.
    Update(0);
}

void HomePlanet::Dispose() {
    if (mRoot) mRoot->Destroy();
    // After this, `SetPosition` and `SetRadius` do nothing.
    mRoot = nullptr;
    Disposable::Dispose();
}

void HomePlanet::SetPosition(const Vector2& middle) {
    constexpr float BEHIND = 400;  // behind ships that fly past, and in front of the stars
    if (mRoot) mRoot->SetPosition({middle, BEHIND});
}

void HomePlanet::SetRadius(float radius) {
    // The globe has a radius of 1, so the scale is the radius.
    if (mRoot) mRoot->SetLocalScale(Vector3(radius));
}

// Keeps only the triangles that face the camera, so that the others aren't drawn in vain.
void HomePlanet::FindFront() {
    // `REFRESH_DEGREES` is how far the planet turns until the triangles are chosen again. `MARGIN` is the width of a
    // strip behind the planet's edge, as a share of its radius. Triangles in this strip are kept, too, as they may soon
    // come into sight.
    constexpr float REFRESH_DEGREES = 4, MARGIN = 0.08f;
    // When the angle wraps from 359 to 1, the difference is 358, so the triangles are merely
    // chosen a little early.
    if (std::abs(mTurned - mFrontTurned) < REFRESH_DEGREES) return;
    mFrontTurned = mTurned;
    const Ref<Mesh> whole = FindGlobe(mRings);
    const std::span<const ModelVertex> vertices = whole->Vertices<ModelVertex>();
    // The direction to the camera as seen from the turned globe, so the vertices needn't be
    // rotated. The turn must match the one in `Update`. `mRoll` can be left out, as turning about
    // the z axis doesn't change which side faces the camera.
    const Vector3 toEye = inverse(mAxis * AngleAxis(mTurned + 200, AXIS_Y)) * -AXIS_Z;
    constexpr uint32_t UNUSED = ~0u;
    std::vector<uint32_t> triangles, places(vertices.size(), UNUSED);
    std::vector<ModelVertex> used;
    for (size_t i = 0; i < whole->Triangles().size(); i += 3) {
        const std::span<const uint32_t> corners = whole->Triangles().subspan(i, 3);
        // On a ball of radius 1, the product is 0 at the edge and negative behind it. A limit of
        // -0.08 reaches about 4.6 degrees behind the edge, more than the 4 degrees between two
        // choices. One corner in front of the limit is enough to keep a triangle.
        if (std::ranges::none_of(
                corners, [&](uint32_t corner) { return dot(vertices[corner].Position, toEye) > -MARGIN; }))
            continue;
        for (const uint32_t corner : corners) {
            // Copies each vertex once, at its first use, and numbers it anew: corners 7, 9, 4 and
            // then 9, 7, 5 become 0, 1, 2 and 1, 0, 3.
            if (places[corner] == UNUSED) {
                places[corner] = static_cast<uint32_t>(used.size());
                used.push_back(vertices[corner]);
            }
            triangles.push_back(places[corner]);
        }
    }
    mFront->SetVertices<ModelVertex>(used);
    // The bounds of the whole ball stay right whichever triangles are chosen.
    mFront->SetBounds(whole->GetBounds());
    mFront->SetTriangles(triangles);
}

void HomePlanet::Update(float dt) {
    // `mSpeed` is in radians a second: 0.01 turns the planet by about 0.57 degrees each second.
    // The remainder keeps the angle small and so precise.
    mTurned = std::fmod(mTurned + glm::degrees(dt * mSpeed), 360.f);
    FindFront();
    // Read from the right: the globe spins about its own axis, is tilted, and is then rolled in
    // the plane of the screen. Until the surface is there, only the angle advances.
    if (mGlobe) mGlobe->SetLocalRotation(AngleAxis(mRoll, AXIS_Z) * mAxis * AngleAxis(mTurned + 200, AXIS_Y));
}

}  // namespace qd
