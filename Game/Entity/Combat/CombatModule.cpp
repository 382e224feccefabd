#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

CombatModuleController* CombatModule::ModuleController() const { return dynamic_cast<CombatModuleController*>(Controller()); }

void CombatModule::Init() {
    Module::Init();
    if (ModuleController()) mWeapons = std::make_unique<ShipWeapons>(*ModuleController(), *this);
}
void CombatModule::Dispose() {
    EndParts();
    Module::Dispose();
}
void CombatModule::EndParts() {
    if (mWeapons) mWeapons->End();
    mWeapons = nullptr;
    SafeDispose(mBars);
}

void CombatModule::RegisterForControllerEvents() {
    Module::RegisterForControllerEvents();
    if (Controller()) Controller()->OnMessageForView.Add<&CombatModule::OnMessageFromController>(this);
}
void CombatModule::ClearControllerEvents() {
    Module::ClearControllerEvents();
    if (Controller()) Controller()->OnMessageForView.Remove<&CombatModule::OnMessageFromController>(this);
}
void CombatModule::OnMessageFromController(ObjectController::MessageForView message, ObjectController& sender) {
    using enum ObjectController::MessageForView;
    if (message == WeaponFire && mWeapons) mWeapons->Fire(sender);
    else if (message == WeaponWarmup && mWeapons) mWeapons->WarmUp(sender);
    else if (message == OnDamaged) PlayHere("moduledamaged");
    else if (message == OnDeath) {
        FxManager::Inst().CreateFxObject("explosions/module", AbsArea().Center(), FxObject::UseViewport1);
        PlayHere("moduleexplosion");
        EndParts();
    }
}

void CombatModule::Render(const Vector2& position) {
    Module::Render(position);
    const CombatModuleController* module = ModuleController();
    if (!module || !mWeapons) return;
    mWeapons->Update(TimeManager::GetDtScaled(), 0);
    const float health = module->Vitals.Health();
    if (health >= 1 && !mBars) return;
    constexpr float ROOF = 60;                          // above the ground's uppermost corner
    const auto rows = module->Vitals.HasShield() ? CombatEntityUI::Rows::SHIELD_AND_HULL : CombatEntityUI::Rows::HULL;
    if (!mBars) mBars = New<CombatEntityUI>(module->IsFriendlySide() ? CombatEntityType::Player : CombatEntityType::Enemy, rows);
    mBars->Update({AbsArea().Center().x, AbsArea().y - ROOF}, health, module->Vitals.ShieldHealth());
}

bool CombatModule::IsDead() const { return !ModuleController() || ModuleController()->Vitals.IsDead(); }
Vector3 CombatModule::GetWeaponSlotPosition(std::string_view slot) const {
    const Vector3* dummy = FindDummy(slot);
    return dummy ? Vector3(AbsArea().Min() + Vector2(*dummy), 0) : DrawnPlace();
}
float CombatModule::GetServerRadius() const {
    constexpr float HALF_CELL = 50;
    return OnGrid() ? HALF_CELL * std::max(OnGrid()->GridSize().x, OnGrid()->GridSize().y) : HALF_CELL;
}

}  // namespace qd
