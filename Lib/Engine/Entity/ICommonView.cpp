/*
 * Converts places in the game's world to pixels of the main camera, and scrolls the view by a
 * distance in pixels.
 */
#include "Lib/Engine/Entity/ICommonView.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

std::optional<Vector2> ICommonView::OnScreen(const Vector2& game) const {
    const Camera* camera = Camera::Main();
    return camera ? std::optional(Vector2(camera->WorldToScreen({ToDisplayPos(game), 0}))) : std::nullopt;
}
// Where the view shows its place; its size is that of its picture, however far the ground below it is.
std::optional<Rect> ICommonView::OnScreen(const Entity& entity) const {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const Rect area = entity.AbsArea();
    // The parents' offset plus `Pos`: with `Pos` 10, an area from 8 and an absolute area from 108,
    // `place` is 110. Both corners get its shift, which keeps the size.
    const Vector2 place = area.Min() + entity.Pos() - entity.Area().Min(), shift = ToDisplayPos(place) - place;
    const Vector2 a(camera->WorldToScreen({area.Min() + shift, 0})), b(camera->WorldToScreen({area.Max() + shift, 0}));
    return Rect::Between(min(a, b), max(a, b));
}
void ICommonView::ScrollBy(const Vector2& pixels, const Vector2& screen, float seconds) {
    ScrollCamera* scroll = GetScrollCamera();
    const Camera* camera = scroll ? scroll->GameCamera() : nullptr;
    // Measures the way between the game positions under both pixels, so it matches the scale at
    // `screen`.
    if (camera) scroll->LerpTo(scroll->CurrentGamePos() + Way(ScreenToGamePos(screen + pixels, *camera), ScreenToGamePos(screen, *camera)), seconds);
}

}  // namespace qd
