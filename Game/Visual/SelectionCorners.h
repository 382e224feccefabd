#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The four corners around the player's selected fleet, which takes the next order.
class SelectionCorners : public Disposable {
public:
    SelectionCorners();
    void Dispose() override;
    void SetVisible(bool value);
    // Call it in each frame. `place` is the fleet's position on the display.
    void Show(const Vector2& place, float size, float unit);
private:
    std::array<Ref<GfxShape>, 8> mLines;  // two for each corner
};

}  // namespace qd
