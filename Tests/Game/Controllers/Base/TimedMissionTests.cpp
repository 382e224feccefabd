#include "Game/Controllers/Base/MissionsController.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <gtest/gtest.h>

namespace qd {

struct TimedMissionTest : BaseTest {
    TimedMissionTest() {
        Define("Missions", {{"tag", "Missions"}});
        Define("DailyMission", {{"tag", "TimedMission"}});
        Context::Root().SetItem("hud.timedMissionDefault.state", "claim");
        Base->OnDailyMission.Add<&Listener::Hear>(mListener.Get());
        Tell("t,17,Missions");
        for (const char* mission : {"MIS_DAY_A", "MIS_DAY_B"}) {
            Set("17", std::string(mission) + ".progress", 0);
            Set("17", std::string(mission) + ".state", "visible");
        }
    }

    void Begin(const std::string& id, const char* mission, int seconds) {
        Tell("t," + id + ",DailyMission");
        Set(id, "mission", mission);
        Set(id, "remaining", seconds);
        EXPECT_EQ(Tell("v," + id + ",tmis"), "taken");
    }

    std::string Told() { return std::exchange(mListener->Said, {}); }

    struct Listener : ZelObject {
        void Hear(std::string_view mission) { (Said += mission) += ";"; }

        std::string Said;
    };

    const Ref<Listener> mListener = New<Listener>();
};

TEST_F(TimedMissionTest, RequestsARewardOnceUntilTheServerAnswers) {
    auto& missions = dynamic_cast<MissionsController&>(*Ref(Base->FindObj("17")));
    TakeOrders();
    for (int i = 0; i < 2; ++i) missions.CollectMission("MIS_DAY_A");
    const std::string orders = TakeOrders();
    EXPECT_EQ(std::ranges::count(orders, '\n'), 1) << orders;
    missions.EndCollecting("MIS_DAY_A");
    missions.CollectMission("MIS_DAY_A");
    EXPECT_EQ(TakeOrders(), orders);
}

TEST_F(TimedMissionTest, AnnouncesARewardOnce) {
    Tell("hs"), Told();
    dynamic_cast<MissionsController&>(*Ref(Base->FindObj("17"))).OnRewardReady.Add<&Listener::Hear>(mListener.Get());
    for (const char* state : {"complete", "claim", "claim"}) Set("17", "MIS_DAY_A.state", state);
    EXPECT_EQ(Told(), "MIS_DAY_A;") << "a state that the server repeats must not be reported again";
    for (const char* state : {"visible", "claim"}) Set("17", "MIS_DAY_A.state", state);
    EXPECT_EQ(Told(), "MIS_DAY_A;") << "the reward of the next day must be reported";
}

TEST_F(TimedMissionTest, EndsAndBeginsAnewOnTheNextDay) {
    Begin("41", "MIS_DAY_A", 300);
    Begin("42", "MIS_DAY_B", 120);
    EXPECT_EQ(Told(), "MIS_DAY_A;MIS_DAY_B;");
    EXPECT_EQ(Shown("[hud.timedMission.timedMission.Id]"), "42") << "the mission that ends first must be shown";
    EXPECT_EQ(Tell("v,17,mis,MIS_DAY_B"), "taken");
    EXPECT_EQ(Told(), ";") << "the end of a mission must be reported without a name, so that its notice disappears";
    Wait(121);
    EXPECT_FALSE(Base->FindObj("42"));
    EXPECT_EQ(Shown("[hud.timedMission.timedMission.Id]"), "41");
    Set("17", "MIS_DAY_B.state", "claim");
    Set("17", "MIS_DAY_B.state", "visible");
    Begin("43", "MIS_DAY_B", 60);
    EXPECT_EQ(Shown("[hud.timedMission.timedMission.Id]"), "43");
    Set("43", "remaining", 0);
    Set("41", "remaining", 0);
    EXPECT_EQ(Shown("[hud.timedMission.state]"), "claim")
        << "the default state must be shown while no mission is running";
}

}  // namespace qd
