#pragma once
#include "Game/Controllers/Combat/CombatStatus.h"
#include "Game/Controllers/Combat/EntityDebugInfo.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Modules/BuildingVitals.h"
#include "Game/Controllers/Combat/Modules/ModuleAreaEffect.h"
#include "Game/Controllers/Combat/Modules/ModuleWeaponCharge.h"

namespace qd {

// A building of the attacked base. Buildings don't move, so new values from the server are applied as soon as they
// arrive. Any event handler may dispose the battle.
class CombatModuleController : public CombatGridPositionalController,
                               public IModuleController,
                               public IComponentController {
    using Text = std::string_view;
public:
    void Init() override;
    void ProcessState(const comms::ModuleState& state);
    void Update(const BattleFrame& frame) override;
    void Dispose() override;

    // ---- Parts ----

    BuildingVitals Vitals{*this};
    ModuleWeaponCharge Charge{*this};
    ModuleAreaEffect Field{*this};  // mines and clouds
    ModuleStatus Status;
    EntityDebugInfo Debug;
    FittedParts* Fitted() override { return &mFitted; }

    // ---- Properties ----

    const std::string& Category() const { return mCategory; }
    bool IsBridge() const { return mCategory == "outpost"; }
    // Whether a mark at the edge of the screen shows the way to the building.
    bool IsPipWorthy() const { return IsBridge() || mCategory == "utility"; }
    // Whether the building is a minefield or a cloud. The player can win without destroying these.
    bool IsField() const { return mCategory == "minefield" || mCategory == "emitter" || mCategory == "nebulafield"; }
    bool IsTarget() const { return !IsFriendlySide() && !Vitals.IsDead() && !IsField(); }
    const std::string& TutorialTag() const { return mTutorialTag.empty() ? Id() : mTutorialTag; }
    float AggroRadius() const { return mAggroRadius; }
    bool IsModuleIdle() const { return mAggroIdle; }  // the building doesn't attack anyone yet

    // ---- For the view, which is the same as outside battles ----

    bool IsPowered() const override { return mIsPowered.Get(); }
    const std::vector<EquipedComponent>& EquipedComponents() const override { return mEquipedComponents; }
    IComponentController* GetComponentInSlot(Text slotId) const override;
    void CalculateRange(Text, Text, float&, float&) override {}
    const ObjectController& AsObject() const override { return *this; }
    bool IsModule() const override { return true; }
    void OnEquippedTo(IComponentController&, Text) override {}  // buildings are never put into slots
    void OnUnequippedFrom(IComponentController&, Text) override {}

    Event<> OnAggroRadiusUpdated;
    Event<bool> OnAggroIdleUpdated;
    // Raised when the building has created a ship. The values are the name of the visual effect to show, and the
    // seconds for which the new ship doesn't move.
    Event<Text, float> OnShipSpawnedFromModule;
private:
    void TakeAggro(const comms::CombatEntityState& entity);
    void ResponseOnEquip(CombatComponentController& component);
    void ResponseOnFireStatus(comms::ComponentState::FireStatus status) { Charge.Update(status); }
    FittedParts mFitted{*this};
    Mirrored<bool> mIsPowered{*this, "powered", true};
    std::vector<EquipedComponent> mEquipedComponents;
    std::string mCategory, mTutorialTag;
    float mAggroRadius = 0;
    bool mAggroIdle = false, mHasState = false;
};

}  // namespace qd
