#pragma once
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Visual/MapShield.h"

namespace qd {

class PlanetBaseController;

// A player's base on a map. It is larger the higher its level, and has a shield around it while it is protected.
class MetaBase : public MetaObject {
public:
    void Dispose() override;
    void Render(const Vector2& place) override;
protected:
    void SetController(ObjectController* controller) override;
    std::string Name() const override { return "[name]"; }
    std::string SecondLine() const override;
    std::string_view Sign() const override;
    Stance GetStance() const override;
    bool HasRing() const override { return true; }
    bool IsFighting() const override { return IsRaided() || MetaObject::IsFighting(); }
    MapLabel::Importance Importance() const override;
    float ScreenSize() const override;
    std::string_view SelectionSound() const override { return SoundOfWarship(); }
private:
    Color32 PaintOf(Stance stance) const;
    // only known for the player's own base, as the servers of maps don't report attacks on bases
    bool IsRaided() const;
    WeakRef<PlanetBaseController> mBase;
    bool mIsProtected = false, mIsRaided = false;
    int mRank = 0;  // the VIP rank of its owner
    Ref<MapShield> mShield;
};

}  // namespace qd
