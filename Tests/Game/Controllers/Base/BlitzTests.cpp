#include "Game/Controllers/Base/BlitzController.h"
#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include "Tests/Support/DialogRequests.h"

namespace qd {

struct BlitzTest : BaseTest {
    BlitzTest() {
        Base->Register<BlitzController>("Blitz");
        Define("Blitz1", {{"tag", "Blitz"}});
        Tell("t,7,Blitz1");
    }

    Ref<BlitzController> Blitz() const { return Base->FindObj<BlitzController>("7"); }
};

TEST_F(BlitzTest, SellsInstantVictoriesUntilTheServerEndsIt) {
    Set("7", "duration", 300);
    Set("7", "remaining", 120);
    const Ref<BlitzController> blitz = Blitz();
    EXPECT_EQ(Shown("[instances.base.7.timer.rem]"), "120");
    Wait(20);
    EXPECT_NEAR(blitz->RemainingTime(), 100, 1);
    EXPECT_TRUE(blitz->OnBuy(true));
    EXPECT_EQ(TakeOrders(), "c 7 buy,1\n");
    Set("7", "blitzed.count", 1);
    Set("7", "blitzed.item.0.name", std::string("Ore"));
    // the next victory brings nothing, so the last one's loot must disappear
    Set("7", "blitzed.count", 0);
    EXPECT_FALSE(Context::Root().Exists("instances.base.7.blitzed.item"));
    Set("7", "remaining", 0);
    EXPECT_TRUE(blitz->IsDisposed());
    EXPECT_FALSE(blitz->OnBuy(false));
    blitz->OnClose();
    EXPECT_EQ(TakeOrders(), "") << "an offer that has ended must not send anything";
}

static Ref<Call> sWaiting;

static void LetWait(ScheduledDialog dialog) { sWaiting = dialog.Open; }

TEST_F(BlitzTest, DialogWaitsUntilItMayOpenAndNeverOpensTooLate) {
    doors::DialogScheduler::Schedule.SetFunction<&LetWait>();
    const DialogRequests<InstantVictoryInitData> dialogs;
    Set("7", "remaining", 20);
    ASSERT_TRUE(sWaiting);
    EXPECT_TRUE(dialogs.Asked().empty()) << "the dialog must not open while the player may be busy";
    sWaiting->Process();
    EXPECT_EQ(dialogs.Asked().size(), 1u);
    Wait(30);
    sWaiting->Process();
    EXPECT_EQ(dialogs.Asked().size(), 1u) << "the dialog must not open after the offer has ended";
    sWaiting = nullptr;
    doors::DialogScheduler::Schedule.Clear();
}

static int sTold;

static void CountTold() { ++sTold; }

TEST_F(BlitzTest, ReportsTheResultOfAPurchaseInItsLastSecond) {
    sTold = 0;
    for (const bool isAnswered : {true, false}) {
        Set("7", "remaining", 2);
        const Ref<BlitzController> blitz = Blitz();
        EXPECT_TRUE(blitz->OnBuy(false));
        blitz->TellLateResult(Call::Make<&CountTold>(nullptr));
        blitz->OnClose();
        Wait(5);
        EXPECT_FALSE(blitz->IsDisposed()) << "the offer must stay until the purchase is answered";
        if (isAnswered) Set("7", "hits", 1);
        else Wait(20);
        doors::RootView::OnBaseChanged.Raise();
        EXPECT_EQ(sTold, 1);
        EXPECT_TRUE(blitz->IsDisposed()) << isAnswered;
        Tell("t,7,Blitz1");
    }
}

TEST_F(BlitzTest, EndsWhenThePlayerClosesIt) {
    Set("7", "remaining", 120);
    const Ref<BlitzController> blitz = Blitz();
    EXPECT_EQ(Shown("[instances.base.7.timer.duration]"), "300")
        << "the default duration must be used if the server sends none";
    blitz->OnClose();
    EXPECT_EQ(TakeOrders(), "c 7 exit\n");
    EXPECT_TRUE(blitz->IsDisposed());
}

}  // namespace qd
