#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/GfxDisplay.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

std::optional<Vector2> ISceneView::OnScreen(const Vector2& game) const {
    const Camera* camera = Camera::Main();
    return camera ? std::optional(Vector2(camera->WorldToScreen({ToDisplayPos(game), 0}))) : std::nullopt;
}

// The smallest rectangle on the screen that contains the entity's picture and its area on the ground.
std::optional<Rect> ISceneView::OnScreen(const Entity& entity) const {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const Rect ground = entity.AbsArea();
    const Vector2 place = ground.Min() + entity.Pos() - entity.Area().Min(),
                  corner = ground.Min() + ToDisplayPos(place) - place;
    Rect shown{corner.x, corner.y, ground.width, ground.height};
    if (const auto picture = entity.PictureArea()) shown = Union(shown, *picture);
    const Vector2 a(camera->WorldToScreen({shown.Min(), 0})), b(camera->WorldToScreen({shown.Max(), 0}));
    return Rect::Between(min(a, b), max(a, b));
}

void ISceneView::ScrollBy(const Vector2& pixels, const Vector2& screen, float seconds) {
    ScrollCamera* scroll = GetScrollCamera();
    const Camera* camera = scroll ? scroll->GameCamera() : nullptr;
    if (camera)
        scroll->LerpTo(scroll->CurrentGamePos()
                + ShortestWay(ScreenToGamePos(screen + pixels, *camera), ScreenToGamePos(screen, *camera)),
            seconds);
}

}  // namespace qd
