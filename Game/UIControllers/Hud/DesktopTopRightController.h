#pragma once
#include "Game/UIControllers/Hud/BaseHudController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The corner with the work that ends first. It slides in while there is any.
class DesktopTopRightController : public BaseHUDComponent {
    DESCRIBED(DesktopTopRightController, BaseHUDComponent)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mQueueTimer);  // at the building that is busy
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mWork);        // at that work: the building may have others
    FIELD(WeakRef<Tween>, QueueTween);
    METHOD(OnQueueButtonPress);
    DESCRIBED_END
public:
    void OnQueueButtonPress() const;  // to the building that is busy
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    void UpdateQueueTimer();
    bool mQueueVisible = false;
};

}  // namespace qd
