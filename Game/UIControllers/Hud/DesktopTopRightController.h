#pragma once
#include "Game/UIControllers/Hud/BaseHudController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The upper right corner. It shows the work in the base that will be done first, and is hidden while there is none.
class DesktopTopRightController : public BaseHUDComponent {
    DESCRIBED(DesktopTopRightController, BaseHUDComponent)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mQueueTimer);  // the building that is working
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mWork);  // the work itself, since a building may do several things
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
