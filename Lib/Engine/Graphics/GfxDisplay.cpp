/*
 * Keeps the area of a display up to date: its corner is the position minus the hot spot plus the
 * indent, so 100, 10 and 3 give 93.
 */
#include "Lib/Engine/Graphics/GfxDisplay.h"

namespace qd {

void GfxDisplay::SetPosition(const Vector2& position) {
    // `Position()` therefore includes the adjustment, and passing its result back in would add the
    // adjustment twice.
    mPosition = mPosAdjustment + position;
    UpdateVisualPos();
}

void GfxDisplay::SetIndent(const Rect& indent) {
    mIndent = indent.Min();
    UpdateVisualPos();
}

void GfxDisplay::SetSize(const Vector2& size) {
    mArea.width = size.x;
    mArea.height = size.y;
}

void GfxDisplay::UpdateVisualPos() {
    const Vector2 corner = mPosition - mHotSpot + mIndent;
    mArea.x = corner.x;
    mArea.y = corner.y;
}

}  // namespace qd
