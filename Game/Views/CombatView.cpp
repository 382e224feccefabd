#include "Game/Views/CombatView.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/BattleOrders.h"
#include "Game/Visual/Projectiles.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Renderer.h"

namespace qd {

CombatView::CombatView(CombatController& battle, CombatInitParams init) : GameView(battle), mBattle(&battle), mInitParams(std::move(init)) {}

void CombatView::Init(Ref<Worker> viewSwitchWorker) {
    const BattleFacts& facts = mBattle->Facts();
    EntityManager::Inst().Register<Ship>("Ship");
    constexpr double WAIT_FOR_SECOND_TAP = 0.1;         // seconds
    InputManager::Inst().SetWaitTimeForDoubleAction(WAIT_FOR_SECOND_TAP);
    mOrders = New<BattleOrders>(*this);
    mProjectiles = New<Projectiles>();
    mProjectiles->OnHit.Add<&CombatView::OnProjectileHit>(this);
    mProjectiles->IsWatched.Set<&CombatView::IsWatched>(this);
    GameView::Init(std::move(viewSwitchWorker));
    mArea = &Add<BattleArea>(Iso(), facts.ServerWeightedAverage, facts.BattleRadius, facts.CanEscape ? BattleArea::Edge::LETS_ESCAPE : BattleArea::Edge::HOLDS_SHIPS);
    mArea->ShowEdge(facts.ShowBattleRadius);
    mBattleCamera = &Add<BattleCamera>(*GetScrollCamera());
    ShowSurroundings();
    mBattle->OnNewObject.Add<&CombatView::OnCreateControllerObject>(this);
    mBattle->SetScene(this);
    ControllerDataLoaded();
}
void CombatView::Dispose() {
    if (!IsDisposed()) mBattle->SetScene(nullptr), InputManager::Inst().SetWaitTimeForDoubleAction(0);
    SafeDispose(mOrders);
    SafeDispose(mProjectiles);
    GameView::Dispose();
}

GameView::Surroundings CombatView::GetSurroundings() const {
    const BattleFacts& facts = mBattle->Facts();
    const float half = Iso().serverToIsoLength({1, 0}, facts.BattleRadius);
    const Vector2 middle = Iso().serverToIsoCoords(facts.ServerWeightedAverage), size(half, half * Iso().ViewAngleSin());
    const std::string sky = facts.EnemyIsAlienBase ? "alien_2" : facts.EnemyIsAlien ? "alien_0" : ToText(std::clamp(SectorIndex(), 0, 2));
    return {.Bounds = Rect::Between(middle - size, middle + size), .Sky = "combat_" + sky, .ZoomSetting = ""};
}
void CombatView::ShowSurroundings() {
    auto& sun = New<SceneObject>("Sun", &Scene())->Add<DirectionalLight>();
    sun.Object().SetLocalRotation(LookRotation({0.66f, 0.7f, 0.2f}));
    sun.SetColor({3.5f, 3.1f, 2.6f});
    const Context* planet = doors::Maps::HomePlanetType();
    const std::string look = planet ? planet->GetValueOrElse("meshBase", "") : "";
    constexpr float DIMMED = 0.3f;                      // ships are brighter than what lies behind them
    const Color32 light(Color(ColorOfSector(Look().Background.PlanetLight, SectorIndex())) * DIMMED);
    if (!look.empty()) Background().ShowPlanet({.Name = look, .Light = light, .Speed = Look().Background.PlanetRotationSpeed}, SceneBackground::Corner::LOWER_RIGHT);
}

// ---- What is there ----

void CombatView::OnCreateControllerObject(ObjectController& object) {
    if (!dynamic_cast<CombatShipController*>(&object)) return GameView::OnCreateControllerObject(object);
    const std::string look = object.Node().GetValueOrElse("type.template", "");
    if (IsDisposed() || object.IsDisposed() || look.empty()) return;
    EntityManager::Inst().LoadParams("GameAssets/" + look + "/params.template", EntityManager::EntityCall::Make<&CombatView::OnShipLoaded>(this, &object, LoadingStage(look)));
}
void CombatView::OnShipLoaded(Ref<Entity> entity, ObjectController& object, MultiStageCallback* stage) {
    if (stage) stage->Dispose();
    const Ref<Ship> ship = dynamic_cast<Ship*>(entity.Get());
    const auto* controller = dynamic_cast<const CombatShipController*>(&object);
    if (!ship || !controller || object.IsDisposed() || controller->Vitals.IsDead() || controller->Vitals.HasEscaped()) return;
    ship->Id = object.Id();
    ship->SetIso(Iso());
    ship->SetContextStr("/" + object.FullContextStr());
    ShipEntityLayer().AddChild(ship);
    ship->InitController(object);
    ship->Init();
    mAllShips.push_back(ship);
    mOrders->SelectShip(*ship, true, BattleOrders::Voice::SILENT);          // all of the player's own at first
}
Ship* CombatView::GetShipFromId(uint32_t id) const {
    const CombatObjectController* controller = mBattle->FindByServerIndex(id);
    return controller ? dynamic_cast<Ship*>(GetEntityFromController(*controller)) : nullptr;
}

// ---- What happens ----

void CombatView::ProcessProjectileState(const comms::ProjectileState& state, bool isFriendly) {
    mProjectiles->processProjectileState(state, isFriendly ? Projectiles::Side::FRIEND : Projectiles::Side::ENEMY);
}
bool CombatView::IsWatched(uint32_t id) const {
    const Ship* ship = GetShipFromId(id);
    return ship && mOrders->IsWatched(*ship);
}
void CombatView::OnProjectileHit(uint32_t id, const Vector2& place) {
    if (Ship* ship = GetShipFromId(id)) ship->AddHit(place);
}

void CombatView::Update(float dt) {
    for (const WeakRef<Ship>& ship : std::vector(mAllShips))
        if (ship && ship->IsGone()) ship->Dispose();
    std::erase_if(mAllShips, [](const WeakRef<Ship>& ship) { return !ship || ship->IsDisposed(); });
    if (!mAllShips.empty()) mBattleCamera->Follow(ShipsArea(), dt);
    mOrders->Update(dt);
    GameView::Update(dt);
}
Rect CombatView::ShipsArea() const {
    Vector2 least(std::numeric_limits<float>::max()), most(-least);
    for (const WeakRef<Ship>& ship : mAllShips) {
        least = min(least, ship->Pos() - ship->Length() / 2);
        most = max(most, ship->Pos() + ship->Length() / 2);
    }
    return Rect::Between(least, most);
}
bool CombatView::OnShipAction(Ship& ship, ACTION_TYPE action) { return mOrders->OnShipAction(ship, action); }
bool CombatView::OnEmptySpaceAction(ACTION_TYPE action) { return mOrders->OnEmptySpaceAction(action) || GameView::OnEmptySpaceAction(action); }
bool CombatView::OnLockRemoved() { return mOrders->OnLockRemoved(), true; }
bool CombatView::TakesNearTouch(const Entity& entity) const { return dynamic_cast<const Ship*>(&entity) != nullptr; }
void CombatView::SetScrollPos(Vector2& position, SceneObject& camera) {
    if (mArea && mBattle->Facts().ShowBattleRadius) position = mArea->ClampPosition(mArea->Bounds().Center(), position);
    GameView::SetScrollPos(position, camera);
}
bool CombatView::LeaveView() { return doors::Views::LeaveBattle(), true; }

}  // namespace qd
