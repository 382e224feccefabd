#pragma once
#include "Game/Controllers/Mirrored.h"
#include "QDProto/BattleState.h"

namespace qd {

class CombatGridPositionalController;

// What a building does to those who come near: mines, and clouds that the server lays anywhere.
class ModuleField {
public:
    explicit ModuleField(CombatGridPositionalController& module);
    void TakeIn(const comms::ModuleState& state);

    // ---- Clouds ----

    bool IsDynamicNebula() const { return mIsDynamicNebula; }
    // the files of its look and of its effects
    const std::string& DynamicDescriptor() const { return mDynamicDescriptor; }
    const std::string& DynamicFxDescriptor() const { return mDynamicFXDescriptor; }
    float DynamicAoeSize() const { return mDynamicAoeSize; }  // half of its width, in the server's units
    comms::ModuleState::NebulafieldStatus CloudStatus() const { return mCloudStatus; }
    float WarmUp() const { return mWarmUp; }  // how thick the cloud becomes, from 0 to 1
private:
    void TakePlace(const comms::ModuleState& state);
    CombatGridPositionalController& mModule;
    Mirrored<int> mMineState;
    bool mIsDynamicNebula = false;
    std::string mDynamicDescriptor, mDynamicFXDescriptor;
    comms::ModuleState::NebulafieldStatus mCloudStatus{};
    float mDynamicAoeSize = 0, mWarmUp = 0;
};

}  // namespace qd
