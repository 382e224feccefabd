#include "Game/Entity/Meta/MetaBase.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Data/MapViewParams.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Engine/Entity/ISceneView.h"

namespace qd {

void MetaBase::Dispose() {
    SafeDispose(mShield);
    MetaObject::Dispose();
}

void MetaBase::SetController(ObjectController* controller) {
    MetaObject::SetController(controller);
    mBase = dynamic_cast<PlanetBaseController*>(controller);
}

bool MetaBase::IsRaided() const { return mBase && mBase->IsOwnedByLocalPlayer() && doors::RootView::BaseInCombat(); }

std::string MetaBase::SecondLine() const {
    if (!mBase) return {};
    if (IsRaided()) return "[/s.fleets_look_unavailable]";
    if (mBase->IsInBattle()) return "[/s.map_in_battle]";
    if (mBase->IsProtected()) return "[/s.map_protected]";
    return mBase->IsOwnedByLocalPlayer() ? "[/s.map_your_base]" : "[/s.fleets_level]";
}

std::string_view MetaBase::Sign() const {
    if (!mBase) return {};
    if (mBase->IsOwnedByLocalPlayer()) return "map/sign_home";
    if (mBase->IsProtected()) return "map/sign_protected";
    if (GetStance() == Stance::ALLIED) return "map/sign_ally";
    return mBase->PlayerVIPRank() > 0 && ShowsVipRanks() ? "map/sign_vip" : "";
}

Stance MetaBase::GetStance() const { return mBase ? StanceOf(*mBase) : Stance::NONE; }

MapLabel::Importance MetaBase::Importance() const {
    return mBase && mBase->IsOwnedByLocalPlayer() ? MapLabel::OWN : MapLabel::WORLD;
}

float MetaBase::ScreenSize() const {
    constexpr float A_LEVEL = 5, OWN = 1.8f;
    constexpr int LEVELS = 8;  // bases of a higher level look no larger
    const float level = static_cast<float>(mBase ? std::min(mBase->Level.Get(), LEVELS) : 0);
    const float size = MetaObject::ScreenSize() + A_LEVEL * level;
    return mBase && mBase->IsOwnedByLocalPlayer() ? size * OWN : size;
}

// The base itself is tinted, too, since the colour of its thin ring alone is hard to see.
Color32 MetaBase::PaintOf(Stance stance) const {
    constexpr float PAINT = 0.36f;
    const std::vector<StanceParams>& stances = View().Look().Stances;
    const auto own = static_cast<size_t>(stance);
    if (stance == Stance::NONE || stance == Stance::OWN || own >= stances.size()) return Color32(255, 255, 255);
    const auto mixed = [](uint8_t part) { return static_cast<uint8_t>(std::lerp(255.f, part, PAINT)); };
    const Color32 ring = stances[own].Ring;
    return {mixed(ring.r), mixed(ring.g), mixed(ring.b)};
}

void MetaBase::Render(const Vector2& place) {
    constexpr float RADIUS = 0.56f;  // the shield's radius, as a part of the picture's size
    MetaObject::Render(place);
    if (CurrentDisplay()) CurrentDisplay()->SetColor(PaintOf(GetStance()));
    const bool isProtected = mBase && mBase->IsProtected(), isRaided = IsRaided();
    const int rank = mBase ? mBase->PlayerVIPRank() : 0;
    if (isProtected != mIsProtected || isRaided != mIsRaided || rank != mRank) RefreshLabel();
    mRank = rank;
    mIsProtected = isProtected;
    mIsRaided = isRaided;
    if (isProtected && !mShield) mShield = New<MapShield>();
    if (!mShield) return;
    mShield->SetVisible(isProtected);
    if (isProtected)
        mShield->Show(ISceneView::Current()->ToDisplayPos(place),
            ScreenSize() * RADIUS * View().PictureScale() * View().InterfaceUnit(), View().InterfaceUnit());
}

}  // namespace qd
