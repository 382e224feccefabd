#include "Game/Controllers/Base/RateGameController.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {
namespace {

struct RateGameTest : BaseTest {
    struct Listener : ZelObject {
        void Hear(std::string_view code) { (Codes += code) += ' '; }

        std::string Codes;
    };

    const Ref<Listener> Hears = New<Listener>();
    RateGameController& Tracker = Make<RateGameController>("7", "RateGameTracker", "RateGameTracker");
};

TEST_F(RateGameTest, AsksForARatingOnlyOnce) {
    EXPECT_EQ(Tell("v,7,rgp,0,UNHEARD"), "taken");  // nothing listens to the event yet, so this one has no effect
    Tracker.OnTriggerRateGame.Add<&Listener::Hear>(Hears.Get());
    Tell("v,7,rgp,3,AGAIN");
    Tell("v,7,rgp,30,AGAIN");  // replaces the last one with the same name
    Tell("v,7,rgp,10,SOON");
    Tell("v,7,rgp,20,LATE");
    EXPECT_EQ(Tell("v,7,rgp,soon,BAD"), "bad");
    Wait(5);
    EXPECT_EQ(Hears->Codes, "");
    Wait(6);
    Wait(60);
    EXPECT_EQ(Hears->Codes, "SOON ");
    Tell("v,7,rgp,0,MORE");
    EXPECT_EQ(Hears->Codes, "SOON ");
    TakeOrders();
    Tracker.MarkEventRead("SOON");
    Tracker.MarkComplete();
    EXPECT_EQ(TakeOrders(), "c 7 r,SOON\nc 7 c\n");
}

}  // namespace
}  // namespace qd
