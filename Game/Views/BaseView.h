#pragma once
#include "Game/Views/GameView.h"

namespace qd {

class BaseController;
class BaseObjectController;
class EditModuleController;

// The player's base: new buildings find their place here, and a tap opens the menu of what it hits.
class BaseView : public GameView {
public:
    explicit BaseView(BaseController& base);
    static BaseView* Current() { return dynamic_cast<BaseView*>(ICommonView::Current()); }        // null while the player looks at something else
    void Init(Ref<Worker> viewSwitchWorker) override;
    bool DispatchBase(Tokens line) override;
    Ref<Worker> DefaultSwitchWorker() override;         // shows the bridge
    void OnContextMenuClick(ObjectController* target, ContextButton button) override;        // see `BaseMenu.cpp`
    void SetContextMenuTarget(ControlledEntity& object);        // selects it and opens its menu, or closes that
protected:
    void OnModuleTapped(ControlledEntity& module) override { SetContextMenuTarget(module); }
    void OnPlacementModuleLoaded(Module& module) override;
private:
    void OnCreateBaseObjectController(BaseObjectController& object);
    void HearModule(BaseObjectController& object);
    void OnActivityRemoved(std::string_view tag, bool isCompleted) { if (isCompleted) PlayProcessCompleteSound(tag); }
    void OnObjectRemoved(ObjectController& removed);
    void OnNewEditModule(EditModuleController& design);
    void ResponseOnInitialDataLoaded(bool isFullData);
    const Ref<BaseController> mBase;
};

}  // namespace qd
