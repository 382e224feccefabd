/*
 * Draws the bars of one ship or building as thick horizontal lines, stacked upwards from the
 * hull's bar. The setters mostly store values or make and drop shapes; Update then computes the
 * whole layout anew in each frame from the place, the zoom and the rows that exist. Rows with
 * several colours are put together from a pool of stretches, which Update hands out from the start
 * each time. The shield bar, cast bar and stretches are clones of the hull's bar, so without that
 * shape none of them is made.
 */
#include "Game/Visual/CombatEntityUI.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

static constexpr Color32 SHIELD(0x82, 0xE6, 0xFF), ARMOUR(0x9B, 0x28, 0x1F), NEARLY_LOST(0xFF, 0x6A, 0x33),
    DARK(4, 10, 22, 200);

Color32 ColorOf(CombatEntityType type) {
    // Indexed by the value of the enum, so the order must match CombatEntityType, and a new type
    // needs a colour here.
    static constexpr Color32 COLORS[] = {
        {0x25, 0xBF, 0xFF}, {0xFF, 0x55, 0x02}, {0x2F, 0xD9, 0xB0}, {0x98, 0x3D, 0x9C}, {0x25, 0xBF, 0xFF}};
    return COLORS[static_cast<int>(type)];
}

CombatEntityUI::CombatEntityUI(CombatEntityType type, Rows rows) : mType(type) {
    GameFactory& factory = GameFactory::Inst();
    mBackground = factory.CreateShape("unifiedHealthBarBackground", "ui");
    mHealthBar = factory.CreateShape("unifiedHealthBar", "ui1");
    if (mBackground) mBackground->SetColor(DARK);
    SetRows(rows);
}

void CombatEntityUI::SetRows(Rows rows) {
    // Without a shield row the bar is dropped, not hidden, because Update counts the existing bars
    // to find the height of the background.
    if (rows == Rows::HULL) return SafeDispose(mShieldBar);
    if (!mShieldBar && mHealthBar) mShieldBar = mHealthBar->Clone();
    if (mShieldBar) mShieldBar->SetColor(rows == Rows::ARMOUR_AND_HULL ? ARMOUR : SHIELD);
}

void CombatEntityUI::Dispose() {
    for (Ref<GfxShape>* shape : {&mBackground, &mHealthBar, &mShieldBar, &mCastBar, &mGroupShape, &mMark})
        SafeDispose(*shape);
    SafeDispose(mStretches);
    SafeDispose(mGroupLabel);
    Disposable::Dispose();
}

// The hull's bar takes the new colour in the next Update, which picks the colour each time.
void CombatEntityUI::SetEntityType(CombatEntityType type) { mType = type; }

void CombatEntityUI::SetVisible(bool value) {
    // Does nothing if the value is unchanged, so it can be called in each frame.
    if (std::exchange(mVisible, value) == value) return;
    for (const Ref<GfxShape>& shape : {mBackground, mHealthBar, mShieldBar, mCastBar, mGroupShape, mMark})
        if (shape) shape->SetVisible(value);
    for (const Ref<GfxShape>& shape : mStretches) shape->SetVisible(value);
    if (mGroupLabel) mGroupLabel->SetVisible(value);
}

void CombatEntityUI::SetGroupNumber(int group) {
    // Nothing is made for a ship without a group until it first gets a positive number.
    if (group <= 0 && !mGroupLabel) return;
    if (!mGroupLabel) {
        mGroupShape = GameFactory::Inst().CreateShape("unifiedHealthBarBackground", "ui");
        if (mGroupShape) mGroupShape->SetVisible(mVisible);
        mGroupLabel = Gfx::Inst().CreateText(15, "ui2");
        mGroupLabel->SetAlignment(GfxText::AlignCenter | GfxText::AlignCenterVertical);
        mGroupLabel->SetVisible(mVisible);
    }
    mGroupLabel->SetText(group > 0 ? ToText(group) : "");
}

void CombatEntityUI::SetCast(float left) {
    mCast = left;
    // The cast row exists only while time is left. Dropping the bar also makes the background
    // lower, as Update counts it.
    if (left <= 0) return SafeDispose(mCastBar);
    if (!mCastBar && mHealthBar) {
        mCastBar = mHealthBar->Clone();
        mCastBar->SetColor({255, 255, 255});
    }
}

void CombatEntityUI::SetMarkLevel(int level, bool hasUpgrade) {
    SafeDispose(mMark);
    // Level 2 gives "shipcombatui/shipmark_2" if there is an upgrade, otherwise
    // "shipcombatui/shipmark_2_max". A negative level leaves the ship without a mark.
    const std::string look = "shipcombatui/shipmark_" + ToText(level) + (hasUpgrade ? "" : "_max");
    if (level >= 0) mMark = GameFactory::Inst().CreateShape(look, "ui2");
    if (mMark) mMark->SetVisible(mVisible);
}

void CombatEntityUI::SetRow(GfxShape* bar, const Vector2& from, float length, float height) const {
    if (!bar) return;
    bar->SetVisible(mVisible && length > 0);
    // The bar is a line whose stroke is as wide as the row is high, so `from` is the middle of the
    // row's left edge, not a corner.
    bar->SetWidth(height);
    bar->SetLine(from, from + Vector2(length, 0));
}

void CombatEntityUI::AddStretch(const Row& row, float from, float to, const Color32& color) {
    if (!mHealthBar) return;
    // The pool grows when a frame first needs more stretches; later frames use the same shapes
    // again. Neither the phase screen nor the prime shift is ever unset, so the number needed
    // doesn't fall and no stretch of an earlier frame is left over.
    if (mNumStretches == mStretches.size()) mStretches.push_back(mHealthBar->Clone());
    GfxShape& bar = *mStretches[mNumStretches++];
    bar.SetColor(color);
    const float begin = std::clamp(from, 0.f, 1.f), end = std::clamp(to, 0.f, 1.f);
    SetRow(&bar, row.Left + Vector2(begin * row.Length, 0), (end - begin) * row.Length, row.Height);
}

// Shows the bar of a phase screen in place of the shield's bar. `base` is the most that the screen can hold now. The
// bar shows the charge, then the buffer, then the missing part up to `base`. If nothing is missing, a thin line marks
// `base`.
void CombatEntityUI::ShowPhaseScreen(const Row& row, float base) {
    constexpr Color32 CHARGES(0, 0x66, 0xFF), DRAINS(0x4F, 0x4F, 0x4F), BUFFER(255, 255, 0);
    // With a row of length 80, a charge of 0.5, a buffer of 0.7 and a base of 1, the parts are 0
    // to 0.5, 0.5 to 0.7 and 0.7 to 1. With a full charge the last part is 0.9875 to 1, the thin
    // line. A buffer below the charge gets no length and is hidden.
    const float thin = 1 / std::max(row.Length, 1.f), end = std::max(mPhaseScreen->Charge, mPhaseScreen->Buffer);
    AddStretch(row, 0, mPhaseScreen->Charge, mPhaseScreen->IsDraining ? DRAINS : CHARGES);
    AddStretch(row, mPhaseScreen->Charge, end, BUFFER);
    AddStretch(row, std::min(end, base - thin), base, SHIELD);
}

void CombatEntityUI::ShowPrimeShift(const Row& row) {
    constexpr Color32 BACK(0x33, 0x33, 0x33), CHARGES(255, 255, 255), WORKS(0xF1, 0xBF, 0x04),
        BEYOND(255, 255, 255, 90);
    const auto [charge, threshold] = *mPrimeShift;
    // These stretches overlap: the back fills the row, the part beyond the threshold lies on it,
    // and the charge comes last.
    AddStretch(row, 0, 1, BACK);
    AddStretch(row, threshold, 1, BEYOND);
    AddStretch(row, 0, charge, charge >= threshold ? WORKS : CHARGES);
}

void CombatEntityUI::ShowMark(const Vector2& place, float size, float zoom) const {
    if (!mMark) return;
    // The mark fades as the camera moves away: half visible at a zoom of 0.25, gone from 0.5 on.
    mMark->SetAlpha(static_cast<uint8_t>(255 * std::max(1 - 2 * zoom, 0.f)));
    SetRow(mMark.Get(), place, size, size);
}

// Moves bars down that would lie behind the HUD at the top.
static Vector2 BelowHud(const Vector2& top, const Camera& camera) {
    // in interface units; `MAX_SHIFT` is how far bars are moved at most
    constexpr float HUD_HEIGHT = 98, MAX_SHIFT = 114;
    const float unit = UIEffectsPass::InterfaceUnit(camera),
                hidden = camera.Object().Position().y - camera.Size() + HUD_HEIGHT * unit - top.y;
    // The upper limit leaves out objects more than 16 units above the window (114 - 98), whose
    // bars would otherwise be pulled into view.
    return top + Vector2(0, hidden > 0 && hidden < MAX_SHIFT * unit ? hidden : 0);
}

void CombatEntityUI::Update(const Vector2& place, float health, float shield) {
    const ScrollCamera* camera = ISceneView::Current() ? ISceneView::Current()->GetScrollCamera() : nullptr;
    // Update hides the bars of a destroyed object but never shows them again; that takes a call of
    // SetVisible.
    if (health <= 0) SetVisible(false);
    if (!camera) return;
    // The lengths are in interface units. `LOW` is the share of health below which the bar changes its colour.
    constexpr float NEAR_LENGTH = 80, FAR_LENGTH = 46, SHIELD_HEIGHT = 4, HULL_HEIGHT = 6, THINNER = 1, GAP = 2,
                    ABOVE = 10, LOW = 0.35f;
    const float zoom = std::clamp(camera->GetZoom(), 0.f, 1.f),
                pixel = UIEffectsPass::InterfaceUnit(*camera->GameCamera());
    const Vector2 top = BelowHud(place, *camera->GameCamera());
    const float length = std::lerp(NEAR_LENGTH, FAR_LENGTH, zoom) * pixel;
    const float hull = (HULL_HEIGHT - THINNER * zoom) * pixel, above = (SHIELD_HEIGHT - THINNER * zoom) * pixel;
    // Each row above the hull adds its height and a gap. At zoom 0 and a pixel of 1, two such rows
    // give 6 + 2 * (2 + 4) = 18.
    const float gap = GAP * pixel,
                rows = static_cast<float>((mShieldBar != nullptr) + (mCastBar != nullptr) + mPrimeShift.has_value()),
                all = hull + (gap + above) * rows;
    // the middle of the left edge of the bar for the hull
    const Vector2 left = top - Vector2(length / 2, ABOVE * pixel);
    // The middle of the left edge of all rows together. In the example above it lies (18 - 6) / 2
    // = 6 above that of the hull.
    const Vector2 middle = left - Vector2(0, (all - hull) / 2);
    // Set before the check for visibility, so that End() also follows the object while the bars
    // are hidden.
    mEnd = middle + Vector2(length + 2 * gap, 0);
    if (!mVisible) return;
    SetRow(mBackground.Get(), middle - Vector2(gap, 0), length + 2 * gap, all + 2 * gap);
    SetRow(mHealthBar.Get(), left, length * std::min(health, 1.f), hull);
    if (mHealthBar)
        mHealthBar->SetColor(health < LOW && mType != CombatEntityType::Enemy ? NEARLY_LOST : ColorOf(mType));
    Vector2 row = left - Vector2(0, (hull + above) / 2 + gap);
    // Must come before the first AddStretch of the frame, or the pool would grow with each frame.
    mNumStretches = 0;
    // With a phase screen, the shield's bar gets no length and so is hidden. The stretches take
    // its row, and `shield` then serves as the base of the screen.
    SetRow(mShieldBar.Get(), row, mPhaseScreen ? 0 : length * std::clamp(shield, 0.f, 1.f), above);
    if (mPhaseScreen) ShowPhaseScreen({row, length, above}, shield);
    if (mShieldBar) row.y -= above + gap;
    if (mPrimeShift) {
        ShowPrimeShift({row, length, above});
        row.y -= above + gap;
    }
    SetRow(mCastBar.Get(), row, length * std::min(mCast, 1.f), above);
    const float size = 18 * pixel;
    // Leaves two gaps between the square and the background, which itself reaches one gap beyond
    // the bars.
    const Vector2 group = middle - Vector2(size + 3 * gap, 0);
    // In replays, a ship can have both a group number and a mark, which is then to the left of the number.
    ShowMark(group - Vector2(mGroupLabel ? size + gap : 0, 0), size, zoom);
    if (!mGroupLabel) return;
    if (mGroupShape) mGroupShape->SetColor(mSelected ? ColorOf(mType) : DARK);
    SetRow(mGroupShape.Get(), group, size, size);
    mGroupLabel->SetScale(pixel);
    mGroupLabel->SetSize({size, size});
    // The square is placed by the middle of its left edge but the label by its top, hence half the
    // size upwards.
    mGroupLabel->SetPosition(group - Vector2(0, size / 2));
}

}  // namespace qd
