#pragma once
#include "Game/Controllers/Combat/BattleKinds.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/GfxText.h"

namespace qd {

// The colour of a side in a battle, for bars, rings and marks.
Color32 ColorOf(CombatEntityType type);

// The bars above whatever has health in a battle: its shield, below it its hull in the colour of its side, and its
// group beside them. They are as long on the screen at each distance, a little shorter from afar. Main thread.
class CombatEntityUI : public Disposable {
public:
    enum class Rows { HULL, SHIELD_AND_HULL };
    CombatEntityUI(CombatEntityType type, Rows rows);
    void Dispose() override;
    void SetEntityType(CombatEntityType type);
    void SetVisible(bool value);
    bool IsVisible() const { return mVisible; }
    void SetGroupNumber(int group);  // from 1; 0: none
    void SetSelected(bool value) { mSelected = value; }
    void SetCast(float left);                    // of what it charges, from 1 to 0: a white row on top
    const Vector2& End() const { return mEnd; }  // its right edge, for what stands beside it
    // Once a frame. `place` is the middle of what is shown, at its upper edge; both shares go from 0 to 1.
    void Update(const Vector2& place, float health, float shield);
private:
    void SetRow(GfxShape* bar, const Vector2& from, float length, float height) const;
    CombatEntityType mType;
    Ref<GfxShape> mBackground, mHealthBar, mShieldBar, mCastBar, mGroupShape;
    Ref<GfxText> mGroupLabel;
    bool mVisible = true, mSelected = false;
    float mCast = 0;
    Vector2 mEnd{0};
};

}  // namespace qd
