#pragma once
#include "Game/Entity/Meta/MetaObject.h"
#include "Game/Visual/MapShield.h"

namespace qd {

class PlanetBaseController;

// A captain's base: the higher its level, the larger. A shield lies around one that is protected.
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
    std::string_view SoundOfChoice() const override { return SoundOfWarship(); }
private:
    Color32 PaintOf(Stance stance) const;
    bool IsRaided() const;  // only of the player's base: its own server tells of raiders, the map's doesn't
    WeakRef<PlanetBaseController> mBase;
    bool mIsProtected = false, mIsRaided = false;
    int mRank = 0;           // of its captain
    Ref<MapShield> mShield;  // made when it is first protected
};

}  // namespace qd
