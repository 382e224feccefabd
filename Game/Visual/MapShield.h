#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The bubble around a base that can't be attacked now.
class MapShield : public Disposable {
public:
    MapShield();
    void Dispose() override;
    void SetVisible(bool value);
    // Call it in each frame. `place` is the base's position on the display.
    void Show(const Vector2& place, float radius, float unit);
private:
    Ref<GfxShape> mSkin, mEdge;
};

}  // namespace qd
