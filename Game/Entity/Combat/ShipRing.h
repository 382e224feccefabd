#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The mark on the ground under a ship, in the colour of its side: a disc with an edge. The edge is bright while the
// ship is selected, and white arcs turn around it while the player's selected ships attack it.
class ShipRing : public Disposable {
public:
    explicit ShipRing(CombatEntityType type);
    void Dispose() override;
    void SetEntityType(CombatEntityType value) { mType = value; }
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
    std::vector<Ref<GfxShape>> mArcs;  // empty until the ship is first attacked
    bool mIsSelected = false, mIsTargeted = false;
    float mTime = 0;  // seconds since the ship was selected
};

}  // namespace qd
