#pragma once
#include "Game/Controllers/Combat/CombatObjectController.h"
#include "QDProto/BattleState.h"

namespace qd {

class CombatComponentController;

// One of the small craft that a ship or building sends out and takes back. The server sends the craft's position only a
// few times a second. The craft's view calculates the positions in between.
class CombatStrickerController : public CombatObjectController {
    using Text = std::string_view;
public:
    using FireStatus = comms::ComponentState::FireStatus;
    static constexpr Text KIND = "CombatStrikersWeapon";

    void InitStriker(const comms::StrikersState& first, CombatObjectController* owner);
    void ProcessState(const comms::StrikersState& state, uint32_t due);
    bool HasAudioProperty(Text key, Text value) const override;

    // ---- Properties ----

    // The ship or building that has sent out the craft; may be null.
    CombatObjectController* Owner() const { return mOwner.Get(); }
    // The slot of the craft's hangar; "unknown" if the server hasn't sent it.
    const std::string& SlotName() const { return mSlotName; }
    float Radius() const { return mRadius; }

    // ---- Activity ----

    FireStatus Status() const { return mStatus; }
    bool IsOnCarrier() const { return mStatus <= FireStatus::FS_BEFORE; }
    bool IsLanding() const { return mStatus == FireStatus::FS_AFTER || mStatus == FireStatus::FS_LANDING; }
    // Where the craft is at the battle's time `EndStateTime`, in the server's units.
    const Vector2& Position() const { return mPosition; }
    uint32_t EndStateTime() const { return mEndStateTime; }
    uint32_t AttackingId() const { return mAttackingId; }  // the target's number on the server
    float Health() const { return mHealth; }
    float Fuel() const { return mFuel; }
    // The craft was destroyed together with its ship or building.
    bool ParentDeath() const { return mParentDeath; }
    bool IsActive() const { return mIsActive; }
    bool IsLanded() const { return mIsLanded; }
    bool IsConditionalWeapon() const { return mIsConditionalWeapon; }
    bool CanDeploy() const { return mCanDeploy; }
private:
    WeakRef<CombatObjectController> mOwner;
    // The craft's hangar. Until the server sends the craft's own status, the hangar's status is used.
    WeakRef<CombatComponentController> mComponent;
    std::string mSlotName;
    float mRadius = 0, mHealth = 0, mFuel = 0;
    FireStatus mStatus = FireStatus::FS_NONE;
    Vector2 mPosition{0};
    uint32_t mEndStateTime = 0, mAttackingId = 0;
    bool mParentDeath = false, mIsActive = true, mIsLanded = true, mIsConditionalWeapon = true, mCanDeploy = true;
};

}  // namespace qd
