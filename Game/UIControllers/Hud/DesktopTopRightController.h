#pragma once
#include "Game/UIControllers/Hud/BaseHudController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The upper right corner of the head-up display. It shows which process in the base, such as an upgrade or a repair,
// will be finished first.
class DesktopTopRightController : public BaseHUDComponent {
    DESCRIBED(DesktopTopRightController, BaseHUDComponent)
    // shows the building where the process takes place
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mQueueTimer);
    // Shows the process itself, which has its own path in the data tree.
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mWork);
    FIELD(WeakRef<Tween>, QueueTween);
    METHOD(OnQueueButtonPress);
    DESCRIBED_END
public:
    void OnQueueButtonPress() const;  // shows the building that is working
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void UpdateQueueTimer();
    bool mQueueVisible = false;
};

}  // namespace qd
