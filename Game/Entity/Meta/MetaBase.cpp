#include "Game/Entity/Meta/MetaBase.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Lib/Engine/Entity/ICommonView.h"

namespace qd {

void MetaBase::Dispose() {
    SafeDispose(mShield);
    MetaObject::Dispose();
}

void MetaBase::SetController(ObjectController* controller) {
    MetaObject::SetController(controller);
    mBase = dynamic_cast<PlanetBaseController*>(controller);
}

std::string MetaBase::SecondLine() const {
    if (!mBase) return {};
    if (mBase->IsInBattle()) return "[/s.map_in_battle]";
    if (mBase->IsProtected()) return "[/s.map_protected]";
    return mBase->IsOwnedByLocalPlayer() ? "[/s.map_your_base]" : "[/s.fleets_level]";
}

std::string_view MetaBase::Sign() const {
    if (!mBase) return {};
    if (mBase->IsOwnedByLocalPlayer()) return "map/sign_home";
    if (mBase->IsProtected()) return "map/sign_protected";
    if (GetStance() == Stance::ALLIED) return "map/sign_ally";
    return mBase->PlayerVIPRank() > 0 ? "map/sign_vip" : "";
}

Stance MetaBase::GetStance() const { return mBase ? StanceOf(*mBase) : Stance::NONE; }

MapLabel::Importance MetaBase::Importance() const {
    return mBase && mBase->IsOwnedByLocalPlayer() ? MapLabel::OWN : MapLabel::WORLD;
}

float MetaBase::ScreenSize() const {
    constexpr float A_LEVEL = 5, OWN = 1.8f;
    constexpr int LEVELS = 8;  // more don't show
    const float level = static_cast<float>(mBase ? std::min(mBase->Level.Get(), LEVELS) : 0);
    const float size = MetaObject::ScreenSize() + A_LEVEL * level;
    return mBase && mBase->IsOwnedByLocalPlayer() ? size * OWN : size;
}

void MetaBase::Render(const Vector2& place) {
    constexpr float RADIUS = 0.56f;  // of its picture's size
    MetaObject::Render(place);
    const bool isProtected = mBase && mBase->IsProtected();
    if (std::exchange(mIsProtected, isProtected) != isProtected) RefreshLabel();
    if (isProtected && !mShield) mShield = New<MapShield>();
    if (!mShield) return;
    mShield->SetVisible(isProtected);
    if (isProtected)
        mShield->Show(ICommonView::Current()->ToDisplayPos(place),
            ScreenSize() * RADIUS * View().PictureScale() * View().Unit(), View().Unit());
}

}  // namespace qd
