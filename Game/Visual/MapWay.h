#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// Dashes on the ground of a map that run to where somebody flies.
class MapWay : public Disposable {
public:
    MapWay();
    void Dispose() override;
    void Show(const Vector2& from, const Vector2& to, float unit);      // in each frame; `unit` is one of the interface on the map
    void Hide() { if (mLine) mLine->SetVisible(false); }
private:
    Ref<GfxShape> mLine;
};

}  // namespace qd
