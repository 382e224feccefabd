#include "Game/Views/ViewSwitchWorker.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/BaseView.h"

namespace qd {

WorkResult DefaultBaseViewSwitchWorker::DoWork() {
    const Ref<BaseController> base = doors::RootView::Base();
    auto* view = dynamic_cast<BaseView*>(ICommonView::Current());
    const auto* bridge = base ? base->GetMainBaseObject(BaseNames::TAG_OUTPOST) : nullptr;
    const Entity* shown = view && bridge ? view->GetEntityFromController(*bridge) : nullptr;
    if (!shown) return WorkResult::Running;
    view->ScrollToBaseObject(*shown, 0);
    NOT_BUILT("GameEventManager.OnFWROpen, if the retention controller has a pending request");
    return WorkResult::Completed;
}

WorkResult DefaultViewSwitchWorker::DoWork() {
    if (!mDefaultViewWorker) {
        ICommonView* view = ICommonView::Current();
        if (!view) return WorkResult::Running;
        if (!dynamic_cast<BaseView*>(view)) {
            NOT_BUILT("DefaultPlanetViewSwitchWorker, DefaultSectorViewSwitchWorker, DefaultCombatViewSwitchWorker");
            log.Error("currentView is not an expected type : ", TypeName(typeid(*view)));
            return WorkResult::Failed;
        }
        mDefaultViewWorker = New<DefaultBaseViewSwitchWorker>();
    }
    return mDefaultViewWorker->DoWork();
}
void DefaultViewSwitchWorker::ForAllWorkers(const std::function<void(Worker&)>& callback) {
    Worker::ForAllWorkers(callback);
    if (mDefaultViewWorker) mDefaultViewWorker->ForAllWorkers(callback);
}

// ---- What may never end ----

Ref<Worker> ViewSwitchWorkerUtils::CreateDefaultFallback(Ref<Worker> worker, float timeout) {
    const Ref<Worker> later = New<SequentialWorker>(std::vector<Ref<Worker>>{New<SleepWorker>(timeout), New<DefaultViewSwitchWorker>()});
    return New<TerminatingParallelWorker>(std::vector<Ref<Worker>>{std::move(worker), later});
}
Ref<Worker> ViewSwitchWorkerUtils::CreateDefaultTryOrFail(Ref<Worker> worker) { return New<TryOrFailWorker>(std::move(worker), New<DefaultViewSwitchWorker>()); }
Ref<Worker> ViewSwitchWorkerUtils::CreateDefaultTimeoutOrFail(Ref<Worker> worker, float timeout) { return CreateDefaultTryOrFail(CreateDefaultFallback(std::move(worker), timeout)); }

}  // namespace qd
