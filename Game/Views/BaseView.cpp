#include "Game/Views/BaseView.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Entity/Module.h"
#include "Game/Views/GridPlacementManager.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Game/Visual/SceneBackground.h"
#include "Lib/Engine/Entity/ScrollCamera.h"

namespace qd {

BaseView::BaseView(BaseController& base) : GameView(base), mBase(&base) {}

void BaseView::Init(Ref<Worker> viewSwitchWorker) {
    GameView::Init(std::move(viewSwitchWorker));
    SetHomePlanetContext(doors::Maps::HomePlanetType());
    for (const auto& module : mBase->FindAllObjectsOf<ModuleController>()) HearModule(*module);
    mBase->OnNewBaseObject.Add<&BaseView::HearModule>(this);
    mBase->OnNewBaseObject.Add<&BaseView::OnCreateBaseObjectController>(this);
    mBase->OnPowerDistanceChanged.Add<&BaseView::SetPoweredDistance>(this);
    SetPoweredDistance(mBase->PowerDistance());
    mBase->OnObjectRemoved.Add<&BaseView::OnObjectRemoved>(this);
    mBase->OnNewEditModule.Add<&BaseView::OnNewEditModule>(this);
    mBase->OnInitialDataLoaded.Add<&BaseView::ResponseOnInitialDataLoaded>(this);       // the base may be asked for again
    if (mBase->InitialDataLoaded()) ControllerDataLoaded();
}
bool BaseView::DispatchBase(Tokens line) {
    if (line[0] == "mid") SetHomePlanetContext(doors::Maps::HomePlanetType());      // the base has moved
    return GameView::DispatchBase(line);
}
Ref<Worker> BaseView::DefaultSwitchWorker() { return New<DefaultBaseViewSwitchWorker>(); }
void BaseView::HearModule(BaseObjectController& object) {
    auto* module = dynamic_cast<ModuleController*>(&object);
    if (!module) return;
    module->OnActivityBegun.Add<&CommonView::PlayProcessStartSound>(this);
    module->OnActivityRemoved.Add<&BaseView::OnActivityRemoved>(this);
    module->OnUpgraded.Add<&BaseView::RequestGround>(this);            // it looks different now
}
void BaseView::OnCreateBaseObjectController(BaseObjectController& object) { OnCreateControllerObject(object); }

// The server begins to build once it knows where.
void BaseView::OnPlacementModuleLoaded(Module& module) {
    const Ref<ModuleController> controller = dynamic_cast<ModuleController*>(module.Controller());
    if (!controller) return;
    const GridPlacementManager places(*controller);
    NOT_BUILT("RootView.mOverrideGridPlacementFunction: a script may choose the place");
    const std::optional<Vector2> near = places.TryFindPositionNear(controller->GetPreferredAdjacentPlacementTargets());
    const std::optional<Vector2> cell = near ? near : places.RandomallyDetermineCell();
    if (!cell) {                                        // it waits until something else goes
        const auto text = [&](std::string_view key) { return controller->Node().Process(key); };
        doors::Popups::AddError({.Tag = "NOROOM", .Title = text("[/s.dialog_noroom_title]"), .Message = text("[/s.dialog_noroom_message]"),
            .Buttons = {{"[/s.ok:U]", "ok", ButtonType::Red}}, .Dismissable = true});
        return module.Dispose();
    }
    controller->SetGridPos(*cell);
    controller->Comms()->Move(controller->Id(), static_cast<int>(cell->x), static_cast<int>(cell->y), 0);
    GetScrollCamera()->LerpTo(Iso().cartGridToIsoCellCenter(*cell), 1);
    module.Choose();
}

void BaseView::OnObjectRemoved(ObjectController& removed) {
    for (const auto& module : mBase->FindAllObjectsOf<ModuleController>())
        if (module.Get() != &removed && module->IsPlacement() && !GetEntityFromController(*module)) return OnCreateControllerObject(*module);
}
void BaseView::SetContextMenuTarget(ControlledEntity& object) {
    SetSelectedEntity(&object);
    if (object.Controller()) doors::Hud::SetContextMenuController(*object.Controller());
}

void BaseView::ResponseOnInitialDataLoaded(bool isFullData) {
    if (isFullData) ControllerDataLoaded();
}

}  // namespace qd
