#include "Game/Session/UserInterface.h"
#include "Game/Data/DataManagerOverridesParams.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Game/Session/Game.h"
#include "Game/Session/MaintenanceState.h"
#include "Game/UIControllers/Common/GenericPopupDialogController.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Game/UIControllers/Dialogs/DialogLayers.h"
#include "Game/UIControllers/System/LoadingScreen.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Process/DisposeDelayedManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableItem.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/InputMode.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

// The Back key closes the dialog in front. If there is none, a question asks whether to quit.
static void CloseDialogOnBack() {
    if (!UIManager::Inst().CloseCurrentVisibleFullscreenDialog() && Game::Inst()->IsLive())
        doors::Session::SpawnQuitGamePopup();
}

static bool IsFullScreenDialogOpen() { return UIManager::Inst().IsFullScreenDialogOpen(); }

static void ReleaseInputLock() { InputManager::Inst().SetLocked(nullptr); }

static bool IsLoadingScreenUp() { return doors::Hud::IsLoadingScreenActive(); }

static void LoadingItemFinished(int steps) { doors::Hud::ItemFinishedLoading(static_cast<float>(steps)); }

// Tells buttons with the same name apart: returns the text of the message that contains the button, or the item in the
// same row of a list.
static std::string ItemAt(const SceneObject& part) {
    const auto* message = part.GetInAncestors<GenericPopupDialogController>();
    return message ? message->About() : DynamicZelTableItem::ItemAt(part);
}

// Lets classes in `Platform` and `Lib` call functions whose headers they can't include.
static void ConnectCallbacks() {
    InputManager::IsAnyDesktopPlatform.Set<&GfxQualitySettings::IsAnyDesktopPlatform>(&GfxQualitySettings::Inst());
    UIManager::HasGameQuit.SetFunction<&Game::HasQuit>();
    UIManager::IsLoadingScreenUp.SetFunction<&qd::IsLoadingScreenUp>();
    UIManager::LoadingItemFinished.SetFunction<&qd::LoadingItemFinished>();
    UIManager::ReleaseInputLock.SetFunction<&qd::ReleaseInputLock>();
    Normal::IsInMaintenance.SetFunction<&MaintenanceState::InMaintenanceMode>();
    Normal::ProcessDialogInput.Set<&UIManager::ProcessInput>(&UIManager::Inst());
    Normal::OnBackButtonPress.Set<&UserFacingErrorMessage::OnBackButtonPress>(&UserFacingErrorMessage::Inst());
    Normal::CloseCurrentVisibleFullscreenDialog.SetFunction<&CloseDialogOnBack>();
    ScrollCamera::IsFullScreenDialogOpen.SetFunction<&IsFullScreenDialogOpen>();
    MisclickGuard::ItemAt.SetFunction<&qd::ItemAt>();
}

UserInterface UserInterface::Open(SceneObject& game) {
    UserInterface interface;
    RegisterExpressions();
    GameInputMap::Init(Pointing::FINGERS);
    InputManager::Inst().Init();
    SceneObject& pool = *New<SceneObject>("DisposeObjectPool", &game);
    pool.SetActive(false);
    DisposeDelayedManager::Inst().SetDisposePoolObject(&pool);

    SceneObject& uiRoot = InterfaceRoot::Main().Object();
    interface.Backdrop = uiRoot.FindChild("Backdrop");
    if (interface.Backdrop) interface.Backdrop->SetActive(true);
    if (const Template* screen = Template::Find("UIAssets/System/LoadingScreen"))
        interface.Waiting = AddChild(uiRoot, *screen).Get<LoadingScreen>();
    for (const char* sign : {"UIAssets/System/ConnectionWarning", "UIAssets/System/OrderSpinner"})
        if (const Template* found = Template::Find(sign)) AddChild(GetUILayer(uiRoot, "Tooltips"), *found);
    UserFacingErrorMessage::Inst().OpenDoor();
    ConnectCallbacks();
    InitUIManager(uiRoot);
    EntityManager::Inst().Init();
    Gfx::Inst().Init();
    DataManagerOverridesParams::Apply();
    return interface;
}

}  // namespace qd
