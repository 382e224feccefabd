/*
 * Keeps a second camera over the battle and places plain shapes on the ground for it: one disc for
 * each living ship or building, and a ring for the battle's edge. Nothing exists until `Update`
 * first finds that `HidesShips` is true; from then on the display stays, even if all ships come
 * back into sight. Each later `Update` applies the zoom, shifts the radar's camera after the
 * game's camera, and then places the shapes. `CameraAreaOnRadar` and `LookAt` convert between
 * ground and picture with the same camera position and `HalfSize`.
 */
#include "Game/Views/Battle/BattleRadar.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Visual/GameFactory.h"
#include "Game/Visual/ScenePass.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Camera.h"

namespace qd {

static constexpr std::string_view LAYER = "radarships";
// the sizes of the dots and lines are made for a radar of this width, and change with it
static constexpr float PANEL = 150;

BattleRadar::BattleRadar(CombatView& view) : mView(view) {}

void BattleRadar::Dispose() {
    SafeDispose(mEdge);
    for (Ref<GfxShape>& dot : mDots) SafeDispose(dot);
    mDots.clear();
    SafeDispose(mDisplay);
    Disposable::Dispose();
}

Ref<RenderTexture> BattleRadar::Texture() const { return mDisplay ? mDisplay->Texture() : nullptr; }

bool BattleRadar::HidesShips() const {
    constexpr size_t MANY_SHIPS = 12;
    // Counts the entries of the list as they are, without the checks below for dead, escaped or
    // arriving ships.
    if (mView.AllShips().size() > MANY_SHIPS) return true;
    const Camera& camera = mView.GameCamera();
    // `Size` is half the height of the view: with size 100 and aspect 1.5, a ship 160 to the side
    // of the camera is out of sight.
    const Vector2 half = Vector2(camera.Aspect(), 1) * camera.Size();
    return std::ranges::any_of(mView.AllShips(), [&](const WeakRef<Ship>& ship) {
        if (!ship || ship->IsDead() || ship->HasEscaped() || ship->IsFlyingIn()) return false;
        const Vector2 way = glm::abs(ship->Pos() - Vector2(camera.Object().Position()));
        return way.x > half.x || way.y > half.y;
    });
}

// Half the size of the ground that the radar shows. Without zoom, it is a little more than the area within the battle's
// edge.
Vector2 BattleRadar::HalfSize() const {
    constexpr float ZOOM_STEPS[] = {0.73f, 0.87f, 1, 1.13f, 1.27f}, ENLARGED_BY = 1.3f;
    // `mZoom` from -2 to 2 picks the step, so `Zoom` must keep it in that range. For bounds 200
    // wide, half the width is 130 at zoom 0, but about 95 at -2, which cuts off the battle's edge.
    return mView.Area().Bounds().Size() / 2.f * (ENLARGED_BY * ZOOM_STEPS[mZoom + 2]);
}

void BattleRadar::Zoom(int steps) { mZoom = std::clamp(mZoom + steps, -2, 2); }

void BattleRadar::Update(float /*dt*/) {
    constexpr int ROUND = 60;  // straight pieces of the circle at the edge; with fewer, its corners would be seen
    if (!mDisplay) {
        if (!HidesShips()) return;
        mDisplay = New<RadarDisplay>(mView.GameCamera());
        mDisplay->GetCamera().Object().SetPosition(
            {mView.Area().Bounds().Center(), mView.GameCamera().Object().Position().z});
        mEdge = GameFactory::Inst().CreateShape("shipcombatui/arccap_combatrange_radar", LAYER);
        if (mEdge) mEdge->SetNumQuads(ROUND);
    }
    mDisplay->SetHalf(HalfSize());
    KeepSeenPart();
    ShowDots();
    mDisplay->Update();
}

Rect BattleRadar::CameraAreaOnRadar() const {
    if (!mDisplay) return {0, 0, 1, 1};
    const Camera& game = mView.GameCamera();
    // `size` is the share of the picture that the game's camera covers, at most 1, so that the
    // upper limit `1.f - size` can't fall below 0. A centred camera with a share of 0.5 gives 0.25
    // for `least`.
    const Vector2 middle(game.Object().Position() - mDisplay->GetCamera().Object().Position()),
        size = min(Vector2(game.Aspect(), 1) * game.Size() / HalfSize(), Vector2(1)),
        least = clamp((middle / HalfSize() + 1.f - size) / 2.f, Vector2(0), 1.f - size);
    return {least.x, least.y, size.x, size.y};
}

// Moves the radar's area when the game's camera shows places outside of it.
void BattleRadar::KeepSeenPart() {
    const Camera& game = mView.GameCamera();
    SceneObject& radar = mDisplay->GetCamera().Object();
    // How far the two cameras may be apart before the game's view crosses the radar's border. With
    // halves of 130 and 50 this is 80, so at a distance of 100 the radar moves by 20. If the game
    // shows more than the radar, it is 0 and the radar centres on the game's camera.
    const Vector2 most = max(HalfSize() - Vector2(game.Aspect(), 1) * game.Size(), Vector2(0)),
                  way(game.Object().Position() - radar.Position());
    radar.SetPosition(radar.Position() + Vector3(way - clamp(way, -most, most), 0));
}

void BattleRadar::LookAt(const Vector2& place) {
    if (mDisplay) mView.ScrollTo(Vector2(mDisplay->GetCamera().Object().Position()) + (place * 2.f - 1.f) * HalfSize());
}

void BattleRadar::AddDot(const Vector2& place, float radius, const Color32& color) {
    // Discs are reused from frame to frame, and a new one is made only when all are taken. A null
    // result also keeps its place in the list.
    if (mNumDots == mDots.size()) mDots.push_back(GameFactory::Inst().CreateShape("shipring/disc", LAYER));
    GfxShape* dot = mDots[mNumDots++].Get();
    if (!dot) return;
    // Converts from panel units to ground units, so that dots keep their size in the picture at
    // each zoom: with a half size of 150, radius 5 becomes 10, which is 5/150 of the full width of
    // 300.
    const Vector2 size = HalfSize() * (2 * radius / PANEL);
    dot->SetVisible(true);
    dot->SetColor(color);
    dot->SetArcPosition(place.x, place.y);
    dot->SetArcRadiuses(0, 0, size.x, size.y);
}

void BattleRadar::ShowDots() {
    constexpr float BUILDING = 2.2f, SMALLEST = 2.4f, LARGEST = 5, BY_LENGTH = 1 / 55.f, LINE = 3;
    mNumDots = 0;
    for (const auto& module : mView.BattleController().Modules()) {
        const ControlledEntity* building = module->Vitals.IsDead() || module->IsField()
            ? nullptr
            : mView.GetEntityFromController(*module);
        const auto side = module->IsFriendlySide() ? CombatEntityType::Player : CombatEntityType::Enemy;
        if (building) AddDot(building->AbsArea().Center(), BUILDING, ColorOf(side));
    }
    // Dividing by `Growth` removes the enlargement that `BattleSpacing` sets for drawing. Lengths
    // below 132 then give the smallest dot, and those above 275 the largest.
    for (const WeakRef<Ship>& ship : mView.AllShips())
        if (ship && !ship->IsDead() && !ship->HasEscaped() && !ship->IsFlyingIn())
            AddDot(ship->Pos(), std::clamp(ship->Length() / ship->Growth() * BY_LENGTH, SMALLEST, LARGEST),
                ColorOf(ship->EntityType()));
    // Discs left over from a frame with more dots would otherwise stay visible at their old
    // places.
    for (size_t i = mNumDots; i < mDots.size(); ++i)
        if (mDots[i]) mDots[i]->SetVisible(false);
    if (!mEdge) return;
    const Rect edge = mView.Area().Bounds();
    // The ring reaches `LINE` panel units to either side of the edge, so it is 6 units thick at
    // each zoom.
    const Vector2 half = edge.Size() / 2.f, line = HalfSize() * (2 * LINE / PANEL);
    mEdge->SetVisible(mView.BattleController().Facts().ShowBattleRadius);
    mEdge->SetArcPosition(edge.Center().x, edge.Center().y);
    mEdge->SetArcRadiuses(half.x - line.x, half.y - line.y, half.x + line.x, half.y + line.y);
}

}  // namespace qd
