#include "Game/Views/BasePage.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/RootView.h"
#include "Game/Views/BaseOrders.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(BasePage)
DESCRIBE(BasePageModuleRow)

void BasePage::SetBase(BaseController& base) {
    mBase = &base;
    base.OnNewBaseObject.Add<&BasePage::ResponseOnNewBaseObject>(this);
    base.OnObjectRemoved.Add<&BasePage::ResponseOnObjectRemoved>(this);
    ListModules();
}
void BasePage::OnFrame() {
    if (std::exchange(mHasChanged, false)) ListModules();
}
void BasePage::ListModules() {
    const Ref<BaseController> base = mBase.Hold();
    if (!base || !m_Modules) return;
    m_Modules->Clear();
    for (const auto& module : base->FindAllObjectsOf<ModuleController>())
        if (!module->IsEditPreview()) m_Modules->AddItem("/" + module->FullContextStr());
    m_Modules->OnDataUpdated();
}

static std::string IdIn(std::string_view path) { return std::string(path.substr(path.rfind('.') + 1)); }
void BasePageModuleRow::OnUpgradeClick() { doors::RootView::BaseComms()->Upgrade(IdIn(Path()), false); }
void BasePageModuleRow::OnCancelClick() {
    const Ref<ModuleController> module = doors::RootView::Base()->FindObj<ModuleController>(IdIn(Path()));
    BaseOrders::OnCancelProcess(*module);
}

}  // namespace qd
