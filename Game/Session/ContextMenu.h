#pragma once
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Data/MobileContextMenuParams.h"
#include "Game/Doors/ContextButton.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/UIManagement/OpenDialogsSnapshot.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BaseController;
class ContextMenuController;
class EditModuleController;
class ObjectController;

// The context menu of the session. This class opens it for views and scripts, and runs the action of the button that
// was pressed.
class ContextMenu : public Disposable {
public:
    explicit ContextMenu(BaseController& base);
    void Dispose() override;
private:
    static constexpr Logger log{"RootView"};
    void OnInitialBaseDataLoaded();
    void OnDescriptorLoaded(Ref<ZelObject> descriptor);
    void OnContextMenuLoaded(SceneObject* dialog);

    void Choose(ObjectController* target);
    bool SendFleet(ObjectController* target, Vector2 place);
    bool SendTo(Vector2 place);
    void SpawnCustomContextMenu(
        std::string_view tag, std::string_view state, std::string_view contextPath, Vector2 place);
    void SetContextMenuDisabled(bool isDisabled);
    Vector2 GetContextMenuTargetPoint();
    bool TriggerContextMenuFromKey(int action);
    bool IsContextMenuOpen();
    bool IsCurrentContextTarget(const ObjectController& object);
    std::span<const Rect> ContextMenuAreas();
    void OnBackgroundRelease() { Choose(nullptr); }
    void Close();

    void OnContextMenuClick(ObjectController* target, ContextButton button);
    void OnActionDenied(std::string_view id, std::string_view reason);
    void OnFlagChanged(GameFeatureController::Flag flag, int value);
    void OnNewEditModule(EditModuleController& design);
    Ref<MobileContextMenuParams> mDescriptor;
    WeakRef<ContextMenuController> mContextMenu;
    bool mIsRequested = false, mContextMenuDisabled = false;
    std::string mDesignAwaitedOf;  // the id of the building for which the player has pressed "Manage"
    OpenDialogsSnapshot mDialogsAtManage;
};

}  // namespace qd
