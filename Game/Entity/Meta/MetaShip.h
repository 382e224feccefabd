#pragma once
#include "Game/Entity/Meta/MetaObject.h"

namespace qd {

class ShipHull;

// A ship on a map, turned to where it flies. It is either alone, or the largest one of a fleet.
class MetaShip : public MetaObject {
public:
    void Render(const Vector2& place) override;
protected:
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override;
    float ScreenSize() const override;
    bool IsLost() const;  // the ship is lost with its whole fleet
private:
    WeakRef<ShipHull> mHull;
    float mShownHealth = -1;
};

}  // namespace qd
