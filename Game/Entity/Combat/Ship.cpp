#include "Game/Entity/Combat/Ship.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Entity/Combat/IBattleForEntities.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

// Visual effects are made for a ship of this size, and are scaled for others. The size is half of the ship's length on
// the display.
static constexpr float EFFECTS_MADE_FOR = 80;

void Ship::Construct(Ref<const EntityParams> params) {
    mShipParams = dynamic_cast<const ShipParams*>(params.Get());
    if (!mShipParams) mShipParams = New<ShipParams>();
    BattleObject::Construct(std::move(params));
}

static bool IsFlagship(const CombatShipController& ship) { return ship.Node().GetValueOrElse("type.flagship", 0) > 0; }

void Ship::SetLength(float value) {
    Scale3 = Vector3(value / LENGTH);
    const float side = std::max(mShipParams->ClickableSize, value);
    SetHotSpot({side / 2, side / 2});
    SetArea(Rect::Between(Pos() - side / 2, Pos() + side / 2));
}

void Ship::SetGrowth(float value) { SetLength(Length() / std::exchange(mGrowth, value) * value); }

void Ship::Init() {
    // Small ships are drawn larger than they are, so that players can tell them apart.
    constexpr float SMALLEST_LENGTH = 85, LENGTH_PER_RADIUS = 3;
    SetLength(SMALLEST_LENGTH + LENGTH_PER_RADIUS * GetServerRadius());
    BattleObject::Init();
    mShading = std::make_unique<ShipShading>(*mShipParams);
    mAnimation = std::make_unique<ShipUnfoldAnimation>(mShipParams->Animation);
    std::vector<Vector3> spots;
    for (const Dummy& dummy : mShipParams->Dummies)
        if (dummy.Name.starts_with("Damage")) spots.push_back(dummy.Position);
    if (spots.empty()) spots = {{0, 1, 0}, {0.5f, -2, 0}, {-0.5f, 3, 0}};
    mEffects.Init(std::move(spots));
    if (ShipController()) mWeapons = std::make_unique<ShipWeapons>(*ShipController(), *this);
    mRing = New<ShipRing>(EntityType());
    mShipUI = New<CombatEntityUI>(EntityType(), CombatEntityUI::Rows::HULL);
    CreateFxGroup("exhaust");
    CombatShipController* ship = ShipController();
    if (!ship) return;
    ShowMarkLevel(*ship);
    WearSkin();
    mIcons = New<StatusIcons>(ship->Status, StatusIcons::OF_SHIPS);
    mIcons->FollowTriggers(*ship);
    mTriggers = New<TriggerEffects>(*ship);
    mLinks = New<ShipLinkEffects>(ship->Vitals, *this);
    OnPhaseSyncEffectReceived(ship->Vitals.PhaseSyncEffect());
    if (PipType() != PipRenderer::PipType::NONE)
        mPip = New<PipRenderer>(PipType(), IsFlagship(*ship), ship->Node().GetValueOrElse("type.faction", ""));
    if (ship->Spawn.ShipWasSpawned() && !ship->Spawn.ShipSpawningComplete())
        OnShipSpawned(ship->Spawn.ShipSpawnEffect());
}

// Whether there is a better version of this hull that the player can already build.
static bool HasAvailableUpgrade(const Context& ship) {
    constexpr std::string_view FIRST_UPGRADE = "type.upgradeInfo.0.";
    const auto number = [&](std::string_view key, int otherwise) {
        return ship.GetValueOrElse(std::string(FIRST_UPGRADE) + std::string(key), otherwise);
    };
    if (number("hasUpgrade", 0) != 1) return false;
    const int known = Context::Root().GetValueOrElse("instances.base.GameFeatures.tech", 0);
    return number("hasUpgradeResearch", 0) != 1 || known >= number("upgradeResearchType.techVersion", 0);
}

// Shows the version of the ship's hull. Players see it for enemy ships, and for ships that their own ships have built.
// Spectators see it for all ships.
void Ship::ShowMarkLevel(const CombatShipController& ship) {
    const Ref<CombatController> battle = ship.CombatObjectController::Controller();
    const bool isOther = EntityType() == CombatEntityType::Enemy || EntityType() == CombatEntityType::PlayerSpawned;
    const bool isWatched = battle && (battle->IsReplay() || battle->IsPlayerSpectator());
    const bool isAlienFlagship = IsFlagship(ship) && ship.Node().GetValueOrElse("type.faction", "") == "Alien";
    const int level = ship.Node().GetValueOrElse("type.markLevel", -1);
    if ((isOther || isWatched) && !isAlienFlagship) mShipUI->SetMarkLevel(level, HasAvailableUpgrade(ship.Node()));
}

// The server may send a ship's parts, and with them its skin, later than the ship.
void Ship::WearSkin() {
    const std::string skin = ShipController()->Node().GetValueOrElse("skin.skin", "");
    if (skin == Skin()) return;
    SetSkin(skin);
    UpdateState();
}

void Ship::Dispose() {
    EndParts();
    BattleObject::Dispose();
}

void Ship::EndParts() {
    if (mWeapons) mWeapons->End();
    mEffects.End();
    mOrderLine->Dispose();
    mRangeDisplay->Dispose();
    SafeDispose(mRing);
    SafeDispose(mShipUI);
    SafeDispose(mIcons);
    SafeDispose(mTriggers);
    SafeDispose(mLinks);
    SafeDispose(mPip);
    mLastResortWeapon->Dispose();
    RemoveFxGroup("exhaust");
}

CombatEntityType Ship::EntityType() const {
    const CombatShipController* ship = ShipController();
    return ship ? ship->Status.EntityType() : CombatEntityType::Enemy;
}

// ---- Events of its controller ----

void Ship::RegisterForControllerEvents() {
    BattleObject::RegisterForControllerEvents();
    CombatShipController* ship = ShipController();
    if (!ship) return;
    ship->OnMessageForView.Add<&Ship::OnMessageFromController>(this);
    ship->Vitals.OnShipDeath.Add<&Ship::OnControllerShipDeath>(this);
    ship->Vitals.OnPhaseSyncEffectReceived.Add<&Ship::OnPhaseSyncEffectReceived>(this);
    ship->Status.OnMindControlUpdate.Add<&Ship::OnMindControlUpdate>(this);
    ship->OnAggroIdleUpdated.Add<&Ship::OnAggroIdleUpdated>(this);
    ship->PartStats.SkinId.OnChanged.Add<&Ship::WearSkin>(this);
    ship->Spawn.OnShipSpawned.Add<&Ship::OnShipSpawned>(this);
    ship->Spawn.OnShipSpawnComplete.Add<&Ship::OnShipSpawnComplete>(this);
    ship->Spawn.OnOpening.Add<&Ship::OnOpening>(this);
    ship->Spawn.OnParentShipPlaySpawnEffect.Add<&Ship::OnParentShipPlaySpawnEffect>(this);
}

void Ship::OnMessageFromController(ObjectController::MessageForView message, ObjectController& sender) {
    using enum ObjectController::MessageForView;
    if (!mWeapons || mIsDying || mHasLeft) return;
    CombatShipController& ship = *ShipController();
    const float warmup = static_cast<float>(ship.Vitals.GetShipWeaponWarmupTime()) / 1000;
    if (message == WeaponFire) mWeapons->Fire(sender);
    else if (message == WeaponWarmup) mWeapons->WarmUp(sender);
    else if (message == OnShieldDeathWeaponWarmup) mLastResortWeapon->Begin(ship.Vitals.OnShieldDeathWeapon(), warmup);
    else if (message == OnHealthWeaponWarmup) mLastResortWeapon->Begin(ship.Vitals.OnHealthWeapon(), warmup);
    else mSounds.OnMessage(ship, message, Pos());
}

void Ship::OnControllerShipDeath() {
    if (mIsDying || mHasLeft) return;
    mIsDying = true;
    SetOption(NoEvents);
    if (const CombatShipController* ship = ShipController()) mPose.Die(*ship, *mShipParams, Iso());
    mEffects.Explode(Pos(), Length() / 2);
    AudioEngine::PlayBank("shipexplosion", Controller(), {Pos(), 0});
    if (const CombatShipController* ship = ShipController()) mSounds.Say(*ship, "voshipdestroyed", Pos());
    if (mWeapons) mWeapons->LoseSquadrons();
    EndParts();
    OnLost.Raise(*this);
}

// Called when another ship has made this one, which is highlighted until the server says that it is complete.
void Ship::OnShipSpawned(std::string_view effect) {
    if (mIsDying || mHasLeft) return;
    SetHighlighted(true);
    mEffects.ShowWith(ShipEffects::SPAWNING, effect, 1);
    AudioEngine::PlayBank("shipmovestart", Controller(), {Pos(), 0});
}

void Ship::OnShipSpawnComplete() {
    SetHighlighted(false);
    mEffects.ShowWith(ShipEffects::SPAWNING, "", 0);
}

// Called when this ship begins to make another ship. The ship's model is open meanwhile. The server may report this
// several times in a row; only the first report counts.
void Ship::OnOpening(float seconds) {
    const double now = TimeManager::GetGameTimeSeconds();
    if (mIsDying || mHasLeft || now < mIsOpenUntil) return;
    mIsOpenUntil = now + seconds;
    mAnimation->OpenFor(seconds);
    mEffects.ShowWith(ShipEffects::SPAWNING, "ships/opening", Length() / 2 / EFFECTS_MADE_FOR, seconds);
}

void Ship::OnParentShipPlaySpawnEffect(std::string_view effect, float seconds) {
    if (!mIsDying && !mHasLeft && !effect.empty()) mEffects.ShowWith(ShipEffects::SPAWNING, effect, 1, seconds);
}

void Ship::OnPhaseSyncEffectReceived(std::string_view effect) {
    if (!mIsDying && !mHasLeft) mEffects.ShowWith(ShipEffects::PHASE_SYNC, effect, Length() / 2 / EFFECTS_MADE_FOR);
}

void Ship::OnMindControlUpdate(CombatEntityType type) {
    if (mShipUI) mShipUI->SetEntityType(type);
    if (mRing) mRing->SetEntityType(type);
}

void Ship::OnAggroIdleUpdated() {
    if (mPip)
        mPip->UpdatePipStatus(
            PipType(), IsFlagship(*ShipController()), ShipController()->Node().GetValueOrElse("type.faction", ""));
}

// The ship escapes from the battle: its hull flies off the screen.
void Ship::Leave() {
    mHasLeft = true;
    SetOption(NoEvents);
    EndParts();
    mPose.Jump();
    mEffects.WarpOut(Pos(), Length() / 2);
    AudioEngine::PlayBank("shipwarpout", Controller(), {Pos(), 0});
    CreateFxGroup("exhaust");
}

void Ship::AddHit(const Vector2& place) {
    const CombatShipController* ship = ShipController();
    if (!ship || mIsDying || mHasLeft || !mShading) return;
    // Converts the hit's position on the display to a position on the ship's own plane, which is tilted.
    const Vector3 up = Rot3 * AXIS_Z, way(place - Vector2(Pos3), 0);
    const float depth = std::abs(up.z) > 0.1f ? -dot(way, up) / up.z : 0;
    mShading->AddHit(place, glm::conjugate(Rot3) * (way + Vector3(0, 0, depth)) / Scale3);
    mEffects.Hit(place, ship->Vitals.ShieldHealth() > 0);
}

bool Ship::OnInputChanged(ACTION_TYPE action) {
    IBattleForEntities* view = IBattleForEntities::Current();
    return view && view->OnShipAction(*this, action);
}

void Ship::SetChosen(bool value) {
    if (mRing) mRing->SetSelected(value);
    if (mShipUI) mShipUI->SetSelected(value);
}

void Ship::SetTargeted(bool value) {
    constexpr float SECONDS = 3;
    if (!mRing) return;
    if (value && !mRing->IsTargeted()) mReachTime = SECONDS;
    mRing->SetTargeted(value);
}

void Ship::SetHighlighted(bool value) {
    if (mShading) mShading->SetHighlighted(value);
}

Vector2 Ship::Goal() const {
    const CombatShipController* ship = ShipController();
    return ship && ship->Warp.IsWrapping() ? Iso().serverToIsoCoords(ship->Position() + ship->MovementVector()) : Pos();
}

PipRenderer::PipType Ship::PipType() const {
    using enum PipRenderer::PipType;
    const CombatShipController& ship = *ShipController();
    const bool isFlagship = IsFlagship(ship);
    if (ship.Owner.IsPlayerOwnShip) return isFlagship ? PLAYER_FLAGSHIP : PLAYER;
    if (ship.IsFriendlySide()) return NONE;
    if (ship.IsShipIdle()) return isFlagship ? INACTIVE_FLAGSHIP : INACTIVE;
    return isFlagship ? ENEMY_FLAGSHIP : ENEMY;
}

// ---- Once a frame ----

Ref<GfxDisplay3D> Ship::CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) {
    const auto hull = New<ShipHull>();
    hull->Init(mShipParams);
    hull->Load(url, std::move(onLoaded), Skin());
    return hull;
}

void Ship::Render(const Vector2& position) {
    CombatShipController* ship = ShipController();
    if (!ship || !mShading || (mHasLeft && IsGone())) return;
    if (!mHasLeft && !mIsDying && ship->Vitals.HasEscaped()) Leave();
    const float dt = TimeManager::GetDtScaled();
    mPose.Update(*ship, *mShipParams, Iso(), dt);
    const GfxViewport* viewport = Gfx::Inst().GetViewport(mShipParams->Viewport);
    const Vector2 place = Pos() + mPose.Drift();
    Pos3 = {place, viewport ? viewport->DepthNear() : 0};
    Rot3 = mPose.Rotation();
    BattleObject::Render(position);
    if (auto* hull = dynamic_cast<ShipHull*>(CurrentDisplay3D())) {
        hull->SetVisible(!mPose.IsGone());
        mShading->Update(*hull, *ship, mPose.Darkening(), dt);
    }
    if (mIsDying || mHasLeft) return;
    if (GfxDisplay3D* model = CurrentDisplay3D())
        if (const std::string_view begun = mAnimation->Update(*model, *ship, mPose.Thrust(), dt); !begun.empty())
            CreateFxGroup(begun);
    // shows a flash when the ship arrives
    if (ship->Warp.IsFlying() && std::exchange(mHasArrived, false)) mEffects.WarpIn(Goal(), Length() / 2);
    mHasArrived = mHasArrived || !ship->Warp.IsWrapping();
    mEffects.Update(Pos3, Rot3, Scale3.x, ship->Vitals.Health());
    mShading->Flash(mLastResortWeapon->Update(place, Length() / 2, Iso(), dt));
    mWeapons->Update(dt, Pos3.z);
    mTriggers->Update(place, Length() / 2 / EFFECTS_MADE_FOR);
    mLinks->Update(dt);
    mSounds.FollowPhase(*ship, place);
    ShowMarks(place, dt);
}

// Shows the charges of two abilities: the prime shift, which makes the ship stronger, and the phase screen, a second
// shield. Returns how full the shield's bar is.
float Ship::ShowCharges(const CombatShipController& ship) const {
    if (ship.PrimeShift.HasPrimeShiftComponent()) {
        // A threshold below 1 is a share of the full charge. Otherwise threshold and charge are both numbers of points.
        const float threshold = ship.PrimeShift.TriggerThreshold(), full = std::max(threshold, 1.f);
        mShipUI->SetPrimeShift({ship.PrimeShift.CurrentCharge() / full, threshold / full});
    } else if (ship.PhaseScreen.HasPhaseScreen()) {
        const ShipPhaseScreen::Bar bar = ship.PhaseScreen.GetPhaseBarRatio();
        mShipUI->SetPhaseScreen({bar.Charge, bar.Buffer, ship.PhaseScreen.IsPhaseScreenEnabled()});
        return bar.Base;
    }
    return ship.Vitals.ShieldHealth();
}

// Which bars are shown above the ship. It may get a shield during the battle.
static CombatEntityUI::Rows RowsOf(const ShipVitals& vitals) {
    if (vitals.CurrentShieldType() == ShieldState::LifeStealArmor) return CombatEntityUI::Rows::ARMOUR_AND_HULL;
    return vitals.HasShield() ? CombatEntityUI::Rows::SHIELD_AND_HULL : CombatEntityUI::Rows::HULL;
}

// Shows the ring, lines and ranges on the ground, and the bars and icons above the ship. They are hidden while the ship
// flies in.
void Ship::ShowMarks(const Vector2& place, float dt) {
    CombatShipController& ship = *ShipController();
    const IBattleForEntities* view = IBattleForEntities::Current();
    const float half = Length() / 2, health = ship.Vitals.Health();
    const bool isHere = !ship.Warp.IsWrapping(),
               hidesReach = !ship.Owner.IsPlayerOwnShip && view && view->HideShipArcs();
    mRing->SetVisible(isHere);
    const bool isCharging = ship.PrimeShift.HasPrimeShiftComponent() || ship.PhaseScreen.HasPhaseScreen();
    const bool isWhole = health >= 1 && !isCharging && (!ship.Vitals.HasShield() || ship.Vitals.ShieldHealth() >= 1);
    mShipUI->SetVisible(isHere && health > 0 && (mHasFullBars || !isWhole));
    mReachTime = std::max(mReachTime - dt, 0.f);
    float reach = mIsReachShown ? 1 : std::min(mReachTime, 1.f);
    if (!isHere || hidesReach) reach = 0;
    const ControlledEntity* target = Target();
    mRangeDisplay->Update(place, ship, Iso(), reach, dynamic_cast<const ICombatEntity*>(target));
    mRangeDisplay->UpdateBoost(place, ship, Iso(), isHere);
    if (!isHere) return mIcons->Hide();
    mRing->Update(place, half * 1.04f, dt);
    mOrderLine->Update(place, DisplayOffset(), half, target ? std::optional(target->AbsArea().Center()) : std::nullopt,
        mRing->IsSelected(), dt);
    mShipUI->SetGroupNumber(ship.Owner.IsPlayerOwnShip ? ship.GroupIndex + 1 : 0);
    mShipUI->SetCast(mLastResortWeapon->Left());
    mShipUI->SetRows(RowsOf(ship.Vitals));
    const float shield = ShowCharges(ship);
    mShipUI->Update(place - Vector2(0, half * 0.75f), health, shield);
    mIcons->Update(mShipUI->End());
    if (mPip) mPip->RenderPips(place);
}

// The target that the player has given the ship; null if there is none or it no longer exists.
const ControlledEntity* Ship::Target() const {
    const Ref<CombatController> battle = mOrderLine->Target() == ShipOrderLine::NOBODY
        ? nullptr
        : ShipController()->CombatObjectController::Controller();
    const CombatObjectController* target = battle
        ? battle->FindByServerIndex(static_cast<uint32_t>(mOrderLine->Target()))
        : nullptr;
    const ControllerEntities* entities = ControllerEntities::Current();
    const ControlledEntity* shown = target && entities ? entities->GetEntityFromController(*target) : nullptr;
    const auto* fights = dynamic_cast<const ICombatEntity*>(shown);
    return fights && !fights->IsDead() ? shown : nullptr;
}

// The engines' flames point back. Their size depends on the nozzle and on the thrust.
void Ship::RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) {
    constexpr float AT_REST = 0.4f, MADE_FOR = 10, JUMP = 1500;
    const auto nozzle = std::ranges::find(mShipParams->Dummies, instance.Item->Slot, &Dummy::Name);
    const float radius = nozzle == mShipParams->Dummies.end() ? 1 : nozzle->Radius;
    const Vector3 place = Vector3(Vector2(Pos3), position.z) + Rot3 * instance.Offset * Scale3;
    const bool hasJumped = distance(fx.Pos, Vector2(place)) > JUMP;
    fx.SetPosition(Vector2(place));
    fx.PosZ = place.z;
    if (hasJumped) fx.RestartTrail();
    fx.Dir = mPose.Ahead() * 0.01f;
    fx.Intensity = radius * Scale3.x / MADE_FOR * std::lerp(AT_REST, 1.f, mPose.Thrust());
}

// ---- Positions and sizes ----

Vector3 Ship::GetWeaponSlotPosition(std::string_view slot) const {
    const Vector3* dummy = FindDummy(slot);
    return dummy ? Pos3 + Rot3 * *dummy * Scale3 : Pos3;
}

HullShape Ship::Shape() const {
    // the length and width of the hull, as shares of the ring around it
    constexpr float LENGTH_SHARE = 0.9f, WIDTH_SHARE = 0.36f;
    const Vector2 ahead = GetServerRotation();
    const float scale = Length() / 2 / Iso().serverToIsoLength({1, 0}, 1);
    return {.Middle = Vector2(Pos3),
        .Ahead = Iso().serverToIsoCoords(ahead) * (scale * LENGTH_SHARE),
        .Aside = Iso().serverToIsoCoords({-ahead.y, ahead.x}) * (scale * WIDTH_SHARE)};
}

float Ship::GetServerRadius() const {
    constexpr float DEFAULT_RADIUS = 30;
    return Controller() ? Controller()->Node().GetValueOrElse("type.collisionRadius", DEFAULT_RADIUS) : DEFAULT_RADIUS;
}

Vector2 Ship::GetServerRotation() const {
    const CombatShipController* ship = ShipController();
    return ship ? ship->Rotation() : Vector2(1, 0);
}

}  // namespace qd
