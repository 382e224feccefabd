#pragma once
#include "Game/Views/CommonView.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

class BaseController;

// The player's base. There is no scene yet: a page shows what the player has and what it does.
class BaseView : public CommonView {
public:
    explicit BaseView(BaseController& base);
    void Init(Ref<Worker> viewSwitchWorker) override;
    void Dispose() override;
    bool IsLoaded() const override { return mPage != nullptr; }
    void ShowSceneObjects(bool show) override;
private:
    void OnPageLoaded(Ref<ZelObject> page, MultiStageCallback* stage);
    void ResponseOnInitialDataLoaded(bool isFullData);
    Ref<BaseController> mBase;
    Ref<SceneObject> mPage;
};

}  // namespace qd
