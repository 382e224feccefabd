#include "Game/Views/Base/LocateModule.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Base/BaseView.h"

namespace qd {

WorkResult LocateModuleWorker::DoWork() {
    constexpr float SCROLL_TIME = 0.5f;
    BaseView* view = BaseView::Current();
    if (!view) return WorkResult::Running;
    const Ref<ModuleController> module = doors::RootView::Base()->FindObj<ModuleController>(mModuleId);
    if (!module) return WorkResult::Failed;
    ControlledEntity* entity = view->GetEntityFromController(*module);
    if (!entity) return WorkResult::Running;
    view->ScrollToBaseObject(*entity, SCROLL_TIME);
    if (!doors::Hud::IsCurrentContextTarget(*module)) doors::Hud::Choose(module.Get());
    return WorkResult::Completed;
}

void LocateModule(std::string_view moduleId) {
    const auto worker = New<LocateModuleWorker>(moduleId);
    if (BaseView::Current()) worker->DoWork();
    else doors::Views::RequestBaseView(worker);
}

}  // namespace qd
