#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Tests/Support/DialogStage.h"

namespace qd {

static int EveryFeature(int) { return 1; }

TEST(AllianceDialog, UpdatesItsMembersAndAsksBeforeLeaving) {
    DialogStage stage(1280, 800);
    Config::Inst().USER_ID = "me";
    stage.Fill(
        R"({"hud": {"onlinemembers": 1, "processesToHelp": 0}, "ranks": {"0": {"name": "Leader", "level": 0}, "2": {"name": "Member", "level": 2}}, "instances.alliance": {"allianceId": "7", "requests": 0,
        "1": {"name": "The Wardens", "tag": "WRD", "public": 1}, "info": ">/instances.alliance.1",
        "3": {"name": "Karn", "playerId": "P3", "medals": 5, "culled": 0, "online": 0, "rankLink": ">/ranks.2"},
        "4": {"name": "Mira", "playerId": "me", "medals": 9, "culled": 0, "online": 1, "rankLink": ">/ranks.0"}, "player": ">/instances.alliance.4"}})");
    EXPECT_FALSE(UIManager::Inst().QueueDialog(New<AllianceInitData>()));
    stage.Frames();
    EXPECT_TRUE(InterfaceStage::FindText("Alliances are not available at the moment. Please try again later."));
    stage.Press("OK");
    doors::RootView::FeatureState.SetFunction<&EveryFeature>();
    stage.Open(New<AllianceInitData>());
    const auto place = [](std::string_view name) {
        auto* area = InterfaceStage::FindText(name);
        return area ? -area->WorldRect().Min().y : 0;
    };
    EXPECT_LT(place("Mira"), place("Karn"));
    stage.Fill(
        R"({"instances.alliance.5": {"name": "Oren", "playerId": "P5", "medals": 7, "culled": 0, "online": 1, "rankLink": ">/ranks.2"}})");
    stage.Frames(3);
    EXPECT_LT(place("Oren"), place("Karn"));
    Context::Root().SetItem("instances.alliance.3.medals", 8);
    stage.Frames(3);
    EXPECT_LT(place("Karn"), place("Oren"));
    Context::Root().ClearData("instances.alliance.3");
    stage.Frames(3);
    EXPECT_FALSE(InterfaceStage::FindText("Karn"));
    Context::Root().ClearData("instances.alliance.5");
    stage.Fill(
        R"({"instances.alliance.6": {"name": "Juno", "playerId": "P6", "medals": 7, "culled": 0, "online": 1, "rankLink": ">/ranks.2"}})");
    stage.Frames(3);
    EXPECT_FALSE(InterfaceStage::FindText("Oren"));
    EXPECT_TRUE(InterfaceStage::FindText("Juno"));
    stage.Press("Leave");
    EXPECT_TRUE(InterfaceStage::FindText("Do you want to leave your alliance?"));
    doors::RootView::FeatureState.Clear();
}

}  // namespace qd
