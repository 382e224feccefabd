#include "Game/Entity/Combat/Ship.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Entity/Combat/ICombatView.h"
#include "Game/Visual/ShipHull.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxObject.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxViewport.h"

namespace qd {

void Ship::Construct(Ref<const EntityParams> params) {
    mShipParams = dynamic_cast<const ShipParams*>(params.Get());
    if (!mShipParams) mShipParams = New<ShipParams>();
    BattleObject::Construct(std::move(params));
}

void Ship::Init() {
    // Small ships are shown larger than they are, else nobody would know one from another.
    constexpr float LEAST = 85, BY_RADIUS = 3;
    Scale3 = Vector3((LEAST + BY_RADIUS * GetServerRadius()) / LENGTH);
    const float side = std::max(mShipParams->ClickableSize, Length());
    SetHotSpot({side / 2, side / 2});
    SetArea(Rect::Between(Pos() - side / 2, Pos() + side / 2));
    BattleObject::Init();
    mLook = std::make_unique<ShipLook>(*mShipParams);
    std::vector<Vector3> spots;
    for (const Dummy& dummy : mShipParams->Dummies)
        if (dummy.Name.starts_with("Damage")) spots.push_back(dummy.Position);
    if (spots.empty()) spots = {{0, 1, 0}, {0.5f, -2, 0}, {-0.5f, 3, 0}};
    mEffects.Init(std::move(spots));
    if (ShipController()) mWeapons = std::make_unique<ShipWeapons>(*ShipController(), *this);
    mRing = New<ShipRing>(EntityType());
    const bool hasShield = ShipController() && ShipController()->Vitals.CurrentShieldType() != ShieldState::None;
    mShipUI = New<CombatEntityUI>(EntityType(), hasShield ? CombatEntityUI::Rows::SHIELD_AND_HULL : CombatEntityUI::Rows::HULL);
    CreateFxGroup("exhaust");
}
void Ship::Dispose() {
    EndParts();
    BattleObject::Dispose();
}
void Ship::EndParts() {
    if (mWeapons) mWeapons->End();
    mEffects.End();
    mCourse->Dispose();
    mReach->Dispose();
    SafeDispose(mRing);
    SafeDispose(mShipUI);
    RemoveFxGroup("exhaust");
}

CombatEntityType Ship::EntityType() const {
    const CombatShipController* ship = ShipController();
    return ship ? ship->Status.EntityType() : CombatEntityType::Enemy;
}

// ---- What happens to it ----

void Ship::RegisterForControllerEvents() {
    BattleObject::RegisterForControllerEvents();
    CombatShipController* ship = ShipController();
    if (!ship) return;
    ship->OnMessageForView.Add<&Ship::OnMessageFromController>(this);
    ship->Vitals.OnShipDeath.Add<&Ship::OnControllerShipDeath>(this);
    ship->Warp.OnShipWarpEnd.Add<&Ship::OnShipWarpEnd>(this);
}
void Ship::ClearControllerEvents() {
    BattleObject::ClearControllerEvents();
    CombatShipController* ship = ShipController();
    if (!ship) return;
    ship->OnMessageForView.Remove<&Ship::OnMessageFromController>(this);
    ship->Vitals.OnShipDeath.Remove<&Ship::OnControllerShipDeath>(this);
    ship->Warp.OnShipWarpEnd.Remove<&Ship::OnShipWarpEnd>(this);
}
void Ship::OnMessageFromController(ObjectController::MessageForView message, ObjectController& sender) {
    using enum ObjectController::MessageForView;
    static constexpr std::pair<ObjectController::MessageForView, std::string_view> SOUNDS[] = {
        {ShieldDestroyed, "shielddestroyed"}, {ShieldRecharged, "shieldonline"}, {StasisDebuff, "stasis"}};
    if (!mWeapons || mIsDying || mHasLeft) return;
    if (message == WeaponFire) mWeapons->Fire(sender);
    else if (message == WeaponWarmup) mWeapons->WarmUp(sender);
    for (const auto& [what, bank] : SOUNDS)
        if (message == what) AudioEngine::PlayBank(bank, Controller(), {Pos(), 0});
}
void Ship::OnControllerShipDeath() {
    if (mIsDying || mHasLeft) return;
    mIsDying = true;
    SetOption(NoEvents);
    if (const CombatShipController* ship = ShipController()) mPose.Die(*ship, *mShipParams, Iso());
    mEffects.Explode(Pos(), Length() / 2);
    AudioEngine::PlayBank("shipexplosion", Controller(), {Pos(), 0});
    EndParts();
    OnLost.Raise(*this);
}
void Ship::OnShipWarpEnd() {
    if (!mIsDying) mEffects.WarpIn(Pos(), Length() / 2);
}
// It ends all that death ends, without a wreck.
void Ship::Leave() {
    mHasLeft = true;
    SetOption(NoEvents);
    if (CurrentDisplay3D()) CurrentDisplay3D()->SetVisible(false);
    EndParts();
}
void Ship::AddHit(const Vector2& place) {
    const CombatShipController* ship = ShipController();
    if (!ship || mIsDying || mHasLeft || !mLook) return;
    mLook->AddHit(place);
    mEffects.Hit(place, ship->Vitals.ShieldHealth() > 0);
}
bool Ship::OnInputChanged(ACTION_TYPE action) {
    ICombatView* view = ICombatView::Current();
    return view && view->OnShipAction(*this, action);
}
void Ship::SetChosen(bool value) {
    if (mRing) mRing->SetSelected(value);
    if (mShipUI) mShipUI->SetSelected(value);
}
void Ship::SetTargeted(bool value) {
    if (mRing) mRing->SetTargeted(value);
}

// ---- A frame ----

Ref<GfxDisplay3D> Ship::CreateDisplay3D(std::string_view url, Ref<Display3DCall> onLoaded) {
    const auto hull = New<ShipHull>();
    hull->Init(mShipParams);
    hull->Load(url, std::move(onLoaded), Skin());
    return hull;
}

void Ship::Render(const Vector2& position) {
    const CombatShipController* ship = ShipController();
    if (!ship || !mLook || mHasLeft) return;
    if (ship->Vitals.HasEscaped()) return Leave();
    const float dt = TimeManager::GetDtScaled();
    mPose.Update(*ship, *mShipParams, Iso(), dt);
    const GfxViewport* viewport = Gfx::Inst().GetViewport(mShipParams->Viewport);
    const Vector2 place = Pos() + mPose.Drift();
    Pos3 = {place, viewport ? viewport->DepthNear() : 0};
    Rot3 = mPose.Rotation();
    BattleObject::Render(position);
    if (auto* hull = dynamic_cast<ShipHull*>(CurrentDisplay3D())) {
        hull->SetVisible(!mPose.IsGone());
        mLook->Update(*hull, *ship, mPose.Darkening(), dt);
    }
    if (mIsDying) return;
    const float half = Length() / 2, health = ship->Vitals.Health();
    mEffects.Update(Pos3, Rot3, Scale3.x, health);
    mWeapons->Update(dt, Pos3.z);
    mRing->Update(place, half * 1.04f, dt);
    mReach->Update(place, *ShipController(), Iso(), mIsReachShown);
    mCourse->Update(place, half, PlaceOfTarget(), mRing->IsSelected(), dt);
    mShipUI->SetGroupNumber(ship->Owner.IsPlayerOwnShip ? ship->GroupIndex + 1 : 0);
    mShipUI->Update(place - Vector2(0, half * 0.75f), health, ship->Vitals.ShieldHealth());
}

std::optional<Vector2> Ship::PlaceOfTarget() const {
    const Ref<CombatController> battle = mCourse->Target() == ShipCourse::NOBODY ? nullptr : ShipController()->CombatObjectController::Controller();
    const CombatObjectController* target = battle ? battle->FindByServerIndex(static_cast<uint32_t>(mCourse->Target())) : nullptr;
    const ControllerEntities* entities = ControllerEntities::Current();
    const ControlledEntity* shown = target && entities ? entities->GetEntityFromController(*target) : nullptr;
    const auto* fights = dynamic_cast<const ICombatEntity*>(shown);
    return fights && !fights->IsDead() ? std::optional(shown->Pos()) : std::nullopt;
}

// Flames point back, and are as large as their nozzles and as bright as these work.
void Ship::RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) {
    constexpr float AT_REST = 0.4f, MADE_FOR = 10;
    const auto nozzle = std::ranges::find(mShipParams->Dummies, instance.Item->Slot, &Dummy::Name);
    const float radius = nozzle == mShipParams->Dummies.end() ? 1 : nozzle->Radius;
    const Vector3 place = Vector3(Vector2(Pos3), position.z) + Rot3 * instance.Offset * Scale3;
    fx.SetPosition(Vector2(place));
    fx.PosZ = place.z;
    fx.Dir = mPose.Ahead() * 0.01f;
    fx.Intensity = radius * Scale3.x / MADE_FOR * std::lerp(AT_REST, 1.f, mPose.Thrust());
}

// ---- Where it is ----

Vector3 Ship::GetWeaponSlotPosition(std::string_view slot) const {
    const Vector3* dummy = FindDummy(slot);
    return dummy ? Pos3 + Rot3 * *dummy * Scale3 : Pos3;
}
float Ship::GetServerRadius() const {
    constexpr float USUAL = 30;
    return Controller() ? Controller()->Node().GetValueOrElse("type.collisionRadius", USUAL) : USUAL;
}
Vector2 Ship::GetServerRotation() const {
    const CombatShipController* ship = ShipController();
    return ship ? ship->Rotation() : Vector2(1, 0);
}

}  // namespace qd
