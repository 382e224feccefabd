#include "Game/Views/BaseView.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Views/BasePage.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Depths.h"

namespace qd {

BaseView::BaseView(BaseController& base) : mBase(&base) {}

void BaseView::Init(Ref<Worker> viewSwitchWorker) {
    CommonView::Init(std::move(viewSwitchWorker));
    NOT_BUILT("GameView.InitGfx, BaseView.Init: the scene of the base");
    DataManager::Inst().Load<&BaseView::OnPageLoaded>("UIAssets/Base/BasePage.template", this, LoadingStage("Page"));
    if (mBase->InitialDataLoaded()) ControllerDataLoaded();
    else mBase->OnInitialDataLoaded.Add<&BaseView::ResponseOnInitialDataLoaded>(this);
}
void BaseView::Dispose() {
    if (IsDisposed()) return;
    if (mPage) mPage->Destroy();
    mPage = nullptr;
    mBase = nullptr;
    CommonView::Dispose();
}

void BaseView::OnPageLoaded(Ref<ZelObject> page, MultiStageCallback* stage) {
    SceneObject* root = UIManager::Inst().UIRoot();
    SceneObject* layer = root ? root->FindChild("Scene") : nullptr;
    const auto* content = dynamic_cast<const Template*>(page.Get());
    if (layer && content) {
        mPage = &AddChild(*layer, *content);
        if (auto* shown = mPage->Get<BasePage>()) shown->SetBase(*mBase);
    }
    if (stage) stage->Dispose();
}
void BaseView::ResponseOnInitialDataLoaded(bool isFullData) {
    if (isFullData) ControllerDataLoaded();
}
void BaseView::ShowSceneObjects(bool show) {
    if (mPage) mPage->SetActive(show);
}

}  // namespace qd
