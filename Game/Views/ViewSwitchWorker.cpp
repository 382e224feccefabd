#include "Game/Views/ViewSwitchWorker.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/Base/BaseView.h"

namespace qd {

WorkResult DefaultBaseViewSwitchWorker::DoWork() {
    BaseView* view = BaseView::Current();
    const auto* bridge = MainInBase(BaseNames::TAG_OUTPOST);
    const Entity* shown = view && bridge ? view->GetEntityFromController(*bridge) : nullptr;
    if (!shown || !view->HasRoads()) return WorkResult::Running;
    view->ScrollToBaseObject(*shown, 0);
    return WorkResult::Completed;
}

WorkResult DefaultViewSwitchWorker::DoWork() {
    if (!mDefaultViewWorker) {
        ISceneView* shown = ISceneView::Current();
        if (!shown) return WorkResult::Running;
        auto* view = dynamic_cast<CommonView*>(shown);
        if (!view) {
            log.Error("currentView is not an expected type : ", TypeName(typeid(*shown)));
            return WorkResult::Failed;
        }
        mDefaultViewWorker = view->DefaultSwitchWorker();
        if (!mDefaultViewWorker) return WorkResult::Completed;
    }
    return mDefaultViewWorker->DoWork();
}

void DefaultViewSwitchWorker::ForAllWorkers(const std::function<void(Worker&)>& callback) {
    Worker::ForAllWorkers(callback);
    if (mDefaultViewWorker) mDefaultViewWorker->ForAllWorkers(callback);
}

// ---- For workers that may never end ----

Ref<Worker> ViewSwitchWorkerUtils::CreateDefaultFallback(Ref<Worker> worker, float timeout) {
    const Ref<Worker> later = New<SequentialWorker>(
        std::vector<Ref<Worker>>{New<SleepWorker>(timeout), New<DefaultViewSwitchWorker>()});
    return New<TerminatingParallelWorker>(std::vector<Ref<Worker>>{std::move(worker), later});
}

Ref<Worker> ViewSwitchWorkerUtils::CreateDefaultTryOrFail(Ref<Worker> worker) {
    return New<TryOrFailWorker>(std::move(worker), New<DefaultViewSwitchWorker>());
}

Ref<Worker> ViewSwitchWorkerUtils::CreateDefaultTimeoutOrFail(Ref<Worker> worker, float timeout) {
    return CreateDefaultTryOrFail(CreateDefaultFallback(std::move(worker), timeout));
}

}  // namespace qd
