#include "Game/Entity/Meta/MetaShip.h"
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Engine/Entity/ISceneView.h"

namespace qd {

Ref<GfxDisplay3D> MetaShip::CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) {
    const auto hull = New<ShipHull>(ShipHull::Form::PICTURE);
    mHull = hull.Get();
    mShownHealth = -1;
    hull->Init("fleet");
    hull->Load(url, std::move(onLoaded), Skin());
    return hull;
}

float MetaShip::ScreenSize() const {
    constexpr float MIN_SIZE = 74, MAX_SIZE = 116, SIZE_PER_LEVEL = 1.5f;
    return Shown() ? std::min(MIN_SIZE + SIZE_PER_LEVEL * static_cast<float>(Shown()->Level.Get()), MAX_SIZE)
                   : MIN_SIZE;
}

bool MetaShip::IsLost() const { return Shown() && Shown()->Health() <= 0; }

void MetaShip::Render(const Vector2& place) {
    constexpr float LENGTH = 10;  // length of a ship's model
    if (!Shown()) return;
    Rot3 = ShipHull::RotationFor(View().Heading(place, Shown()->DisplayRotation()));
    Scale3 = Vector3(ScreenSize() * View().PictureScale() * View().InterfaceUnit() / LENGTH);
    Pos3 = {ISceneView::Current()->ToDisplayPos(place), 0};
    if (mHull && std::exchange(mShownHealth, Shown()->Health()) != Shown()->Health())
        mHull->SetMaterialValue("_Health", Vector4(0, 0, 0, IsLost() ? 0 : 1));  // wrecks look burnt
    MetaObject::Render(place);
}

}  // namespace qd
