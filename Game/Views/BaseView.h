#pragma once
#include "Game/Views/GameView.h"

namespace qd {

class BaseController;
class BaseObjectController;

// The player's base. Beside its ground a page lists what the player has and what it does, until modules have pictures and menus.
class BaseView : public GameView {
public:
    explicit BaseView(BaseController& base);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Dispose() override;
    bool IsLoaded() const override { return mPage != nullptr && GameView::IsLoaded(); }
    void ShowSceneObjects(bool show) override;
    void OnContextMenuClick(ObjectController* target, ContextButton button) override;        // see `BaseMenu.cpp`
    void SetContextMenuTarget(ControlledEntity& object);        // selects it and opens its menu, or closes that
protected:
    void OnModuleTapped(ControlledEntity& module) override { SetContextMenuTarget(module); }
    void OnPlacementModuleLoaded(Module& module) override;
private:
    void OnPageLoaded(Ref<ZelObject> page, MultiStageCallback* stage);
    void OnCreateBaseObjectController(BaseObjectController& object);
    void OnObjectRemoved(ObjectController& removed);
    void ResponseOnInitialDataLoaded(bool isFullData);
    const Ref<BaseController> mBase;
    Ref<SceneObject> mPage;
};

}  // namespace qd
