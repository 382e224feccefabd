#pragma once
#include "Game/UIControllers/Hud/BaseHudController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The corner that shows the work that ends first. It slides in while there is any.
class DesktopTopRightController : public BaseHUDComponent {
    DESCRIBED(DesktopTopRightController, BaseHUDComponent)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mQueueTimer);  // leads to the building that is busy
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mWork);  // leads to that work, as the building may do several things
    FIELD(WeakRef<Tween>, QueueTween);
    METHOD(OnQueueButtonPress);
    DESCRIBED_END
public:
    void OnQueueButtonPress() const;  // goes to the building that is busy
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void UpdateQueueTimer();
    bool mQueueVisible = false;
};

}  // namespace qd
