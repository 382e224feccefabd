#pragma once
#include "Game/Controllers/Mirrored.h"
#include "QDProto/BattleState.h"

namespace qd {

class CombatGridPositionalController;

// Minefields and clouds, which affect the ships near them. The server treats both as buildings, but a cloud needn't lie
// on the cells of the grid.
class ModuleAreaEffect {
public:
    explicit ModuleAreaEffect(CombatGridPositionalController& module);
    void UpdateFrom(const comms::ModuleState& state);

    // ---- Clouds ----

    bool IsDynamicNebula() const { return mIsDynamicNebula; }
    // The paths of two files: the first describes how the cloud looks, and the second has its visual effects.
    const std::string& DynamicDescriptor() const { return mDynamicDescriptor; }
    const std::string& DynamicFxDescriptor() const { return mDynamicFXDescriptor; }
    float DynamicAoeSize() const { return mDynamicAoeSize; }  // half of the cloud's width, in the server's units
    comms::ModuleState::NebulafieldStatus CloudStatus() const { return mCloudStatus; }
    float WarmUp() const { return mWarmUp; }  // how dense the new cloud is already, from 0 to 1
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
