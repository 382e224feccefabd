#include "Game/UIControllers/Hud/DesktopTopRightController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/LocateModule.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(DesktopTopRightController)

void DesktopTopRightController::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) UpdateQueueTimer();
}
void DesktopTopRightController::UpdateQueueTimer() {
    const Ref<BaseController> base = doors::RootView::Base();
    const std::string shortest = base ? base->Queues().GetShortestQueue() : "";            // "/buildqueues.build.build"
    if (!shortest.empty()) {
        mQueueTimer->Object().SetActive(true);
        const std::string path = "/instances.base." + Context::Root().GetValueOrElse(shortest.substr(1, shortest.rfind('.')) + "buildingId", "");
        if (mQueueTimer->Path() != path) mQueueTimer->SetPath(path);
    }
    if (std::exchange(mQueueVisible, !shortest.empty()) != mQueueVisible && QueueTween) QueueTween->Play(mQueueVisible);
}
void DesktopTopRightController::OnQueueButtonPress() const {
    const std::string& path = mQueueTimer->Path();
    if (mQueueVisible) LocateModule(path.substr(path.rfind('.') + 1));
}

}  // namespace qd
