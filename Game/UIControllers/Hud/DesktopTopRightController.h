#pragma once
#include "Game/UIControllers/Hud/BaseHudController.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// The upper right corner of the head-up display. It shows which work in the base will be finished first. Hidden if
// there is no work.
class DesktopTopRightController : public BaseHUDComponent {
    DESCRIBED(DesktopTopRightController, BaseHUDComponent)
    // widgets below this object show the building that is working
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mQueueTimer);
    // Widgets below this object show the building's work. A building can do several kinds of work, so the work has its
    // own path.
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
