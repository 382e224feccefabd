#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct Payer : ZelObject {
    void OnYes() { Heard += "yes "; }

    void OnNo() { Heard += "no "; }

    std::string Heard;
};

}  // namespace

TEST(SpendConfirmation, AsksBeforeCoinsAreSpentAndAnswersOnce) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    Context::Root().SetItem("instances.base.Coins.cur", 100);
    const auto payer = New<Payer>();

    struct Row {
        const char* What;
        int Cost;
        bool IsAlways, IsZeroFree, HidesCancel;
        const char *Press, *Answer;
    };

    static const Row ROWS[] = {
        {"the player accepts the price", 50, false, false, false, "Confirm", "yes "},
        {"the player refuses the price", 50, false, false, false, "Cancel", "no "},
        {"there is nothing to pay", 0, false, true, false, "", "yes "},
        {"it is free, but the player is asked", 0, true, true, false, "Free", "yes "},
        {"it is free, and there is no button to cancel", 0, true, true, true, "Back", "yes "},
        {"the player presses the Back key", 50, false, false, false, "Back", "no "},
        {"all dialogs close", 50, false, false, false, "Close all", ""},
    };
    for (const Row& row : ROWS) {
        const auto request = New<SpendConfirmInitData>(
            row.Cost, Call::Make<&Payer::OnYes>(payer.Get()), nullptr, "test");
        request->OnCancel = Call::Make<&Payer::OnNo>(payer.Get());
        request->AlwaysShow = row.IsAlways;
        request->ShowZeroAsFree = row.IsZeroFree;
        request->SetHideCancel(row.HidesCancel);
        const std::string press = row.Press;
        EXPECT_EQ(UIManager::Inst().QueueDialog(request), !press.empty()) << row.What;
        stage.Frames();
        EXPECT_EQ(payer->Heard.empty(), !press.empty()) << row.What;
        if (press == "Back") UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
        else if (press == "Close all") UIManager::Inst().CloseAll(UIManager::IncludingHUD::YES);
        else if (!press.empty()) stage.Press("Buttons/" + press);
        stage.Frames();
        EXPECT_EQ(std::exchange(payer->Heard, {}), row.Answer) << row.What;
        EXPECT_FALSE(UIManager::Inst().IsFullScreenDialogOpen()) << row.What;
    }
}

// While the player is asked about one purchase, the server may offer something else for coins. The question must keep
// its own price.
TEST(SpendConfirmation, KeepsItsPriceWhenAnotherQuestionComes) {
    DialogStage stage(1024, 768, DialogStage::Texts::NONE);
    Context::Root().SetItem("instances.base.Coins.cur", 100);
    const auto first = New<Payer>(), second = New<Payer>();
    const auto ask = [](Payer& payer, int cost, std::string_view tag) {
        const auto question = New<SpendConfirmInitData>(cost, Call::Make<&Payer::OnYes>(&payer), nullptr, "test");
        question->OnCancel = Call::Make<&Payer::OnNo>(&payer);
        question->SetText("text", "costs [Coins]");
        question->DialogTagOverride = tag;
        return UIManager::Inst().QueueDialog(question);
    };
    EXPECT_TRUE(ask(*first, 50, ""));
    stage.Frames();
    EXPECT_FALSE(ask(*second, 7, "")) << "only one question of a kind may be open";
    stage.Frames();
    EXPECT_EQ(second->Heard, "no ");
    EXPECT_EQ(stage.TextOf("Message"), "costs 50");

    EXPECT_TRUE(ask(*second, 7, "Buy Bulk Resources")) << "a question of another kind must open in front";
    stage.Frames();
    EXPECT_EQ(stage.TextOf("Buttons/Confirm"), "7");
    stage.Press("Buttons/Cancel");
    stage.Frames();
    EXPECT_EQ(second->Heard, "no no ");
    EXPECT_EQ(stage.TextOf("Buttons/Confirm"), "50");
    stage.Press("Buttons/Confirm");
    stage.Frames();
    EXPECT_EQ(first->Heard, "yes ");
}

}  // namespace qd
