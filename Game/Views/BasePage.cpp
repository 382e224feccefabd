#include "Game/Views/BasePage.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/Dialogs.h"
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
    for (const auto& module : base->FindAllObjectsOf<ModuleController>()) m_Modules->AddItem("/" + module->FullContextStr());
    m_Modules->OnDataUpdated();
}
void BasePage::OnAccountsClick() { doors::Dialogs::SpawnAccountsDialog(); }
void BasePage::OnNewsClick() { doors::Dialogs::OpenCommunityNewsFeedDialog({}); }
void BasePage::Upgrade(std::string_view id) {
    const Ref<BaseController> base = mBase.Hold();
    if (base && base->BaseComms()) base->BaseComms()->Upgrade(id, false);
}

void BasePageModuleRow::OnUpgradeClick() {
    const std::string path = Path();
    BasePage* page = nullptr;
    for (SceneObject* object = &Object(); object && !page; object = object->Parent()) page = object->Get<BasePage>();
    if (page) page->Upgrade(std::string_view(path).substr(path.rfind('.') + 1));
}

}  // namespace qd
