#include "Game/Views/CommonView.h"
#include "Game/Doors/Hud.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

void CommonView::Init(Ref<Worker> viewSwitchWorker) {
    mEntities->MakeCurrent();
    mViewSwitchWorker = std::move(viewSwitchWorker);
    mViewDataLoaded = MultiStageCallback::Create(TypeName(typeid(*this)) + ".ViewLoading", Call::Make<&CommonView::OnViewFinishedLoading>(this));
    doors::Hud::ItemFinishedLoading(1);
}
void CommonView::Dispose() {
    if (IsDisposed()) return;
    Disposable::Dispose();
    if (const Ref<MultiStageCallback> stage = std::exchange(mViewDataLoaded, nullptr)) stage->DisposeWithoutCalling();
    mViewSwitchWorker = nullptr;
    OnViewDisposed.Raise();
}

Ref<MultiStageCallback> CommonView::LoadingStage(std::string_view name) { return mViewDataLoaded ? mViewDataLoaded->CreateChildCall(name) : nullptr; }
void CommonView::ControllerDataLoaded() {
    if (!mViewDataLoaded) return;
    SafeDispose(mViewDataLoaded);
    OnControllerDataLoaded.Raise();
}

void CommonView::Update(float dt) {
    PerformanceManager::Inst().Update(dt);
    UpdateViewSwitchWorker();
    if (!mWaitForVisualsToLoaded || !IsLoaded()) return;
    mWaitForVisualsToLoaded = false;
    doors::Hud::DisableLoadingScreen();
    OnReady.Raise();
}

void CommonView::UpdateViewSwitchWorker() {
    static constexpr std::string_view REPORT = "CommonView.UpdateViewSwitchWorker";
    const Ref<Worker> worker = mViewSwitchWorker;
    if (!worker) return;
    WorkResult result = WorkResult::Failed;
    try {
        result = worker->DoWork();
        if (result == WorkResult::Running) return;
        if (result == WorkResult::Completed) log.Info("Finished view switch");
        else {
            std::string info;
            worker->WorkerInfo(info);
            log.Error("Failed view switch: ", info);
            log.Remote("ERROR." + std::string(REPORT), "View switch failed. View: ", TypeName(typeid(*this)));
        }
    } catch (const std::exception& error) {
        log.Remote("CRITICAL." + std::string(REPORT), "Exception thrown while processing view switch: ", error.what());
    }
    if (mViewSwitchWorker == worker) mViewSwitchWorker = nullptr;
}

}  // namespace qd
