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
    EXPECT_EQ(Told(), "MIS_DAY_A;") << "servers repeat what holds";
    for (const char* state : {"visible", "claim"}) Set("17", "MIS_DAY_A.state", state);
    EXPECT_EQ(Told(), "MIS_DAY_A;") << "on the next day";
}

TEST_F(TimedMissionTest, EndsAndBeginsAnewOnTheNextDay) {
    Begin("41", "MIS_DAY_A", 300);
    Begin("42", "MIS_DAY_B", 120);
    EXPECT_EQ(Told(), "MIS_DAY_A;MIS_DAY_B;");
    EXPECT_EQ(Shown("[hud.timedMission.timedMission.Id]"), "42") << "the one that ends first";
    EXPECT_EQ(Tell("v,17,mis,MIS_DAY_B"), "taken");
    EXPECT_EQ(Told(), ";") << "it is done: no notice leads there any more";
    Wait(121);
    EXPECT_FALSE(Base->FindObj("42"));
    EXPECT_EQ(Shown("[hud.timedMission.timedMission.Id]"), "41");
    Set("17", "MIS_DAY_B.state", "claim");
    Set("17", "MIS_DAY_B.state", "visible");
    Begin("43", "MIS_DAY_B", 60);
    EXPECT_EQ(Shown("[hud.timedMission.timedMission.Id]"), "43");
    Set("43", "remaining", 0);
    Set("41", "remaining", 0);
    EXPECT_EQ(Shown("[hud.timedMission.state]"), "claim") << "none runs";
}

}  // namespace qd
