#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Base/Console.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Overlay.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Scene/World.h"
#include <bit>

namespace qd {
namespace {

// Returns a number by which renderers are sorted: first by queue number, then by distance, the farthest first.
uint64_t OrderOf(int queue, float distance) {
    const auto bits = std::bit_cast<uint32_t>(distance);
    const uint32_t rising = bits & 0x80000000u ? ~bits : bits | 0x80000000u;
    return uint64_t(static_cast<uint32_t>(queue) ^ 0x80000000u) << 32 | static_cast<uint32_t>(~rising);
}

// The rectangle that an orthographic camera shows.
class VisibleArea {
public:
    explicit VisibleArea(const Camera& camera)
        : mIsKnown(camera.IsOrthographic()), mMiddle(camera.Object().Position()),
          mRight(camera.Object().DirectionToWorld(AXIS_X)), mUp(camera.Object().DirectionToWorld(AXIS_Y)),
          mHalf(Vector2(camera.Aspect(), 1) * camera.Size()) {}

    bool HasPartOf(const Bounds& size, const Matrix4& place) const {
        if (!mIsKnown) return true;
        const Vector3 way = TransformPoint(place, size.Center) - mMiddle;
        const float reach = ReachOf(size, place);
        return reach > 0 && std::abs(dot(way, mRight)) <= mHalf.x + reach && std::abs(dot(way, mUp)) <= mHalf.y + reach;
    }

    // Returns the value for `DrawItem::Depth` that fits the whole object between the depths `slice.x` and `slice.y`.
    static Vector2 DepthWithin(
        const Vector2& slice, const Matrix4& view, const Vector3& axis, const Bounds& size, const Matrix4& place) {
        const auto depthOf = [&](float along) { return (view * Vector4(axis * along, 1)).z; };
        const float middle = dot(TransformPoint(place, size.Center), axis), reach = ReachOf(size, place);
        const float from = depthOf(middle - reach),
                    part = (depthOf(slice.y) - depthOf(slice.x)) / (depthOf(middle + reach) - from);
        return {part, depthOf(slice.x) - part * from};
    }
private:
    static float ReachOf(const Bounds& size, const Matrix4& place) {
        const auto square = [](const auto& vector) { return dot(Vector3(vector), Vector3(vector)); };
        return std::sqrt(std::max({square(place[0]), square(place[1]), square(place[2])}) * square(size.Extents));
    }

    const bool mIsKnown;
    const Vector3 mMiddle, mRight, mUp;
    const Vector2 mHalf;
};

// The camera that has drawn the whole last picture, and its framebuffer. `Only` is null if there is no such camera.
struct PictureSource {
    const Camera* Only = nullptr;
    unsigned Memory = 0;
    Framebuffer::Format Format = {};
    bool operator==(const PictureSource&) const = default;
} sLastView;

}  // namespace

SceneRenderer::SceneRenderer(World& world) {
    sLastView = {};
    world.During(FramePhase::CAMERAS).Add<&SceneRenderer::DrawFrame>(this);
}

void SceneRenderer::DrawFrame() {
    if (const Window* window = Window::Current(); window && !window->IsVisible()) return;
    Screen::BeginFrame();
    const bool isOverlayStill = IsOverlayStill();
    mCameras.clear();
    for (Camera* camera : Camera::sRunning)
        mCameras.insert(std::ranges::upper_bound(mCameras, camera->Depth(), {}, &Camera::Depth), camera);
    // While a dialog covers the game, often nothing changes. Then the last picture is shown again, which saves power.
    const Framebuffer* screen = Screen::Target();
    const PictureSource now = screen && mCameras.size() == 1 && !mCameras[0]->Target()
        ? PictureSource{mCameras[0], screen->Drawn(), screen->GetFormat()}
        : PictureSource();
    if (std::exchange(sLastView, now) == now && now.Only && isOverlayStill) {
        Gather(*mCameras[0]);
        if (mPlaces.empty()) return;
    }
    for (Camera* camera : mCameras) {
        if (!camera->IsRunning()) continue;  // an event of another camera may have destroyed this one
        try {
            Draw(*camera);
        } catch (...) {
            Console::Caught("Camera." + camera->Object().Name());
        }
        Painter::End();
        camera->ForgetSingles();
    }
}

void SceneRenderer::Draw(Camera& camera) {
    camera.OnCull.Raise();
    Framebuffer* target = camera.Target() ? camera.Target()->Buffer() : Screen::Target();
    if (!target || !camera.IsRunning()) return;
    Painter::Begin({target, camera.ProjectionMatrix() * camera.ViewMatrix(), camera.IsMirrored(),
        camera.IsOrthographic() ? Vector4(-camera.Object().Forward(), 0) : Vector4(camera.Object().Position(), 1)});
    Painter::Clear(camera.m_Clearing, camera.m_Background);
    camera.OnBeforeDraw.Raise();
    Gather(camera);
    mItems.clear();
    for (Place& place : mPlaces)
        if (!place.Shown || place.Shown->Prepare(place.Item, camera)) mItems.push_back(place.Item);
    camera.mDrawCache.Draw(mItems);
    camera.OnAfterDraw.Raise();
}

void SceneRenderer::Gather(Camera& camera) {
    const Vector3 from = camera.Object().Position(), axis = camera.Object().Forward();
    auto distance = [&](const Vector3& point) {
        return camera.m_IsOrthographic ? dot(point - from, axis) : length(point - from);
    };

    const VisibleArea area(camera);
    mPlaces.clear();
    for (Renderer* renderer : Renderer::sRunning) {
        const SceneObject& object = renderer->Object();
        const int layer = object.Layer();
        if (!camera.m_Layers.Has(layer)) continue;
        const Bounds* size = renderer->Size();
        if (size && !area.HasPartOf(*size, object.WorldMatrix())) continue;
        Material* look = renderer->m_Material.Get();
        if (!look) continue;
        DrawItem item{.DrawnMaterial = look, .Own = &renderer->m_Values, .World = &object.WorldMatrix()};
        if (const Vector2& slice = renderer->mDepthSlice; size && camera.m_IsOrthographic && slice.x != slice.y)
            item.Depth = VisibleArea::DepthWithin(
                slice, Painter::Current().ViewProjection, axis, *size, object.WorldMatrix());
        for (const DirectionalLight* light : DirectionalLight::sRunning) {
            if (!light->m_Layers.Has(layer)) continue;
            item.LightDirection = Vector4(light->Object().Forward(), 0);
            item.LightColor = Vector4(light->m_Color * light->m_Intensity);
            break;
        }
        mPlaces.push_back({OrderOf(look->Queue(), distance(renderer->Center())), renderer->mNumber, item, renderer});
    }
    // larger than all renderers' numbers, so that these meshes are drawn after renderers at the same distance
    uint32_t number = ~0u / 2;
    for (const Camera::Single& single : camera.Singles())
        mPlaces.push_back({OrderOf(single.DrawnMaterial->Queue(), distance(Vector3(single.Place[3]))), number++,
            {.DrawnMesh = single.DrawnMesh.Get(),
                .DrawnMaterial = single.DrawnMaterial.Get(),
                .Own = &single.Values,
                .World = &single.Place},
            nullptr});
    std::ranges::sort(mPlaces, {}, [](const Place& place) { return std::pair(place.Order, place.Number); });
}

}  // namespace qd
