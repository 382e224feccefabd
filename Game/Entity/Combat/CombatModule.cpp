#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Weapons/CombatComponentController.h"
#include "Lib/Core/Utils/IntersectUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

CombatModuleController* CombatModule::ModuleController() const {
    return dynamic_cast<CombatModuleController*>(Controller());
}

void CombatModule::Init() {
    Module::Init();
    mMadeAt = TimeManager::GetGameTimeSeconds();
    CombatModuleController* module = ModuleController();
    if (!module || module->Vitals.IsDead()) return;
    mWeapons = std::make_unique<ShipWeapons>(*module, *this);
    mIcons = New<StatusIcons>(module->Status, StatusIcons::OF_BUILDINGS);
    if (module->IsField() || module->Field.IsDynamicNebula() || !AreaHazardEffects::OwnEffect(*module).empty())
        mField = New<AreaHazardEffects>(*module);
    if (module->IsPipWorthy()) mPip = New<PipRenderer>(PipType(), module->IsBridge(), "");
}

void CombatModule::Dispose() {
    EndParts();
    Module::Dispose();
}

void CombatModule::EndParts() {
    if (mWeapons) mWeapons->End();
    mWeapons = nullptr;
    for (Ref<Disposable> part : std::initializer_list<Ref<Disposable>>{mBars, mIcons, mField, mPip, mTargetRing})
        if (part) part->Dispose();
    mBars = nullptr;
    mIcons = nullptr;
    mField = nullptr;
    mPip = nullptr;
    mTargetRing = nullptr;
}

void CombatModule::SetTargeted(bool value) {
    if (value == IsTargeted() || (value && IsDead())) return;
    if (!value) return SafeDispose(mTargetRing);
    mTargetRing = New<ShipRing>(CombatEntityType::Enemy);
    mTargetRing->SetTargeted(true);
    ShowRangeBriefly();
}

std::string_view CombatModule::RangeLook() const { return ModuleController()->IsFriendlySide() ? "default" : "enemy"; }

// An idle building shows how near an enemy may come before it begins to fight.
ModuleFireArcMesh::Ranges CombatModule::WeaponRange() const {
    if (ModuleController()->IsModuleIdle() && ModuleController()->AggroRadius() > 0)
        return {0, ModuleController()->AggroRadius()};
    ModuleFireArcMesh::Ranges range;
    for (const Ref<CombatComponentController>& part : ModuleController()->Fitted()->Components())
        if (part->IsWeapon() && part->IsWeaponActivated()) range.Add(part->RangeMin(), part->RangeMax());
    return range;
}

PipRenderer::PipType CombatModule::PipType() const {
    using enum PipRenderer::PipType;
    const CombatModuleController& module = *ModuleController();
    if (module.IsFriendlySide()) return module.IsBridge() ? PLAYER_FLAGSHIP : PLAYER;
    if (module.IsModuleIdle()) return module.IsBridge() ? INACTIVE_FLAGSHIP : INACTIVE;
    return module.IsBridge() ? ENEMY_FLAGSHIP : ENEMY;
}

void CombatModule::OnAggroIdleUpdated() {
    if (mPip) mPip->UpdatePipStatus(PipType(), ModuleController()->IsBridge(), "");
}

void CombatModule::OnShipSpawnedFromModule(std::string_view effect, float) {
    if (!effect.empty()) FxManager::Inst().CreateFxObject(effect, AbsArea().Center(), FxObject::UseViewport1);
}

void CombatModule::RegisterForControllerEvents() {
    Module::RegisterForControllerEvents();
    CombatModuleController* module = ModuleController();
    if (!module) return;
    module->OnMessageForView.Add<&CombatModule::OnMessageFromController>(this);
    module->OnShipSpawnedFromModule.Add<&CombatModule::OnShipSpawnedFromModule>(this);
    module->OnAggroIdleUpdated.Add<&CombatModule::OnAggroIdleUpdated>(this);
}

void CombatModule::OnMessageFromController(ObjectController::MessageForView message, ObjectController& sender) {
    using enum ObjectController::MessageForView;
    // For this time, a new building is silent: the server still sends what happened before the player joined.
    constexpr double SILENT_SECONDS = 1;
    const bool isNews = TimeManager::GetGameTimeSeconds() > mMadeAt + SILENT_SECONDS;
    if (message == WeaponFire && mWeapons) mWeapons->Fire(sender);
    else if (message == WeaponWarmup && mWeapons) mWeapons->WarmUp(sender);
    else if (message == OnDamaged && isNews) PlaySoundHere("moduledamaged");
    else if (message == OnDeath) {
        if (isNews) {
            FxManager::Inst().CreateFxObject("explosions/module", AbsArea().Center(), FxObject::UseViewport1);
            PlaySoundHere("moduleexplosion");
            if (mWeapons) mWeapons->LoseSquadrons();
        }
        EndParts();
    }
}

void CombatModule::Render(const Vector2& position) {
    Module::Render(position);
    const CombatModuleController* module = ModuleController();
    if (!module || !mWeapons) return;
    mReachTime = std::max(mReachTime - TimeManager::GetDtScaled(), 0.f);
    constexpr float ROOF = 60;  // how far the health bars and the status icons are above the building's ground
    const Vector2 top(AbsArea().Center().x, AbsArea().y - ROOF);
    mWeapons->Update(TimeManager::GetDtScaled(), 0);
    if (mField) mField->Update(AbsArea().Center(), TimeManager::GetDtScaled());
    if (mPip) mPip->RenderPips(AbsArea().Center());
    if (mTargetRing) mTargetRing->Update(AbsArea().Center(), AbsArea().width / 2, TimeManager::GetDtScaled());
    ShowBars(*module, top);
    mIcons->Update(HasBars() ? mBars->End() : top);
}

void CombatModule::ShowBars(const CombatModuleController& module, const Vector2& top) {
    const float health = module.Vitals.Health(), shield = module.Vitals.ShieldHealth();
    const bool isSeen = IsTargeted() || health < 1 || (module.Vitals.HasShield() && shield < 1);
    if (!isSeen && !mBars) return;
    const auto rows = module.Vitals.HasShield() ? CombatEntityUI::Rows::SHIELD_AND_HULL : CombatEntityUI::Rows::HULL;
    if (!mBars)
        mBars = New<CombatEntityUI>(module.IsFriendlySide() ? CombatEntityType::Player : CombatEntityType::Enemy, rows);
    mBars->SetRows(rows);
    mBars->SetVisible(isSeen);
    mBars->Update(top, health, shield);
}

bool CombatModule::IsShieldUp() const {
    const BuildingVitals* vitals = ModuleController() ? &ModuleController()->Vitals : nullptr;
    return vitals && !vitals->IsDead() && !vitals->ShieldsOverloaded()
        && (vitals->ShieldHealth() > 0 || vitals->PhaseHealth() > 0);
}

bool CombatModule::IsDead() const { return !ModuleController() || ModuleController()->Vitals.IsDead(); }

Vector3 CombatModule::GetWeaponSlotPosition(std::string_view slot) const {
    const Vector3* dummy = FindDummy(slot);
    // A dummy is a named point in the building's model. It marks where the weapon in this slot is drawn, as a distance
    // from the middle of the building's first cell.
    return dummy ? Vector3(mPos + ParentsPos() + Vector2(*dummy), 0) : DrawnPlace();
}

HullShape CombatModule::Shape() const {
    constexpr float HALF_CELL = 50;
    const Vector2 size = OnGrid() ? Vector2(OnGrid()->GridSize()) : Vector2(1);
    return {.Middle = AbsArea().Center(),
        .Ahead = Iso()->serverToIsoCoords({HALF_CELL * size.x, 0}),
        .Aside = Iso()->serverToIsoCoords({0, HALF_CELL * size.y}),
        .IsRound = false};
}

// Whether the weapon can hit the building. The building counts as a rectangle with rounded corners.
bool CombatModule::CheckInFireArc(const FireArc& arc) const {
    // Half a cell, and the largest distance from a building's middle to its corner, in the server's units.
    constexpr float HALF_CELL = 50, MAX_CORNER_DISTANCE = 142;
    const Vector2 middle = GetServerPos(), way = middle - arc.Center,
                  half = OnGrid() ? Vector2(OnGrid()->GridSize()) * HALF_CELL : Vector2(HALF_CELL);
    const float far = arc.MaxRange + arc.OwnerRadius;
    if (length(way) > far + MAX_CORNER_DISTANCE) return false;
    Vector2 aim = length(way) < 1 ? arc.Direction : normalize(way);
    if (dot(aim, arc.Direction) < arc.CosHalfAngle)
        aim = dot(aim, arc.LeftEdge) > dot(aim, arc.RightEdge) ? arc.LeftEdge : arc.RightEdge;
    return IntersectUtils::LineRoudedAABBIntersect(
        arc.Center + aim * arc.MinRange, aim * (far - arc.MinRange), middle, half, HALF_CELL);
}

float CombatModule::GetServerRadius() const {
    constexpr float HALF_CELL = 50;
    return OnGrid() ? HALF_CELL * std::max(OnGrid()->GridSize().x, OnGrid()->GridSize().y) : HALF_CELL;
}

}  // namespace qd
