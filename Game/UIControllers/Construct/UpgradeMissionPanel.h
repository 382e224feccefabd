#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"

namespace qd {

// Shows an item that an upgrade requires and that can't be crafted. The player gets it from a mission or buys it for
// coins.
class UpgradeMissionPanel : public ZelBehaviour {
    DESCRIBED(UpgradeMissionPanel, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Item);
    REQUIRED_FIELD(WeakRef<SceneObject>, mStartMissionSection);
    REQUIRED_FIELD(WeakRef<SceneObject>, mInProgressMissionSection);
    METHOD(OnStartMissionClicked);
    METHOD(OnViewMissionClicked);
    METHOD(OnGetDependencyItemClicked);
    DESCRIBED_END
public:
    // Shows an item that the next level requires and that the player doesn't have. If there is none, hides the panel.
    void Init(std::string_view moduleId, const Context& nextLevel);
    void OnStartMissionClicked();
    void OnViewMissionClicked();
    void OnGetDependencyItemClicked();
private:
    void GetDependencyItemConfirmation(std::string_view type);
    const Ref<PendingOrder> mStarting = New<PendingOrder>();
    std::string mModuleId, mDependencyItem, mMissionName;
};

}  // namespace qd
