// Workers that run once a view is shown, for example to move its camera or to show a battle's result. Whoever requests
// a view can add such a worker to the request. Main thread.
#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Worker/Worker.h"

namespace qd {

// A worker for certain views. It ends when another view is requested.
class ViewSwitchWorker : public Worker {
public:
    virtual bool IsValidView(ViewType targetView) const = 0;
};
template <ViewType... VIEWS> class ViewSwitchWorkerFor : public ViewSwitchWorker {
public:
    bool IsValidView(ViewType targetView) const override { return ((targetView == VIEWS) || ...); }
};
using BaseViewWorker = ViewSwitchWorkerFor<ViewType::Base>;
using PlanetViewWorker = ViewSwitchWorkerFor<ViewType::Planet>;
using SectorViewWorker = ViewSwitchWorkerFor<ViewType::Sector>;
using MetaViewWorker = ViewSwitchWorkerFor<ViewType::Planet, ViewType::Sector>;
using CombatViewWorker = ViewSwitchWorkerFor<ViewType::Combat, ViewType::CombatTutorial, ViewType::BaseCombat,
    ViewType::CombatReplay, ViewType::CombatReplayPending>;

// Moves the camera to the main building of the player's base, the bridge.
class DefaultBaseViewSwitchWorker : public BaseViewWorker {
public:
    WorkResult DoWork() override;
};

// Runs the `DefaultSwitchWorker` of the view that is shown.
class DefaultViewSwitchWorker : public Worker {
public:
    WorkResult DoWork() override;
    void ForAllWorkers(const std::function<void(Worker&)>& callback) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<DefaultViewSwitchWorker>();
    Ref<Worker> mDefaultViewWorker;
};

// Adds a `DefaultViewSwitchWorker` to a worker that may fail or wait for ever.
class ViewSwitchWorkerUtils {
public:
    // Runs `worker`. If it hasn't ended after `timeout` seconds, the default worker runs at the same time, until one of
    // the two has ended.
    static Ref<Worker> CreateDefaultFallback(Ref<Worker> worker, float timeout);
    // starts the default worker if `worker` fails
    static Ref<Worker> CreateDefaultTryOrFail(Ref<Worker> worker);
    static Ref<Worker> CreateDefaultTimeoutOrFail(Ref<Worker> worker, float timeout);
};

}  // namespace qd
