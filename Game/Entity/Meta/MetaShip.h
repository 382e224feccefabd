#pragma once
#include "Game/Entity/Meta/MetaObject.h"

namespace qd {

class ShipHull;

// A ship on a map, turned to the direction of its flight. It flies alone, or stands for its fleet.
class MetaShip : public MetaObject {
public:
    void Render(const Vector2& place) override;
protected:
    Ref<GfxDisplay3D> CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) override;
    float ScreenSize() const override;
    bool IsLost() const;
private:
    WeakRef<ShipHull> mHull;
    float mShownHealth = -1;
};

}  // namespace qd
