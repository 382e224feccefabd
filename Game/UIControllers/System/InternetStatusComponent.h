#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Shows a warning while a server answers late, and for a moment afterwards. `SetGatewayLate` and `SetBattleLate` must
// be called in each frame, and say whether an answer is late. There is only one such component. Main thread.
class InternetStatusComponent : public ZelBehaviour {
    DESCRIBED(InternetStatusComponent, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<SceneObject>, Panel);
    FIELD(WeakRef<SceneObject>, m_GatewayIndicator);
    FIELD(WeakRef<SceneObject>, m_CombatIndicator);
    DESCRIBED_END
public:
    static void SetGatewayLate(bool isOverdue) {
        if (sInst) sInst->Set(sInst->mGatewayIssue, isOverdue);
    }
    static void SetBattleLate(bool isOverdue) {
        if (sInst) sInst->Set(sInst->mCombatIssue, isOverdue);
    }
    static void Reset();
protected:
    void OnCreated() override { sInst = this; }
    void OnFrame() override;
private:
    static constexpr double POST_LOADING_SCREEN_DELAY = 2, TIMEOUT = 2;  // seconds
    void Set(bool& issue, bool isOverdue);
    inline static WeakRef<InternetStatusComponent> sInst;
    bool mGatewayIssue = false, mCombatIssue = false;
    double mHideTime = 0;
};

}  // namespace qd
