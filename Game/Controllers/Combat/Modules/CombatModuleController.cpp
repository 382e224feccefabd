/*
 * Runs one building: `ProcessState` hands a server message to the parts at once, and `Update`
 * advances the fitted parts and the timed status. `Init` has to come first, as it reads the
 * building's definition and registers the handler that records equipped components and starts the
 * weapon's charge. Handlers may dispose the building during a step, so `IsDisposed` is checked
 * between steps.
 */
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"

namespace qd {

void CombatModuleController::Init() {
    CombatGridPositionalController::Init();
    mCategory = Node().GetValueOrElse("type.category", "");
    Vitals.Init();
    Write({{"visstate", "idle"}, {"hasBonusNode", 1}, {"hasWeapon", 0}});
    mFitted.OnEquip.Add<&CombatModuleController::ResponseOnEquip>(this);
}

void CombatModuleController::Dispose() {
    mEquipedComponents.clear();
    mFitted.Dispose();
    CombatGridPositionalController::Dispose();
}

// ---- Values from the server ----

void CombatModuleController::ProcessState(const comms::ModuleState& state) {
    const comms::CombatEntityState& entity = *state.entity;
    if (state.skinComponentType.Specified()) Node().SetItem("skin", std::string_view(state.skinComponentType));
    state.tag.CopyTo(mTutorialTag);
    Field.UpdateFrom(state);
    if (!IsDisposed()) Vitals.UpdateFrom(entity);
    if (IsDisposed()) return;
    // A building that this message destroys takes no more buffs, but its fitted parts, debug
    // values and effects are still updated.
    if (!Vitals.IsDead()) Status.TakeBuffs(entity);
    mFitted.UpdateFrom(entity);
    if (IsDisposed()) return;
    // the server sends this value only in its first message about a building
    if (!std::exchange(mHasState, true)) mIsPowered.Set(!state.noPower);
    Debug.UpdateFrom(entity);
    if (entity.moduleSpawnEffect.Specified() && entity.spawnIdle.Specified())
        OnShipSpawnedFromModule.Raise(entity.moduleSpawnEffect, entity.spawnIdle);
    TakeAggro(entity);
    Status.TakeEffects(entity);
}

void CombatModuleController::TakeAggro(const comms::CombatEntityState& entity) {
    constexpr float SECONDS = 3;
    // The radius event is raised whenever the message contains a radius, even an unchanged one.
    if (entity.aggroRadius.Specified()) {
        mAggroRadius = entity.aggroRadius;
        OnAggroRadiusUpdated.Raise();
    }
    if (!entity.aggroIdle.CopyTo(mAggroIdle)) return;
    if (!mAggroIdle) Status.Set(CombatShipController::AGGRO_TRIGGERED_ACTION_STATE, SECONDS);
    OnAggroIdleUpdated.Raise(mAggroIdle);
}

// ---- Parts in slots ----

void CombatModuleController::ResponseOnEquip(CombatComponentController& component) {
    const std::string& slot = component.SlotName();
    // Each slot has one entry: a second component for the same slot replaces the first.
    const auto taken = std::ranges::find(mEquipedComponents, slot, &EquipedComponent::SlotId);
    if (taken != mEquipedComponents.end()) taken->Component = &component;
    else mEquipedComponents.push_back({slot, &component});
    Node().SetItem("slots." + slot, ">/" + component.FullContextStr());
    if (!component.IsWeapon()) return;
    // `Charge` has to leave `NoWeapon` before fire statuses arrive, since its `Update` does
    // nothing in that state. The building has one `Charge`, so a weapon equipped later starts it
    // again with its own delay.
    Charge.Begin(*this, component);
    component.OnFireStatusChanged.Add<&CombatModuleController::ResponseOnFireStatus>(this);
}

IComponentController* CombatModuleController::GetComponentInSlot(Text slotId) const {
    const auto found = std::ranges::find(mEquipedComponents, slotId, &EquipedComponent::SlotId);
    return found == mEquipedComponents.end() ? nullptr : found->Component.Get();
}

void CombatModuleController::Update(const BattleFrame& frame) {
    mFitted.Update(frame);
    if (!IsDisposed()) Status.Update(frame.Step);
}

}  // namespace qd
