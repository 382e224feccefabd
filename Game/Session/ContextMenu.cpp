#include "Game/Session/ContextMenu.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Views/CommonView.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static constexpr std::string_view MENU_TAG = "ContextMenu";

ContextMenu::ContextMenu(BaseController& base) {
    base.OnInitialDataLoaded.Add<&ContextMenu::OnInitialBaseDataLoaded>(this);
    base.OnNewEditModule.Add<&ContextMenu::OnNewEditModule>(this);
    ContextMenuController::OnContextMenuClick.Add<&ContextMenu::OnContextMenuClick>(this);
    // an attack on the base changes the actions in the menu
    doors::RootView::OnBaseCombatStateChanged.Add<&ContextMenu::Close>(this);
    doors::Views::OnViewTypeChanged.Add<&ContextMenu::Close>(this);
    doors::RootView::OnActionDenied.Add<&ContextMenu::OnActionDenied>(this);
    using namespace doors;
    Hud::SelectObject.Set<&ContextMenu::Choose>(this);
    Hud::SendFleet.Set<&ContextMenu::SendFleet>(this);
    Hud::SpawnCustomContextMenu.Set<&ContextMenu::SpawnCustomContextMenu>(this);
    Hud::SetContextMenuDisabled.Set<&ContextMenu::SetContextMenuDisabled>(this);
    Hud::GetContextMenuTargetPoint.Set<&ContextMenu::GetContextMenuTargetPoint>(this);
    Hud::TriggerContextMenuFromKey.Set<&ContextMenu::TriggerContextMenuFromKey>(this);
    Hud::IsContextMenuOpen.Set<&ContextMenu::IsContextMenuOpen>(this);
    Hud::IsCurrentContextTarget.Set<&ContextMenu::IsCurrentContextTarget>(this);
    Hud::ContextMenuAreas.Set<&ContextMenu::ContextMenuAreas>(this);
    ScrollCamera::OnBackgroundRelease.Set<&ContextMenu::OnBackgroundRelease>(this);
}

void ContextMenu::Close() {
    if (mContextMenu) mContextMenu->Hide();
}

void ContextMenu::Dispose() {
    Disposable::Dispose();
    if (mContextMenu) mContextMenu->Close();
}

// ---- Loading the menu ----

void ContextMenu::OnInitialBaseDataLoaded() {
    if (std::exchange(mIsRequested, true)) return;
    log.Info("Loading Context Menu");
    if (const Ref<GameFeatureController> features = FindInBase<GameFeatureController>())
        features->OnFlagChanged.Add<&ContextMenu::OnFlagChanged>(this);
    DataManager::Inst().Load<&ContextMenu::OnDescriptorLoaded>("UIAssets/ContextMenu/ContextMenuData.asset", this);
}

void ContextMenu::OnDescriptorLoaded(Ref<ZelObject> descriptor) {
    mDescriptor = dynamic_cast<MobileContextMenuParams*>(descriptor.Get());
    DebugUtils::Assert(mDescriptor != nullptr, "The context menu has no descriptor");
    if (!mDescriptor || IsDisposed()) return;
    UIManager::Inst().QueueDialog(MENU_TAG, "UIAssets/ContextMenu/ContextMenu.template",
        DialogLoadCall::Make<&ContextMenu::OnContextMenuLoaded>(this), 110, 1);
}

void ContextMenu::OnContextMenuLoaded(SceneObject* dialog) {
    log.Info("ContextMenuLoaded");
    DebugUtils::Assert(dialog, "OnContextMenuLoaded: obj is null");
    mContextMenu = dialog ? dialog->Get<ContextMenuController>() : nullptr;
    if (mContextMenu) mContextMenu->Init(*mDescriptor);
}

void ContextMenu::OnFlagChanged(GameFeatureController::Flag flag, int value) {
    if (mContextMenu && flag == GameFeatureController::FLAG_ALLIANCES && value == 0) mContextMenu->HideAlliances();
}

// ---- Opening and closing ----

void ContextMenu::Choose(ObjectController* target) {
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    // The player has ordered the selected fleet to escort something, and has now chosen the object.
    if (fleets && fleets->HasPendingEscort() && dynamic_cast<MetaObjectController*>(target)) {
        Close();
        return FleetActions::EscortWithSelected(dynamic_cast<MetaObjectController*>(target));
    }
    if (fleets) fleets->SetHasPendingEscort(false);
    if (target && mContextMenu && !mContextMenuDisabled) {
        mContextMenu->Show();
        return mContextMenu->SetController(*target);
    }
    if (mContextMenu) mContextMenu->Hide();
    if (CommonView* view = CommonView::Current()) view->Select(target);
}

void ContextMenu::SpawnCustomContextMenu(
    std::string_view tag, std::string_view state, std::string_view contextPath, Vector2 place) {
    if (!mContextMenu || mContextMenuDisabled) return;
    mContextMenu->Show();
    mContextMenu->SpawnCustomMenu(tag, state, contextPath, place);
}

void ContextMenu::SetContextMenuDisabled(bool isDisabled) {
    mContextMenuDisabled = isDisabled;
    if (mContextMenu) mContextMenu->Hide();
}

Vector2 ContextMenu::GetContextMenuTargetPoint() {
    return mContextMenu ? mContextMenu->ContextMenuTargetPoint() : Vector2(0);
}

bool ContextMenu::TriggerContextMenuFromKey(int action) {
    return mContextMenu && !UIManager::Inst().IsFullScreenDialogOpen()
        && mContextMenu->TriggerContextMenuFromKey(action);
}

bool ContextMenu::IsContextMenuOpen() { return mContextMenu && mContextMenu->Object().IsActiveInHierarchy(); }

bool ContextMenu::IsCurrentContextTarget(const ObjectController& object) {
    return mContextMenu && mContextMenu->CurrentContextTarget() == &object;
}

std::span<const Rect> ContextMenu::ContextMenuAreas() {
    return mContextMenu ? mContextMenu->Areas() : std::span<const Rect>();
}

// Sends the selected fleet to a target, as if the player had pressed the first button of the target's context menu.
// Without a target, the fleet flies to `place`.
bool ContextMenu::SendFleet(ObjectController* target, Vector2 place) {
    if (!target) return SendTo(place);
    if (!IsCurrentContextTarget(*target)) Choose(target);
    const bool isSent = mContextMenu && IsCurrentContextTarget(*target) && mContextMenu->PerformPrimaryInteraction();
    if (isSent) Close();
    return isSent;
}

bool ContextMenu::SendTo(Vector2 place) {
    const IShownMap* shown = doors::Maps::Shown();
    if (shown && !shown->ShownController().Geometry().Contains(place)) {
        const Ref<ProxyFleet> fleet = SelectedFleet();
        const bool canLeave = fleet && fleet->MapID() == shown->ShownController().MapId()
            && FleetActions::OrderOf(*fleet, ContextButton::Leave_Planet);
        return canLeave && MenuActionList::Run(*fleet, ContextButton::Leave_Planet);
    }
    // the fleet flies if it is on this map, and warps if it is on another one
    for (const ContextButton button : {ContextButton::Move, ContextButton::Warp}) {
        const EmptySpaceAction* way = EmptySpaceActions::Find(button);
        if (!way || !way->WhyNot(place).empty()) continue;
        way->Run(place);
        return true;
    }
    return false;
}

// ---- Carrying out what was pressed ----

void ContextMenu::OnContextMenuClick(ObjectController* target, ContextButton button) {
    try {
        log.Info("Context Menu Click: ", EnumName(button), ", Target: ", target ? TypeName(typeid(*target)) : "null",
            ", TargetID: ", target ? target->Id() : "null");
        if (target && button == ContextButton::Manage) {
            mDesignAwaitedOf = target->Id();
            mDialogsAtManage.Take();
        }
        const EmptySpaceAction* ofPlace = target ? nullptr : EmptySpaceActions::Find(button);
        if (ofPlace) ofPlace->Run(GetContextMenuTargetPoint());
        else if (!target || !MenuActionList::Run(*target, button)) log.Error("Nobody does ", EnumName(button));
    } catch (const std::exception& error) {
        const std::string what = "Failed processing context menu button: " + std::string(EnumName(button));
        if (!target || !target->CurrentContext()) log.Error(what, ", Controller: null (or disposed)");
        else
            log.Error(what, ", Controller: ", TypeName(typeid(*target)), ", ID: ", target->Id(),
                ", Controller Type: ", target->Node().GetValueOrElse("type.type", ""));
        log.Remote("CRITICAL.RootView.OnContextMenuClick", what, ", Exception: ", error.what());
    }
}

// The server has refused an order. If the order was about the building whose parts are awaited, they won't come.
void ContextMenu::OnActionDenied(std::string_view id, std::string_view) {
    if (id == mDesignAwaitedOf) mDesignAwaitedOf.clear();
}

// The player has pressed "Manage" in the menu of a building, and the server has sent the building's parts. Opens the
// dialog in which the player changes them, unless the player has done something else meanwhile.
void ContextMenu::OnNewEditModule(EditModuleController& design) {
    const ViewType view = doors::RootView::CurrentViewType();
    const bool isOpen = UIManager::Inst().DialogPackageWithTagExists("Manage Module");
    const bool hasGoneOn = view != ViewType::Base || (!isOpen && mDialogsAtManage.IsNewDialogOpen());
    if (!std::exchange(mDesignAwaitedOf, {}).empty() && hasGoneOn) return design.Cancel();
    // If the player has pressed "Manage" twice, a second list may come after the player has left the base.
    if (view != ViewType::Base && KindOf(view).Display != DisplayMode::AS_BEFORE) return;
    if (!isOpen) OpenDialog<ManageModuleInitData>(design.Id());
}

}  // namespace qd
