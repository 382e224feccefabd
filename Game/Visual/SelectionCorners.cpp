/*
 * Draws a square frame of which only the corners are visible, as eight short lines that are
 * created once and then moved by `Show`.
 */
#include "Game/Visual/SelectionCorners.h"
#include "Game/Visual/GameFactory.h"

namespace qd {

SelectionCorners::SelectionCorners() {
    for (Ref<GfxShape>& line : mLines) line = GameFactory::Inst().CreateShape("map/corner", "fxst5lerp");
}

void SelectionCorners::Dispose() {
    for (Ref<GfxShape>& line : mLines) SafeDispose(line);
    Disposable::Dispose();
}

void SelectionCorners::SetVisible(bool value) {
    for (const Ref<GfxShape>& line : mLines)
        if (line) line->SetVisible(value);
}

void SelectionCorners::Show(const Vector2& place, float size, float unit) {
    // `OVER` makes lines a little longer, so that the two lines of a corner meet.
    constexpr float LENGTH = 0.2f, WIDTH = 15, OVER = 1.3f;
    static constexpr Vector2 WAYS[] = {{-1, -1}, {1, -1}, {1, 1}, {-1, 1}};
    for (size_t i = 0; i < mLines.size(); ++i) {
        if (!mLines[i]) continue;
        const Vector2 way = WAYS[i / 2], corner = place + way * (size / 2),
                      along = i % 2 ? Vector2(-way.x, 0) : Vector2(0, -way.y);
        mLines[i]->SetWidth(WIDTH * unit);
        // With `size` 100 and `unit` 1, a line starts 1.3 outside its corner and ends 20 along the
        // side.
        mLines[i]->SetLine(corner - along * (OVER * unit), corner + along * (size * LENGTH));
    }
}

}  // namespace qd
