#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

static int sAsked = 0;

static void AskServer() { ++sAsked; }

TEST(WaitForAnswer, OffersToTryAgainIfNoAnswerComes) {
    DialogStage stage;
    auto* waiting = stage.Show("Parts/WaitForAnswer").Get<WaitForAnswer>();
    waiting->m_Seconds = 0.001f;
    waiting->Ask(Call::Make<&AskServer>(nullptr));
    EXPECT_TRUE(waiting->IsWaiting());
    for (int i = 0; i < 3; ++i) TimeManager::Update(), stage.Frames(1);
    waiting->m_Seconds = 1000;
    const SceneObject* again = stage.Find("Again");
    ASSERT_TRUE(again);
    EXPECT_LT(distance(again->Position(), waiting->Object().Position()), 60)
        << "the button must stand in the place of the answer";
    stage.Press("Try again");
    EXPECT_EQ(sAsked, 2);
    EXPECT_TRUE(waiting->IsWaiting());
    waiting->Finish();
    EXPECT_FALSE(stage.Find("Silent") || stage.Find("Turning"));
}

}  // namespace qd
