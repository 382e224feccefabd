#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The bubble around what nobody may attack now.
class MapShield : public Disposable {
public:
    MapShield();
    void Dispose() override;
    void SetVisible(bool value);
    void Show(const Vector2& place, float radius, float unit);  // in each frame, where the main camera sees it
private:
    Ref<GfxShape> mSkin, mEdge;
};

}  // namespace qd
