#pragma once
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Worker/Worker.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Platform/Base/Event.h"

namespace qd {

class MultiStageCallback;

// Base of all scenes. It is the current one before `Init` runs. It is ready once its objects are known and all that they show has
// been loaded; then the loading screen gives way. Main thread.
class CommonView : public Disposable {
public:
    virtual void Init(Ref<Worker> viewSwitchWorker);    // which places the camera, shows a toast, ...
    virtual void Update(float dt);                      // once a frame
    void Dispose() override;
    virtual bool IsLoaded() const { return true; }      // all is on the screen
    virtual bool DispatchBase(Tokens /*line*/) { return false; }        // what no controller took
    virtual void ShowSceneObjects(bool /*show*/) {}     // false while a dialog covers them

    const Ref<ControllerEntities>& Entities() const { return mEntities; }

    Event<> OnControllerDataLoaded, OnReady, OnViewDisposed;
protected:
    void ControllerDataLoaded();                        // the objects are known; what they show may still be loading
    Ref<MultiStageCallback> LoadingStage(std::string_view name);        // null once the objects are known
private:
    static constexpr Logger log = Log::GetLoggerForClass<CommonView>();
    void OnViewFinishedLoading() { mWaitForVisualsToLoaded = true; }
    void UpdateViewSwitchWorker();
    const Ref<ControllerEntities> mEntities = New<ControllerEntities>();
    Ref<MultiStageCallback> mViewDataLoaded;
    Ref<Worker> mViewSwitchWorker;
    bool mWaitForVisualsToLoaded = false;
};

}  // namespace qd
