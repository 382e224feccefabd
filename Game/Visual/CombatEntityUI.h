#pragma once
#include "Game/Controllers/Combat/BattleEnums.h"
#include "Lib/Engine/Graphics/GfxShape.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include <optional>

namespace qd {

// The colour of a side in a battle, for bars, rings and marks.
Color32 ColorOf(CombatEntityType type);

// The bars above a ship or building in a battle: its shield, and below it its hull in the colour of its side, with the
// number of its group beside them. Main thread.
class CombatEntityUI : public Disposable {
public:
    // `ARMOUR_AND_HULL` is for ships whose armour is repaired when they damage an enemy
    enum class Rows { HULL, SHIELD_AND_HULL, ARMOUR_AND_HULL };
    CombatEntityUI(CombatEntityType type, Rows rows);
    void Dispose() override;
    void SetEntityType(CombatEntityType type);
    void SetRows(Rows rows);
    void SetVisible(bool value);
    bool IsVisible() const { return mVisible; }
    void SetGroupNumber(int group);  // from 1; 0: none
    void SetSelected(bool value) { mSelected = value; }
    // The share of time until an ability takes effect, from 1 to 0. A white row on top shows it.
    void SetCast(float left);
    // A phase screen is a second shield. Its bar is filled up to `Charge`, and yellow from there up to `Buffer`. Both
    // are shares of the full charge.
    struct PhaseScreen {
        float Charge, Buffer;
        bool IsDraining;
    };
    void SetPhaseScreen(const PhaseScreen& screen) { mPhaseScreen = screen; }
    // A prime shift is an ability that makes the ship stronger once its charge reaches the threshold. It has a row of
    // its own.
    struct PrimeShift {
        float Charge, Threshold;
    };
    void SetPrimeShift(const PrimeShift& shift) { mPrimeShift = shift; }
    // Shows a sign for the version of the ship's hull while the camera is near. The sign looks different if the player
    // can't build a newer version (`hasUpgrade` is false).
    void SetMarkLevel(int level, bool hasUpgrade);
    const Vector2& End() const { return mEnd; }  // the middle of the bars' right edge, beside which icons are shown
    // Once a frame. `place` is the middle of the ship's or building's upper edge; `health` and `shield` go from 0 to 1.
    void Update(const Vector2& place, float health, float shield);
private:
    struct Row {
        Vector2 Left;
        float Length, Height;
    };
    void SetRow(GfxShape* bar, const Vector2& from, float length, float height) const;
    void AddStretch(const Row& row, float from, float to, const Color32& color);
    void ShowPhaseScreen(const Row& row, float base);
    void ShowPrimeShift(const Row& row);
    void ShowMark(const Vector2& place, float size, float zoom) const;
    CombatEntityType mType;
    Ref<GfxShape> mBackground, mHealthBar, mShieldBar, mCastBar, mGroupShape;
    Ref<GfxText> mGroupLabel;
    Ref<GfxShape> mMark;
    std::vector<Ref<GfxShape>> mStretches;  // coloured parts of rows that have several colours
    size_t mNumStretches = 0;               // how many of `mStretches` are in use
    std::optional<PhaseScreen> mPhaseScreen;
    std::optional<PrimeShift> mPrimeShift;
    bool mVisible = true, mSelected = false;
    float mCast = 0;
    Vector2 mEnd{0};
};

}  // namespace qd
