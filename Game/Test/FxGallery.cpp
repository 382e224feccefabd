/*
 * Plays an endless show of effects: first a staged battle between two ships beside a building,
 * then pages with the effects of a list in a grid. One clock, `mTime`, drives it all. `OnFrame`
 * advances the clock and hands the elapsed span to the battle's timetable, or changes the page
 * when its number does. Effects on a page are started again whenever they have ended. After the
 * last page, the page is cleared and the clock returns to 0.
 */
#include "Game/Test/FxGallery.h"
#include "Game/Test/BattleRenderPass.h"
#include "Game/Visual/BackgroundList.h"
#include "Game/Visual/FlyingShip.h"
#include "Game/Visual/ShieldMesh.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/EntityParams.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxSprite.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(FxGallery)
DESCRIBE(FxGalleryPages)

// ---- The scene ----

void FxGallery::OnCreated() {
    mAction = &AddBattleRenderPass(Object(), "Gallery");
    const RealtimeParameters<BackgroundParams> background("GameAssets/Background/Params/combat_0");
    if (background.Data()) {
        mBackground = New<BackgroundList>(background.Data());
        for (const BackgroundViewportParams& entry : background.Data()->Backgrounds[0].BackgroundViewports)
            mBackground->Add(entry, *mAction, 0);
    }
    AddBattleLayers(*mAction);
    const RealtimeParameters<FxListParams> list("GameAssets/FX/Params/Gallery");
    if (list.Data()) mEffects = list.Data()->FxObjectsParams;
    mAttacker = New<FlyingShip>(FlyingShip::Look{"rebel_cruiser", "engines/rebel", "ships", 21});
    mTarget = New<FlyingShip>(FlyingShip::Look{"alien_cruiser", "engines/alien", "ships", 21});
    // Needs the layers from above, because the shield is made for the viewport "buildingstop4".
    AddBuilding();
    mTime = Start();
}

static constexpr Vector2 BUILDING_PLACE{40, 235};

void FxGallery::AddBuilding() {
    // The picture arrives through a callback, so `mBuilding` can still be empty while frames are
    // drawn. The shield doesn't wait for it, and without the global parameters the building simply
    // has none.
    AtlasLoader::Load("turret_2", GfxTextureAtlas::LoadedCall::Make<&FxGallery::OnAtlasLoaded>(this));
    const RealtimeParameters<GlobalParams> global(GlobalParams::URL);
    if (!global.Data()) return;
    mShield = ShieldMesh::Create(
        PartOf(*global.Data(), global.Data()->Shields), *Gfx::Inst().GetViewport("buildingstop4"))
                  .CreateInstance("default");
    if (mShield) mShield->SetMatrix(PlacementMatrix({BUILDING_PLACE, 0}, {1, 0, 0, 0}, Vector3(172)));
}

void FxGallery::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas) {
    // A building's picture is placed by the building's first cell. That cell is this many units to the left of the
    // middle.
    constexpr float TO_FIRST_CELL = 96;
    DisplayParams params;
    params.Url = "turret_2";
    const auto sprite = New<GfxSprite>("buildings", atlas, params);
    // With the building at x = 40 the sprite is put at -56, which brings the picture's middle to
    // the place that the shield and the hits use.
    sprite->SetPosition(BUILDING_PLACE - Vector2(TO_FIRST_CELL, 0));
    mBuilding = sprite;
}

// The ships, names, effects and background go before the pass in whose layers they are shown.
// Shield, building and background may never have been created.
void FxGallery::OnZelDestroy() {
    SafeDispose(mAttacker);
    SafeDispose(mTarget);
    SafeDispose(mShield);
    SafeDispose(mBuilding);
    for (Shown& shown : mShown) shown.Name->Dispose();
    mShown.clear();
    FxManager::Inst().Reset();
    SafeDispose(mBackground);
    if (mAction) RemovePass(*mAction);
    ZelBehaviour::OnZelDestroy();
}

void FxGallery::OnFrame() {
    TimeManager::Update();
    // A page that is only partly filled still gets its full time, hence the rounding up. Without
    // any effects in the list, the show consists of the battle alone.
    const float dt = TimeManager::GetDt(),
                whole = BATTLE_TIME + PAGE_TIME * std::ceil(static_cast<float>(mEffects.size()) / (COLUMNS * ROWS));
    const float from = mTime;
    mTime += dt;
    const bool isBattle = mTime < BATTLE_TIME;
    // The page is built only when its number changes; doing it in each frame would end its effects
    // at once.
    if (isBattle) PlayBattle(from, mTime);
    else if (const int page = static_cast<int>((mTime - BATTLE_TIME) / PAGE_TIME); page != mPage) ShowPage(page);
    // Does nothing during the battle, since no page is shown then.
    PlayPage();
    // The ships approach each other by 4 units a second each along x: after 9 seconds the attacker
    // is at -294 and the target at 264.
    const float way = mTime * 4;
    constexpr float DEPTH = -300;
    mAttackerPlace = {-330 + way, 90 - way * 0.2f};
    mTargetPlace = {300 - way, -60 + way * 0.2f};
    mAttacker->Update({mAttackerPlace, DEPTH}, -6, isBattle);
    // The target is gone from 9.35 to 12 seconds. This follows the large explosion at 9.2 and the
    // medium one at 9.3, and it returns after the warp effect that starts at 11.1.
    mTarget->Update({mTargetPlace, DEPTH}, 168, isBattle && (mTime < 9.35f || mTime > 12));
    if (mBuilding) mBuilding->SetVisible(isBattle);
    // The shield disappears in the frame in which the timetable starts the plasma hit at 8.2, so
    // from then on the building itself is struck. A new time for one needs the same for the other.
    if (mShield) mShield->SetVisible(isBattle && mTime < 8.2f);
    mAttacker->ReceiveLight();
    mTarget->ReceiveLight();
    if (mTime >= whole) {
        // Also sets `mPage` to -1, so that page 0 counts as a change in the next round and is
        // built again.
        ShowPage(-1);
        mTime = 0;
    }
    Gfx::Inst().Render(dt);
}

// ---- The battle: a timetable of effects ----

struct FxGallery::Act {
    // Seconds since the round began. It must be above 0, because a round starts with a span that
    // leaves out 0 itself.
    float Time;
    std::string_view Effect;
    // Added to the place of the target or the building.
    Vector2 Offset{0};

    enum { SHOT, ON_TARGET, ON_BUILDING } Where = ON_TARGET;
};

// The entries needn't be sorted, as the whole table is searched in each frame; those for the
// building stand apart although they overlap with the others in time. An entry without a fourth
// value plays on the target.
const FxGallery::Act FxGallery::BATTLE[] = {
    // clang-format off
    {0.2f, "projectiles/spec", {-60, 0}, Act::SHOT},      {0.9f, "projectiles/pyro", {-20, -20}, Act::SHOT},  {1.6f, "projectiles/grav", {30, 10}, Act::SHOT},
    {2.3f, "projectiles/alien", {-10, 20}, Act::SHOT},    {3.0f, "projectiles/plasma", {20, -10}, Act::SHOT}, {3.7f, "projectiles/voiddmg", {-40, 10}, Act::SHOT},
    {4.4f, "projectiles/blight", {0, 0}, Act::SHOT},
    {6.0f, "shields/hit", {-80, 10}},                   {6.25f, "shields/hit", {-60, -40}},               {6.5f, "shields/hit_heavy", {-70, 20}},
    {6.8f, "shields/hit", {-30, 50}},
    {7.7f, "explosions/small", {-50, 10}},              {8.1f, "explosions/small", {40, -20}},            {8.5f, "explosions/medium", {10, 10}},
    {8.8f, "explosions/small", {70, 15}},               {9.2f, "explosions/large"},                       {9.3f, "explosions/medium", {-70, 15}},
    // clang-format on
    {6.1f, "shields/hit_heavy", {-70, -50}, Act::ON_BUILDING},
    {6.45f, "shields/hit", {30, -90}, Act::ON_BUILDING},
    {6.8f, "shields/hit", {60, 10}, Act::ON_BUILDING},
    {7.2f, "shields/hit_heavy", {-10, -30}, Act::ON_BUILDING},
    {8.2f, "hits/plasma", {0, -40}, Act::ON_BUILDING},
    {8.6f, "explosions/module", {0, -30}, Act::ON_BUILDING},
    {9.4f, "explosions/medium", {70, -20}},
    {11.1f, "warps/in"},
};

void FxGallery::Shoot(std::string_view effect, float time) {
    // The shot leaves ahead of the attacker's middle, which faces right.
    const Vector2 from = mAttackerPlace + Vector2(90, -12);
    FxObject* shot =
        FxManager::Inst().CreateFxObject(effect, from, FxObject::DeathTypeHit | FxObject::TargetShip).Get();
    if (!shot) return;
    shot->SetLiveTime(time);
    // Aims at where the target is now. It drifts only about 5 units in the 1.3 seconds of a shot.
    shot->SetTarget(mTargetPlace);
    shot->InitPath(mTargetPlace);
}

void FxGallery::PlayBattle(float from, float to) {
    for (const Act& act : BATTLE) {
        // The span excludes its start and includes its end, and the next one begins where this one
        // ended, so no act is played twice. With frames at 6.08, 6.1 and 6.12, the act at 6.1
        // plays in the second only. A long frame plays all acts that fall into it.
        if (act.Time <= from || act.Time > to) continue;
        // The last shot starts at 4.4, so its time is over at 5.7, before the first hit on the
        // shields at 6.0.
        if (act.Where == Act::SHOT) Shoot(act.Effect, 1.3f);
        else
            FxManager::Inst().CreateFxObject(act.Effect,
                (act.Where == Act::ON_TARGET ? mTargetPlace : BUILDING_PLACE) + act.Offset, FxObject::UseViewport1);
    }
}

// ---- Pages with all other effects ----

Vector2 FxGallery::PlaceOnPage(int index) const {
    // Centres the grid on the origin, with cells of 208 by 255 units. Two columns would lie at x =
    // -104 and 104. The whole-number division in the next line gives the row.
    return {(static_cast<float>(index % COLUMNS) - (COLUMNS - 1) / 2.0f) * 208,
        (static_cast<float>(index / COLUMNS) - (ROWS - 1) / 2.0f) * 255};
}

// Replaces the page that is shown; -1 only clears it. The new entries get empty handles, and
// `PlayPage` starts their effects.
void FxGallery::ShowPage(int page) {
    mPage = page;
    for (Shown& shown : mShown) {
        shown.Fx.End();
        shown.Name->Dispose();
    }
    mShown.clear();
    for (size_t i = 0; page >= 0 && i < COLUMNS * ROWS; ++i) {
        const size_t number = static_cast<size_t>(page) * COLUMNS * ROWS + i;
        // The last page may have fewer effects than cells.
        if (number >= mEffects.size()) break;
        const Ref<GfxText> name = Gfx::Inst().CreateText(11, "texts");
        // Shows only the part after the last slash, "hit_heavy" for "shields/hit_heavy". Without a
        // slash, `rfind` gives `npos`, adding 1 wraps to 0, and the whole name is shown.
        name->SetText(mEffects[number].substr(mEffects[number].rfind('/') + 1));
        name->SetSize({206, 20});
        name->SetAlignment(GfxText::AlignCenter);
        // Half of the width of 206 centres the name in its cell. It spans 104 to 124 units from
        // the cell's middle, just within the half height of 127.5.
        name->SetPosition(PlaceOnPage(static_cast<int>(i)) + Vector2(-103, 104));
        mShown.push_back({mEffects[number], {}, name});
    }
}

// An empty handle means that the effect hasn't started yet or is over, so short effects repeat for
// as long as their page is shown.
void FxGallery::PlayPage() {
    for (size_t i = 0; i < mShown.size(); ++i)
        if (!mShown[i].Fx)
            mShown[i].Fx = FxManager::Inst().CreateFxObject(mShown[i].Effect, PlaceOnPage(static_cast<int>(i)));
}

}  // namespace qd
