/*
 * Builds a small scene in which one unit is one pixel, and places ships, engine flames and labels
 * in it. `SetShip` must come before `Add`, which uses its flame colour and engine points; `AddAt`
 * places a bare model without flames. Nothing is drawn until the caller runs a frame of the world,
 * and what was added stays until `Clear`. The free functions find and load a hull, which may be in
 * pieces, and turn the camera's picture into plain colours for a file.
 */
#include "Content/Tool/Ships/ShipRenderer.h"
#include "Game/Data/ShipPictureRules.h"
#include "Lib/Engine/Graphics/GfxMeshBuilder.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Graphics/Texture.h"
#include "Platform/Models/ModelTemplate.h"
#include <filesystem>

namespace qd::ships {

// The turn about z is applied first, then the tilt. At heading 0 the model's +y, which is aft,
// turns to the left, so the bow points right; the tilt about x doesn't change that.
static Quaternion TurnTo(float heading) {
    return AngleAxis(ShipPictureRules::TILT, AXIS_X) * AngleAxis(90 - heading, AXIS_Z);
}

// Paints the flame of an engine. The top of the texture is where the flame leaves the engine.
static Ref<Texture> PaintFlame() {
    Image image(64, 128);
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x) {
            const float along = (static_cast<float>(y) + 0.5f) / static_cast<float>(image.Height),
                        aside = std::abs((static_cast<float>(x) + 0.5f) / 32 - 1) * 1.4f;
            // The flame narrows from 0.85 at the engine to 0.2 at its tip and fades along the way.
            // The last factor starts at about half and reaches 1 after some 7 of the 128 rows,
            // which softens the edge at the engine.
            const float wide = 0.85f - 0.65f * along,
                        core = std::exp(-aside * aside / (wide * wide * 0.28f)) * std::pow(1 - along, 1.6f)
                * std::min(along * 9 + 0.5f, 1.0f);
            uint8_t* pixel = image.At(x, y);
            // The texture is white, so the flame's colour comes from the corners in `AddFlame`.
            std::fill_n(pixel, 3, uint8_t(255));
            pixel[3] = static_cast<uint8_t>(255 * std::min(core * 1.7f, 1.0f));
        }
    return New<PixelTexture>(image);
}

ShipRenderer::ShipRenderer(int width, int height, const Color& background, const Ref<RenderTexture>& target)
    : mWidth(static_cast<float>(width)), mHeight(static_cast<float>(height)) {
    Camera& camera = New<SceneObject>("Camera")->Add<Camera>();
    camera.SetTarget(target);
    // Half the height as the camera's size makes one unit one pixel, on which `AddAt` and
    // `AddFlame` rely.
    camera.SetSize(mHeight / 2);
    // Ships are scaled to pixels and lie around z = 0, so they need room on both sides of it.
    camera.SetNearAndFar(-2000, 2000);
    camera.SetMirrored(true);
    camera.SetBackground(background);
    mFlames->Set("_MainTex", PaintFlame());
    mFlames->Set("_ZTest", 4);
    mFlames->SetQueue(1);
    camera.OnAfterDraw.Add<&ShipRenderer::DrawLabels>(this);
    DirectionalLight& light = New<SceneObject>("Light")->Add<DirectionalLight>();
    light.Object().SetRotation(LookRotation({0.66f, 0.70f, 0.20f}));
    light.SetColor({1, 0.886f, 0.743f});
    light.SetIntensity(3.5f);
}

// Removes ships and flames. Labels, the camera, the light and the values from `SetShip` stay.
void ShipRenderer::Clear() {
    for (const Ref<SceneObject>& object : mShown) object->DestroyNow();
    mShown.clear();
}

static Ref<Material> MakeHologramMaterial(const Ref<Material>& paint) {
    // Works on a copy, since the paint is shared with other instances of the model.
    Ref<Material> plan = paint->Clone();
    plan->SetShader(Shader::Find("ShipPhase"));
    plan->Set("_RimColor", Color(0.31f, 0.82f, 1));
    plan->Set("_Alpha", 0.75f);
    return plan;
}

SceneObject& ShipRenderer::AddAt(const SceneObject& model, float x, float y, float pixelsAUnit, float heading) {
    SceneObject& ship = model.Instantiate();
    mShown.emplace_back(&ship);
    ship.SetRotation(TurnTo(heading));
    ship.SetLocalScale(Vector3(pixelsAUnit));
    // Moves the origin from the upper left corner to the middle of the picture, where the camera
    // looks.
    ship.SetPosition({x - mWidth / 2, y - mHeight / 2, 0});
    return ship;
}

void ShipRenderer::Add(
    const SceneObject& model, float x, float y, float pixels, float heading, const ShaderValues& values, bool isPlan) {
    const Quaternion turn = TurnTo(heading);
    // Measures the turned model as it appears in the picture, so the size fits for each heading.
    Vector2 low(1e9f), high(-1e9f);
    for (const MeshRenderer* part : model.GetAllInSubtree<MeshRenderer>(Inactive::INCLUDE)) {
        for (const ModelVertex& vertex : part->GetMesh()->Vertices<ModelVertex>()) {
            const Vector2 place(turn * vertex.Position);
            low = glm::min(low, place);
            high = glm::max(high, place);
        }
    }
    // The height may take at most 0.8 of `pixels`. For 430 pixels, a model of 10 x 6 units and one
    // of 8 x 8 units both get a scale of 43.
    const float scale = pixels / std::max(high.x - low.x, (high.y - low.y) * 1.25f);
    const Vector2 middle = (low + high) * 0.5f * scale;
    // `AddAt` places the model's origin, so the offset of the measured middle is subtracted.
    SceneObject& ship = AddAt(model, x - middle.x, y - middle.y, scale, heading);
    for (MeshRenderer* part : ship.GetAllInSubtree<MeshRenderer>()) {
        part->Values() = values;
        if (isPlan) part->SetMaterial(MakeHologramMaterial(part->SharedMaterial()));
    }
    if (pixels > 2 * SMALL)
        ship.VisitSubtree(Inactive::SKIP, [](SceneObject& object) {
            if (object.Name() == "LB_1") object.SetLocalRotation(AngleAxis(-50, AXIS_Z));
            return false;
        });
    // The flames are objects of their own, not children of the ship. Their places are therefore
    // computed after `AddAt` has set the ship's position, turn and scale.
    for (const qd::Dummy& dummy : mDummies)
        if (dummy.Name.starts_with("exhaust"))
            AddFlame(ship.ToWorld(dummy.Position), Vector2(turn * AXIS_Y), dummy.Radius * scale);
}

void ShipRenderer::SetShip(const Color32& flame, std::vector<qd::Dummy> dummies) {
    mFlame = flame;
    mDummies = std::move(dummies);
}

void ShipRenderer::AddFlame(const Vector3& mouth, const Vector2& aft, float radius) {
    const Vector2 way = Normalized(aft), aside(-way.y, way.x);
    // `aft` is shorter than 1 if the ship points partly towards the viewer, which shortens the
    // flame, but not below 0.4. A radius of 10 and an `aft` of 0.8 give a length of 27.2 and a
    // half width of 14.
    const float length = radius * 3.4f * std::max(glm::length(aft), 0.4f), half = radius * 1.4f;
    const auto& object = mShown.emplace_back(New<SceneObject>("Flame"));
    MeshRenderer& renderer = object->Add<MeshRenderer>();
    renderer.SetMesh(New<Mesh>());
    renderer.SetMaterial(mFlames);
    SpriteVertex corners[4];
    for (int i = 0; i < 4; ++i) {
        // Corners 0 and 1 are the tip; 2 and 3 lie slightly inside the engine, so that no gap
        // shows.
        const Vector2 place = Vector2(mouth) + aside * (i % 2 ? half : -half)
            + way * (i < 2 ? length : -length * 0.05f);
        corners[i] = {{place, mouth.z}, {i % 2, i / 2}, mFlame};
    }
    SpriteWriter(*renderer.GetMesh()).Add(corners);
}

void ShipRenderer::DrawLabels() {
    for (const Label& label : mLabels) Graphics::DrawLabel(label.Text, label.Place, 15, {159, 180, 204});
}

std::vector<std::string> FilesOf(const std::string& builtFolder, const std::string& hull) {
    if (std::filesystem::exists(builtFolder + "/" + hull + ".glb")) return {hull + ".glb"};
    const std::string folder = hull.substr(0, hull.rfind('/') + 1);
    // The body comes first, because `LoadHull` takes the material of the joined ship from the
    // first model.
    return {folder + "body.glb", folder + "front.glb", folder + "back.glb"};
}

Ref<ZelObject> LoadHull(const std::vector<std::string>& files) {
    std::vector<Ref<ZelObject>> models;
    for (const std::string& file : files) models.push_back(Assets::LoadNow(file, MODEL_KIND));
    // `files` must not be empty. A single model is returned as it is, and a first model that is
    // null is returned as null.
    if (models.size() == 1 || !models.front()) return models.front();
    const auto& body = static_cast<const SceneObject&>(*models.front());
    return GfxMeshBuilder::Merge(models, body.GetInSubtree<MeshRenderer>(Inactive::INCLUDE)->SharedMaterial());
}

Image WithPlainColors(Image image) {
    for (size_t i = 0; i < image.Pixels.size(); i += 4) {
        uint8_t* pixel = &image.Pixels[i];
        // A flame has no opacity, since it is light without a surface. Its brightness is used as its opacity, so that
        // it is visible on any background.
        const int alpha = std::max({pixel[0], pixel[1], pixel[2], pixel[3]});
        // `alpha` is the largest of the four values, so no result exceeds 255, and the loop is
        // skipped if it is 0. A flame pixel (60, 30, 0) with opacity 0 becomes (255, 127, 0) with
        // opacity 60.
        for (int channel = 0; channel < 3 && alpha; ++channel)
            pixel[channel] = static_cast<uint8_t>(pixel[channel] * 255 / alpha);
        pixel[3] = static_cast<uint8_t>(alpha);
    }
    return image;
}

}  // namespace qd::ships
