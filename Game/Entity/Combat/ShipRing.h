#pragma once
#include "Game/Controllers/Combat/BattleKinds.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The ground under a ship in the colour of its side: a disc, its edge, and white arcs while it is attacked by those
// whom the player has chosen. A chosen ship has a bright edge.
class ShipRing : public Disposable {
public:
    explicit ShipRing(CombatEntityType type);
    void Dispose() override;
    void SetEntityType(CombatEntityType value) { mType = value; }  // whose it is may change in a battle
    void SetSelected(bool value) { mIsSelected = value; }
    bool IsSelected() const { return mIsSelected; }
    void SetTargeted(bool value);
    bool IsTargeted() const { return mIsTargeted; }
    void SetVisible(bool value);
    void Update(const Vector2& middle, float radius, float dt);
private:
    static constexpr int ARCS = 4;
    CombatEntityType mType;
    Ref<GfxShape> mShadow, mDisc, mEdge;
    std::vector<Ref<GfxShape>> mArcs;  // none until it is attacked
    bool mIsSelected = false, mIsTargeted = false;
    float mTime = 0;  // since it was chosen
};

}  // namespace qd
