#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/UIControllers/Alliance/SearchList.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/DialogStage.h"
#include <random>

namespace qd {
namespace {

// For tests of the search for alliances. The test takes the place of the server, which knows alliances with the tags
// A0, A1 and so on.
struct SearchStage {
    SearchStage() {
        Alliance->Init();
        Stage.Show("UIAssets/Alliance/JoinPage");
        List = Stage.Stage.Root->GetInSubtree<AllianceSearchList>();
        Rows = Stage.Stage.Root->GetInSubtree<DynamicZelTableComponent>(Inactive::INCLUDE);
    }
    ~SearchStage() {
        Alliance->Dispose();
        Base->Dispose();
        Provider->Dispose();
    }

    void Wait(double seconds) {
        constexpr double FRAME = 0.1;
        for (; seconds > 0; seconds -= FRAME) {
            Stage.Stage.Time.Advance(FRAME);
            TimeManager::Update();
            Scheduler::Inst().Update();
            Stage.Frames(1);
        }
    }

    std::string TakeQuestion() {
        constexpr std::string_view BEGINNING = "Looks for ";
        const std::string lines = Stage.Log.Lines();
        Stage.Log.Clear();
        const size_t at = lines.rfind(BEGINNING);
        return at == lines.npos ? ""
                                : lines.substr(at + BEGINNING.size(), lines.find('\n', at) - at - BEGINNING.size());
    }

    // Answers a request such as "N200-100-TEXT", which asks for 100 names from the 200th on.
    void Answer(const std::string& question) const {
        const std::vector<std::string_view> words = Split(std::string_view(question).substr(1), '-');
        int first = 0, count = 0;
        ASSERT_TRUE(FromText(words[0], first) && FromText(words[1], count)) << question;
        std::string rows;
        for (int i = first; i < std::min({first + count, first + MostRows, Total}); ++i)
            rows += fmt::format("{}{}|Alliance|A{}|1|4|900|{}|en_US", rows.empty() ? "" : ":", 1000 + i, i, i + 1);
        Provider->OnPelorixMessage.Raise(
            fmt::format("alli client results_name {}:{}:{}:[{}]", question, first, Total, rows));
    }

    // Runs frames until the list has no more requests. Lost requests are repeated, by the list or by the player.
    void ComeToRest() {
        constexpr int FRAMES_AT_REST = 8;
        for (int frames = 0; frames < FRAMES_AT_REST; ++frames) {
            Stage.Frames(1);
            const std::string question = TakeQuestion();
            if (question.empty()) continue;
            frames = 0, ++Asked;
            if (static_cast<int>(Random() % 100) >= LostPercent) {
                Answer(question);
                continue;
            }
            Wait(AllianceSearchRequestManager::Query::SECONDS + 1);
            if (DialogStage::Find("Wait/Again")) Stage.Press("Wait/Again");
        }
    }

    std::string Shown() const {
        std::string tags;
        for (const Ref<DynamicZelTableItem>& row : Rows->GetAllVisualItems())
            if (const auto* tag = row->Object().GetInSubtree<Label>()) (tags += tag->Text()) += ' ';
        return tags;
    }
    std::string Expected() const {
        std::string tags;
        for (const Ref<DynamicZelTableItem>& row : Rows->GetAllVisualItems()) tags += fmt::format("A{} ", row->Id());
        return tags;
    }

    DialogStage Stage{1280, 800};
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<BaseController> Base = New<BaseController>(New<BaseGatewayConnection>(*Provider));
    const Ref<PelorixGatewayConnection> Comms = New<PelorixGatewayConnection>(*Provider);
    const Ref<AllianceController> Alliance = New<AllianceController>();
    AllianceSearchList* List = nullptr;
    DynamicZelTableComponent* Rows = nullptr;
    std::mt19937 Random{7};
    int Total = 0, MostRows = 100, LostPercent = 0, Asked = 0;
};

}  // namespace

// Tests any number of alliances, with incomplete and lost answers. In the end, each row must show the right alliance,
// and there may be no unnecessary requests.
TEST(AllianceSearch, EachRowShowsTheRightAlliance) {
    constexpr int TOTALS[] = {0, 1, 99, 100, 101, 261}, PART = 100, TOO_MANY = 200, JUMPS = 3;
    SearchStage stage;
    for (int round = 0; round < 25; ++round) {
        stage.Total = round % 2 ? TOTALS[stage.Random() % std::size(TOTALS)] : static_cast<int>(stage.Random() % 400);
        stage.MostRows = 1 + static_cast<int>(stage.Random() % 101);
        stage.LostPercent = round % 3 ? 0 : 20;
        stage.Asked = 0;
        SCOPED_TRACE(fmt::format("{} alliances, {} rows at once", stage.Total, stage.MostRows));
        stage.List->Search({.By = AllianceSearch::Filter::NAME, .Text = "a" + ToText(round)});
        stage.ComeToRest();
        ASSERT_EQ(stage.Rows->GetNumItems(), stage.Total);
        EXPECT_EQ(DialogStage::Find("Refine") != nullptr, stage.Total >= TOO_MANY);
        for (int jump = 0; jump < JUMPS && stage.Total > 0; ++jump) {
            ASSERT_EQ(stage.Shown(), stage.Expected());
            stage.Rows->SetScrollPosition(static_cast<float>(stage.Random() % 101) / 100);
            stage.Stage.Frames(1);
            stage.Rows->GetScrollView()->OnStopped.Raise();
            stage.ComeToRest();
        }
        if (stage.LostPercent > 0) continue;
        EXPECT_LE(stage.Asked, (JUMPS + 1) * (PART / stage.MostRows + 2));
    }
}

}  // namespace qd
