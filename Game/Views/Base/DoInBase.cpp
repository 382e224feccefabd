#include "Game/Views/Base/DoInBase.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/ViewSwitchWorker.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {
namespace {

class CallWorker : public BaseViewWorker {
public:
    explicit CallWorker(Ref<Call> call) : mCall(std::move(call)) {}
    WorkResult DoWork() override {
        if (!BaseView::Current() || doors::Hud::IsLoadingScreenActive()) return WorkResult::Running;
        mCall->Process();
        return WorkResult::Completed;
    }
private:
    const Ref<Call> mCall;
};

void GoHome(Ref<Call> call) {
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    ShowBaseAndCall(std::move(call));
}

void LeaveForHome(Ref<Call> call) { CombatView::AskToLeave(Call::Make<&GoHome>(nullptr, std::move(call))); }

}  // namespace

void ShowBaseAndCall(Ref<Call> call) {
    const Ref<Worker> bridge = New<DefaultBaseViewSwitchWorker>(), then = New<CallWorker>(std::move(call));
    doors::Views::RequestBaseView(New<SequentialWorker>(std::vector{bridge, then}));
}

void DoInBase(Ref<Call> call) {
    if (doors::RootView::IsInBase() && BaseView::Current()) return call->Process();
    if (doors::RootView::BaseInCombat()) {
        doors::Popups::Add({.Tag = "buap"});
        return;
    }
    doors::Popups::Ask({.Tag = "returntobaseconfirm",
                           .Title = "[/s.proceed_title]",
                           .Message = "[/s.proceed_to_base]",
                           .Buttons = {{"[/s.proceed_home]", "yes"}, popups::CANCEL}},
        Call::Make<&LeaveForHome>(nullptr, std::move(call)));
}

}  // namespace qd
