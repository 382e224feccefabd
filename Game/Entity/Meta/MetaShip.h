#pragma once
#include "Game/Entity/Meta/MetaObject.h"

namespace qd {

class ShipHull;

// A ship on a map, turned as it flies: one that belongs to no fleet, or the largest of one.
class MetaShip : public MetaObject {
public:
    void Render(const Vector2& place) override;
protected:
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override;
    float ScreenSize() const override;
    bool IsLost() const;  // with all others of its fleet
private:
    WeakRef<ShipHull> mHull;
    float mShownHealth = -1;
};

}  // namespace qd
