#include "Game/Views/Base/LocateModule.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Base/BaseView.h"

namespace qd {

// Tells the player that the building no longer exists, for example after a tap on an old message about it.
static void ShowGone() {
    doors::Popups::Add(
        {.Tag = "locatemodulefail", .Title = "[/s.locate_module_failed]", .Message = "[/s.locate_module_failed_body]"});
}

WorkResult LocateModuleWorker::DoWork() {
    constexpr float SCROLL_TIME = 0.5f;
    BaseView* view = BaseView::Current();
    if (!view) return WorkResult::Running;
    const Ref<ModuleController> module = doors::RootView::Base()->FindObj<ModuleController>(mModuleId);
    if (!module) return ShowGone(), WorkResult::Completed;
    ControlledEntity* entity = view->GetEntityFromController(*module);
    if (!entity) return WorkResult::Running;
    view->ScrollToBaseObject(*entity, SCROLL_TIME);
    if (!doors::Hud::IsCurrentContextTarget(*module)) doors::Hud::SelectObject(module.Get());
    return WorkResult::Completed;
}

void LocateModule(std::string_view moduleId) {
    const auto worker = New<LocateModuleWorker>(moduleId);
    if (BaseView::Current()) worker->DoWork();
    else if (doors::RootView::BaseInCombat()) doors::Popups::Add({.Tag = "buap"});
    else doors::Views::RequestBaseView(worker);
}

}  // namespace qd
