#pragma once
#include "Game/Controllers/Combat/BattleDebug.h"
#include "Game/Controllers/Combat/CombatStatus.h"
#include "Game/Controllers/Combat/Fittings.h"
#include "Game/Controllers/Combat/Modules/ModuleAreaEffect.h"
#include "Game/Controllers/Combat/Modules/ModuleCharge.h"
#include "Game/Controllers/Combat/Modules/ModuleVitals.h"

namespace qd {

// A building of the attacked base. It doesn't move, so a state's values are applied at once. The handler of any event
// may dispose the battle.
class CombatModuleController : public CombatGridPositionalController,
                               public IModuleController,
                               public IComponentController {
    using Text = std::string_view;
public:
    void Init() override;
    void ProcessState(const comms::ModuleState& state);
    void Update(const BattleFrame& frame) override;
    void Dispose() override;

    // ---- Its parts ----

    ModuleVitals Vitals{*this};     // health, shield, death
    ModuleCharge Charge{*this};     // how far its weapon has charged
    ModuleAreaEffect Field{*this};  // mines and clouds
    ModuleStatus Status;            // icons
    BattleDebug Debug;
    Fittings* Fitted() override { return &mFitted; }

    // ---- What it is ----

    const std::string& Category() const { return mCategory; }
    bool IsBridge() const { return mCategory == "outpost"; }
    // Whether a marker at the edge of the screen shows where the building is.
    bool IsPipWorthy() const { return IsBridge() || mCategory == "utility"; }
    // Minefields and clouds, which needn't be destroyed to win.
    bool IsField() const { return mCategory == "minefield" || mCategory == "emitter" || mCategory == "nebulafield"; }
    // whether the player's ships can attack this building
    bool IsTarget() const { return !IsFriendlySide() && !Vitals.IsDead() && !IsField(); }
    const std::string& TutorialTag() const { return mTutorialTag.empty() ? Id() : mTutorialTag; }
    float AggroRadius() const { return mAggroRadius; }
    bool IsModuleIdle() const { return mAggroIdle; }  // the building doesn't attack anybody yet

    // ---- For its picture, which is the same as in a base at peace ----

    bool IsPowered() const override { return mIsPowered.Get(); }
    const std::vector<EquipedComponent>& EquipedComponents() const override { return mEquipedComponents; }
    IComponentController* GetComponentInSlot(Text slotId) const override;
    void CalculateRange(Text, Text, float&, float&) override {}  // the server sends the range of each weapon
    const ObjectController& AsObject() const override { return *this; }
    bool IsModule() const override { return true; }
    void OnEquippedTo(IComponentController&, Text) override {}  // buildings aren't put into slots
    void OnUnequippedFrom(IComponentController&, Text) override {}

    Event<> OnAggroRadiusUpdated;
    Event<bool> OnAggroIdleUpdated;
    // The effect to show, and the number of seconds for which the new ship is idle.
    Event<Text, float> OnShipSpawnedFromModule;
private:
    void TakeAggro(const comms::CombatEntityState& entity);
    void ResponseOnEquip(CombatComponentController& component);
    void ResponseOnFireStatus(comms::ComponentState::FireStatus status) { Charge.Update(status); }
    Fittings mFitted{*this};
    Mirrored<bool> mIsPowered{*this, "powered", true};
    std::vector<EquipedComponent> mEquipedComponents;
    std::string mCategory, mTutorialTag;
    float mAggroRadius = 0;
    bool mAggroIdle = false, mHasState = false;
};

}  // namespace qd
