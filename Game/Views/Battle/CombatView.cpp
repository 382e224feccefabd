#include "Game/Views/Battle/CombatView.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/BonusNode.h"
#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Entity/Combat/MegaShip.h"
#include "Game/Views/Base/BaseGround.h"
#include "Game/Views/Battle/BaseWalls.h"
#include "Game/Views/Battle/BattleGestures.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/BattleRadar.h"
#include "Game/Views/Battle/StationGround.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Math/ColorUtils.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Widgets/MisclickGuard.h"

namespace qd {

CombatView::CombatView(CombatController& battle, CombatInitParams init)
    : GameView(battle), mBattle(&battle), mInitParams(std::move(init)) {}

void CombatView::Init(Ref<Worker> viewSwitchWorker) {
    const BattleFacts& facts = mBattle->Facts();
    EntityManager::Inst().Register<Ship>("Ship");
    EntityManager::Inst().Register<MegaShip>("MegaShip");
    EntityManager::Inst().Register<CombatModule>("Module");
    EntityManager::Inst().Register<BonusNode>("BonusNode");
    constexpr double WAIT_FOR_SECOND_TAP = 0.1;  // seconds
    InputManager::Inst().SetWaitTimeForDoubleAction(WAIT_FOR_SECOND_TAP);
    mOrders = New<BattleOrders>(*this);
    mGestures = New<BattleGestures>(*this);
    mProjectiles = New<Projectiles>();
    mProjectiles->OnHit.Add<&CombatView::OnProjectileHit>(this);
    mProjectiles->IsWatched.Set<&CombatView::IsWatched>(this);
    mProjectiles->ShipAt.Set<&CombatView::ShipAt>(this);
    GameView::Init(std::move(viewSwitchWorker));
    const auto edge = facts.CanEscape ? BattleArea::Edge::LETS_ESCAPE : BattleArea::Edge::HOLDS_SHIPS;
    mArea = &Add<BattleArea>(Iso(), facts.ServerWeightedAverage, facts.BattleRadius, edge);
    mArea->ShowEdge(facts.ShowBattleRadius);
    GetScrollCamera()->SetWorldZoomSizes(
        std::max(Look().GameCamera.ZoomMax, mArea->Bounds().height), Look().GameCamera.ZoomMinMultiplier);
    mMusic = &Add<BattleMusic>(*mBattle);
    mBattleCamera = &Add<BattleCamera>(*GetScrollCamera());
    GetScrollCamera()->OnMovedByHand.Add<&BattleCamera::Release>(mBattleCamera.Get());
    mRadar = &Add<BattleRadar>(*this);
    ShowSurroundings();
    if (IsAtBase()) Add<BaseGround>(*this);
    mWalls = &Add<BaseWalls>(*this);
    if (facts.Type == CombatType::BaseEncounter) Add<StationGround>(*this);
    OnReady.Add<&CombatView::CallShipWrap>(this);
    mBattle->OnNewObject.Add<&CombatView::OnCreateControllerObject>(this);
    mBattle->SetScene(this);
    ControllerDataLoaded();
}

void CombatView::Dispose() {
    if (!IsDisposed()) {
        mBattle->SetScene(nullptr);
        InputManager::Inst().SetWaitTimeForDoubleAction(0);
    }
    SafeDispose(mGestures);
    SafeDispose(mOrders);
    SafeDispose(mProjectiles);
    GameView::Dispose();
}

bool CombatView::IsAtBase() const { return mBattle->Facts().Type == CombatType::Fleet2Base; }

GameView::Surroundings CombatView::GetSurroundings() const {
    constexpr float EVERYWHERE = 1e5f;  // in a battle without a visible edge, the camera can go anywhere
    const BattleFacts& facts = mBattle->Facts();
    const float half = Iso().serverToIsoLength({1, 0}, facts.ShowBattleRadius ? facts.BattleRadius : EVERYWHERE);
    const Vector2 middle = Iso().serverToIsoCoords(facts.ServerWeightedAverage),
                  size(half, half * Iso().ViewAngleSin());
    std::string sky = "combat_" + ToText(std::clamp(SectorIndex(), 0, 2));
    if (facts.EnemyIsAlienBase) sky = "combat_alien_2";
    else if (facts.EnemyIsAlien) sky = "combat_alien_0";
    if (IsAtBase()) sky = "base_" + ToText(SectorIndex());
    const std::string_view key = facts.EnemyIsAlienBase ? "sectorCombatBaseBackground" : "sectorCombatBackground";
    const std::string ofEvent = MapNavigation::ThemeOf(mBattle->MapId(), key);
    const bool isDrawn = DataManager::Inst().FileExists("GameAssets/Background/Params/" + ofEvent + ".moldex");
    return {.Bounds = Rect::Between(middle - size, middle + size), .Sky = isDrawn ? ofEvent : sky, .ZoomSetting = ""};
}

// The colour of the star's light on this map. It is white, except on the maps of some special events.
static Color StarlightColor(int mapId) {
    Color color;
    (void)ColorUtils::TryHexToColor(MapNavigation::ThemeOf(mapId, "sectorColour"), color);
    return color;
}

void CombatView::ShowSurroundings() {
    auto& sun = New<SceneObject>("Sun", &Scene())->Add<DirectionalLight>();
    const BackgroundParams* space = Background().Look();
    const bool hasPlace = space && space->EnvironmentLightRotation != Vector3();
    sun.Object().SetLocalRotation(
        hasPlace ? FromEuler(space->EnvironmentLightRotation) : LookRotation({0.66f, 0.7f, 0.2f}));
    const Color light = StarlightColor(mBattle->MapId());
    sun.SetColor(Color(3.5f, 3.1f, 2.6f) * light * (space ? space->LightOfStar() : Color::WHITE));
    const Context* planet = doors::Maps::HomePlanetType();
    std::string look = MapNavigation::ThemeOf(mBattle->MapId(), "sectorCombatBasePlanet");
    if (look.empty() && planet) look = planet->GetValueOrElse("meshBase", "");
    // Ships must be brighter than the planet behind them, so the planet shows its night side.
    constexpr float DIMMED = 0.07f;
    constexpr Vector3 BEHIND_IT{0.72f, -0.5f, 0.3f};
    const auto corner = IsAtBase() ? SceneBackground::Corner::UPPER_RIGHT : SceneBackground::Corner::LOWER_RIGHT;
    if (!look.empty())
        Background().ShowPlanet({.Name = look,
                                    .Light = Color(ColorOfSector(Look().Background.PlanetLight, SectorIndex())) * light,
                                    .Brightness = DIMMED,
                                    .Speed = Look().Background.PlanetRotationSpeed,
                                    .ToStar = BEHIND_IT},
            corner);
}

// ---- Ships and buildings ----

void CombatView::OnCreateControllerObject(ObjectController& object) {
    if (!dynamic_cast<CombatShipController*>(&object)) return GameView::OnCreateControllerObject(object);
    const Context& node = object.Node();
    const std::string look = node.GetNonEmptyStringOrElse("skin.template", node.GetValueOrElse("type.template", ""));
    if (IsDisposed() || object.IsDisposed() || look.empty()) return;
    EntityManager::Inst().LoadParams("GameAssets/" + look + "/params.template",
        EntityManager::EntityCall::Make<&CombatView::OnShipLoaded>(this, &object, LoadingStage(look)));
}

// Only buildings react to taps. Asteroids don't, as ships can fly over them.
void CombatView::OnObjectShown(BaseObject& object, bool /*isNew*/) {
    if (!dynamic_cast<CombatModule*>(&object)) object.SetOption(Entity::NoEvents);
}

void CombatView::OnShipLoaded(Ref<Entity> entity, ObjectController& object, MultiStageCallback* stage) {
    if (stage) stage->Dispose();
    const Ref<Ship> ship = dynamic_cast<Ship*>(entity.Get());
    const auto* controller = dynamic_cast<const CombatShipController*>(&object);
    if (!ship || !controller || object.IsDisposed() || controller->Vitals.IsDead() || controller->Vitals.HasEscaped())
        return;
    ship->Id = object.Id();
    ship->SetIso(Iso());
    ship->SetContextStr(object.Path());
    ShipEntityLayer().AddChild(ship);
    ship->InitController(object);
    ship->Init();
    const bool leadsAll = mOrders->AreAllShipsSelected();
    mAllShips.push_back(ship);
    if (IsJoiningFleetHighlighted(controller->Owner.Participant)) ship->SetHighlighted(true);
    ship->OnLost.Add<&BattleOrders::OnShipLost>(mOrders.Get());
    // If the player has selected single ships, ships that arrive later don't change that selection.
    if (leadsAll) mOrders->SelectShip(*ship, true, BattleOrders::Voice::SILENT);
}

Ship* CombatView::GetShipFromId(uint32_t id) const {
    const CombatObjectController* controller = mBattle->FindByServerIndex(id);
    return controller ? dynamic_cast<Ship*>(GetEntityFromController(*controller)) : nullptr;
}

const ICombatEntity* CombatView::FindEntity(uint32_t id) const {
    const CombatObjectController* controller = mBattle->FindByServerIndex(id);
    return controller ? dynamic_cast<const ICombatEntity*>(GetEntityFromController(*controller)) : nullptr;
}

bool CombatView::HideShipArcs() const { return mBattle->Facts().EnemyIsAlien; }

Projectiles::Seen CombatView::ShipAt(const Vector2& place) const {
    constexpr float MAX_DISTANCE = 30;
    const Ship* found = nullptr;
    float nearest = MAX_DISTANCE * MAX_DISTANCE;
    for (const WeakRef<Ship>& ship : mAllShips) {
        const Vector2 way = ship ? ship->Pos() - ship->DisplayOffset() - place : Vector2(MAX_DISTANCE);
        if (dot(way, way) < nearest) {
            nearest = dot(way, way);
            found = ship.Get();
        }
    }
    return found ? Projectiles::Seen{found->DisplayOffset(), found->Length() / 2} : Projectiles::Seen();
}

// ---- Ships that arrive ----

// Lets the first ships of the battle fly in, if there is time for that before the first shot.
void CombatView::CallShipWrap() {
    constexpr float TIME_TO_FLY = 2500;  // milliseconds until the last ship has arrived
    if (mBattle->IsReplay() || mInitShipWarped) return;
    for (const Ref<CombatShipController>& ship : mBattle->Ships()) {
        const CombatBattleParticipantInfo* owner = mBattle->Participants().At(ship->Owner.Participant);
        if (owner && owner->JoinTime.Left() > TIME_TO_FLY && ship->Node().GetValueOrElse("type.noWarp", 0) == 0)
            ship->Warp.InitWorldWarp();
    }
    mInitShipWarped = true;
}

void CombatView::SetParticipantShipsHighlightState(int slot, bool isHighlighted) {
    for (const WeakRef<Ship>& ship : mAllShips)
        if (ship && ship->ShipController() && ship->ShipController()->Owner.Participant == slot)
            ship->SetHighlighted(isHighlighted);
    mJoiningFleets[slot] = isHighlighted;
}

bool CombatView::IsJoiningFleetHighlighted(int slot) const {
    const auto found = mJoiningFleets.find(slot);
    return found != mJoiningFleets.end() && found->second;
}

void CombatView::ProcessWallState(const comms::BarrierConnection& wall) {
    if (mWalls) mWalls->ProcessWallState(wall);
}

// ---- Events of the battle ----

void CombatView::Restart() {
    FxManager::Inst().DestroyShortLiveObjects();
    mBattleCamera->JumpToShips();
    if (mMusic) mMusic->Restart();
}

void CombatView::ProcessProjectileState(const comms::ProjectileState& state, ShooterSide side) {
    mProjectiles->processProjectileState(state, side);
}

bool CombatView::IsWatched(uint32_t id) const {
    const Ship* ship = GetShipFromId(id);
    return ship && mOrders->IsWatched(*ship);
}

void CombatView::OnProjectileHit(uint32_t id, const Vector2& place) {
    if (mMusic) mMusic->AdjustBattleIntensity(1);
    if (Ship* ship = GetShipFromId(id)) ship->AddHit(place);
}

void CombatView::Update(float dt) {
    // The buttons "Retreat" and "Auto" appear where the base had other buttons. Presses are ignored while the battle
    // opens, so that the player doesn't hit these two by mistake.
    if (doors::Hud::IsLoadingScreenActive()) MisclickGuard::BlockInput(nullptr);
    for (const WeakRef<Ship>& ship : std::vector(mAllShips))
        if (ship && ship->IsGone()) ship->Dispose();
    std::erase_if(mAllShips, [](const WeakRef<Ship>& ship) { return !ship || ship->IsDisposed(); });
    const auto radar = mRadar->IsNeeded() ? BattleCamera::Radar::SHOWN : BattleCamera::Radar::HIDDEN;
    const bool isAiming = mGestures->IsDragging()
        // the camera doesn't move anything away from under the finger
        || InputManager::Inst().NumberOfFingersDown() > 0;
    if (!mAllShips.empty() && !isAiming) {
        mBattleCamera->LookForFight(IsFightSeen(), dt);
        mBattleCamera->Follow(ShipsArea(), radar, dt);
    }
    mGestures->Update(dt);
    mOrders->Update();
    mSpacing.Update(mAllShips, *GetScrollCamera(), dt);
    MarkTargetedBuildings();
    mProjectiles->Update();
    GameView::Update(dt);
}

void CombatView::MarkTargetedBuildings() const {
    for (const Ref<CombatModuleController>& module : mBattle->Modules()) {
        auto* building = dynamic_cast<CombatModule*>(GetEntityFromController(*module));
        const auto id = static_cast<int>(module->ServerIndex());
        if (building)
            building->SetTargeted(std::ranges::any_of(mOrders->SelectedShips(),
                [id](const WeakRef<Ship>& ship) { return ship && ship->OrderLine().Target() == id; }));
    }
}

static bool HasWeapon(CombatModuleController& module) {
    return std::ranges::any_of(module.Fitted()->Components(), [](const auto& part) { return part->IsWeapon(); });
}

bool CombatView::IsFightSeen() const {
    return std::ranges::any_of(mAllShips, [&](const WeakRef<Ship>& ship) {
        return !ship->IsDead() && !ship->HasEscaped() && mBattleCamera->Sees(ship->Pos());
    }) || std::ranges::any_of(mBattle->Modules(), [&](const Ref<CombatModuleController>& module) {
        const ControlledEntity* turret = !module->Vitals.IsDead() && HasWeapon(*module)
            ? GetEntityFromController(*module)
            : nullptr;
        return turret && mBattleCamera->Sees(turret->AbsArea().Center());
    });
}

// The area of all ships and armed buildings, or of the other buildings once all armed ones are lost.
Rect CombatView::ShipsArea() const {
    Vector2 least(std::numeric_limits<float>::max()), most(-least);
    if (IsAtBase()) least = most = mArea->Bounds().Center();
    for (const WeakRef<Ship>& ship : mAllShips) {
        if (ship->HasEscaped()) continue;
        least = min(least, ship->Goal() - ship->Length() / 2);
        most = max(most, ship->Goal() + ship->Length() / 2);
    }
    const auto isTurret = [](const Ref<CombatModuleController>& module) {
        return !module->Vitals.IsDead() && HasWeapon(*module);
    };
    const bool hasTurrets = std::ranges::any_of(mBattle->Modules(), isTurret);
    for (const Ref<CombatModuleController>& module : mBattle->Modules()) {
        const bool isSeen = hasTurrets ? isTurret(module) : !module->Vitals.IsDead() && !module->IsField();
        const ControlledEntity* building = isSeen ? GetEntityFromController(*module) : nullptr;
        if (!building) continue;
        least = min(least, building->AbsArea().Min());
        most = max(most, building->AbsArea().Max());
    }
    return Rect::Between(least, most);
}

void CombatView::ScrollTo(const Vector2& place) {
    mBattleCamera->Release();
    GetScrollCamera()->ClearFollowTarget();
    GetScrollCamera()->JumpTo(place);
}

void CombatView::ScrollToShip(Ship& ship) {
    mBattleCamera->Release();
    GetScrollCamera()->SetFollowTarget(&ship);
}

bool CombatView::OnShipAction(Ship& ship, ACTION_TYPE action) { return mGestures->OnShipAction(ship, action); }

bool CombatView::OnBuildingAction(const ControlledEntity& building, ACTION_TYPE action) {
    return mGestures->OnTargetAction(building, action);
}

bool CombatView::OnEmptySpaceAction(ACTION_TYPE action) {
    return mGestures->OnEmptySpaceAction(action) || GameView::OnEmptySpaceAction(action);
}

bool CombatView::OnLockRemoved() { return mGestures->OnLockRemoved(), true; }

bool CombatView::AcceptsNearTouch(const Entity& entity) const { return dynamic_cast<const Ship*>(&entity) != nullptr; }

void CombatView::SetScrollPos(Vector2& position, SceneObject& camera) {
    if (mArea && mBattle->Facts().ShowBattleRadius) position = mArea->ClampPosition(mArea->Bounds().Center(), position);
    GameView::SetScrollPos(position, camera);
}

static void LeaveBattleForGood() { doors::Views::LeaveBattle(); }

// Asks the player whether to leave the battle. Spectators aren't asked, since they lose nothing.
void CombatView::AskToLeave(Ref<Call> leave) {
    const CombatView* view = Current();
    if (!view || view->mBattle->IsPlayerSpectator() || view->mBattle->CurrentState() == CombatState::End)
        return leave->Process();
    doors::Popups::Ask(
        {.Tag = "leaveBattle",
            .Title = "[/s.battle_leave_title]",
            .Message = view->mInitParams.IsClientBase ? "[/s.battle_leave_base]" : "[/s.battle_leave_question]",
            .Buttons = {{"[/s.battle_leave_stay]", "no"}, {"[/s.combat_leave]", "yes", ButtonType::Red}}},
        std::move(leave));
}

// Called for the Back key. Asks first, since the player may have pressed the key to close a dialog that has just closed
// by itself.
bool CombatView::LeaveView() {
    AskToLeave(Call::Make<&LeaveBattleForGood>(nullptr));
    return true;
}

}  // namespace qd
