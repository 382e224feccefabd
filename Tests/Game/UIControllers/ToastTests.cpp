#include "Game/UIControllers/Toasts/ToastDialog.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

struct ToastTest : testing::Test, DialogStage {
    ToastTest() : DialogStage(1280, 800) {
        UIManager::Inst().QueueSimpleToast({.Tag = "LEVEL UP", .ToastAnimation = "UIAssets/Templates/Toasts/ToastAnimations/LevelUpToast", .DisplayTime = 3});
        Wait(1.2);                                      // the manager keeps a second between two
    }
    void Wait(double seconds) {
        for (; seconds > 0; seconds -= 0.05) {
            Stage.Time.Advance(0.05);
            TimeManager::Update();
            Scheduler::Inst().Update();
            DataManager::Inst().Update();
            Workers::Finish();
            Stage.Frame(0);
        }
    }
    bool IsSeen() {
        const auto* toast = Stage.Root->GetBelow<ToastDialog>();
        return toast && !toast->Object().IsGoing() && toast->Object().Get<Widget>()->Alpha() > 0.9f;
    }
};

TEST_F(ToastTest, IsSeenForItsTime) {
    EXPECT_FALSE(IsSeen());
    Wait(0.6);
    EXPECT_TRUE(IsSeen());
    Wait(2.5);
    EXPECT_TRUE(IsSeen());
    Wait(1.2);
    EXPECT_FALSE(Stage.Root->GetBelow<ToastDialog>());
    EXPECT_FALSE(UIManager::Inst().CurrentToast());
}
TEST_F(ToastTest, EndsByATapOnceItWasSeen) {
    const auto tap = [&] { Stage.Tap(Vector2(Stage.Root->GetBelow<ToastDialog>()->Object().Position())); };
    Wait(0.6);
    tap();
    Wait(0.1);
    EXPECT_TRUE(IsSeen()) << "it has just come";
    Wait(0.5);
    tap();
    Wait(0.8);
    EXPECT_FALSE(Stage.Root->GetBelow<ToastDialog>());
}

}  // namespace
}  // namespace qd
