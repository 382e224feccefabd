#include "Game/UIControllers/Notices/RateGame.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Comms/Phone/QDAndroidBridge.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/RateGameController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

RateGame::RateGame(BaseController& base) { base.OnNewBaseObject.Add<&RateGame::RegisterToRateGameController>(this); }

void RateGame::RegisterToRateGameController(BaseObjectController& made) {
    auto* controller = dynamic_cast<RateGameController*>(&made);
    if (!controller) return;
    mController = controller;
    controller->OnTriggerRateGame.Add<&RateGame::TriggerRateGame>(this);
}

void RateGame::TriggerRateGame(std::string_view responseCode) {
    if (std::exchange(mIsAsking, true)) return;
    log.Info("Launching rate game flow: ", responseCode);
    DialogScheduler::Schedule({.Id = "rating",
        .What = DialogScheduler::Kind::QUESTION,
        .Open = Call::Make<&RateGame::ShowRatePopup>(this, std::string(responseCode))});
}

void RateGame::ShowRatePopup(std::string_view responseCode) {
    const Ref<RateGameController> controller = mController.Hold();
    if (!controller || controller->IsDisposed()) return void(mIsAsking = false);
    const bool hasForm = doors::RootView::FeatureState(GameFeatureController::FLAG_RATE_GAME_FEEDBACK) != 0,
               hasStore = !Config::Inst().STORE_URL.empty();
    // there is no place where the player could rate the game
    if (!hasForm && !hasStore) return void(mIsAsking = false);
    controller->MarkEventRead(responseCode);
    AnalyticsService::Inst().LogFunnel("rate_game", "start", "open_dialog", responseCode);
    std::vector<ButtonSetup> buttons{{"[/s.no_thanks]", "nothanks"},
        hasForm ? ButtonSetup{"[/s.send_feedback]", "feedback"} : ButtonSetup{"[/s.remind_later]", "remindlater"}};
    if (hasStore) buttons.push_back({"[/s.rate_now]", "ratenow", ButtonType::Blue});
    doors::Popups::Add({.Tag = "RateGame",
        .Title = "[/s.rate_dialog_title]",
        .Message = "[/s.rate_dialog_description]",
        .Buttons = std::move(buttons),
        .Callback = PopupCall::Make<&RateGame::OnRateGamePopupResponse>(this, std::string(responseCode)),
        .Dismissable = true});
}

// Handles the player's answer in the form. The Back key returns to the popup that has opened the form.
void RateGame::OnGameReviewFormResult(ReviewResultType result, std::string_view responseCode) {
    if (result == ReviewResultType::BackButton) return ShowRatePopup(responseCode);
    OnRateGamePopupResponse(result == ReviewResultType::Completed ? "written" : "unwritten", responseCode);
}

// Handles the player's answer in the popup.
void RateGame::OnRateGamePopupResponse(std::string_view button, std::string_view responseCode) {
    static constexpr struct {
        std::string_view Button, Step;
        bool IsComplete;
    } ANSWERS[] = {{"ratenow", "rate", true}, {"nothanks", "no", true}, {"remindlater", "remind", false},
        {"", "close_popup", false}, {"written", "feedback_completed", true}, {"unwritten", "feedback_closed", false}};

    if (button == "feedback") {
        AnalyticsService::Inst().LogFunnel("rate_game", "step", "feedback", responseCode);
        OpenDialog<SupportInitData>(
            CallWith<ReviewResultType>::Make<&RateGame::OnGameReviewFormResult>(this, std::string(responseCode)));
        return;
    }
    const auto answer = std::ranges::find(ANSWERS, button, [](const auto& row) { return row.Button; });
    if (answer == std::end(ANSWERS)) return;
    mIsAsking = false;
    log.Info("Flow completed. markComplete: ", answer->IsComplete, ", Step: ", answer->Step);
    AnalyticsService::Inst().LogFunnel("rate_game", answer->IsComplete ? "end" : "cancel", answer->Step, responseCode);
    if (button == "ratenow") QDAndroidBridge::GoToGameInStore(Config::Inst().HOCKEY_APP_BUNDLEID);
    if (const Ref<RateGameController> controller = mController.Hold();
        controller && !controller->IsDisposed() && answer->IsComplete)
        controller->MarkComplete();
}

}  // namespace qd
