// A player who only presses "Go" and highlighted buttons must complete each mission, in any state of the buildings and
// fleets.
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/EndToEnd/Steps/MonkeyPlayer.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct MissionCase {
    const char *State, *Mission, *Begin;
    float Fleets, Buildings;  // health, from 0 to 1
    size_t Missions = 1;      // how many missions must be complete at the end

    static std::string NameOf(const testing::TestParamInfo<MissionCase>& info) {
        std::string name = info.param.State;
        std::erase(name, ',');
        std::ranges::replace(name, ' ', '_');
        return name;
    }
};

constexpr MissionCase MISSION_CASES[] = {
    {"all fleets are in ruins", "MIS_NAV_BAT_02", "", 0, 1},
    {"one fleet can go, and is too weak", "MIS_NAV_BAT_02", "", 0.2f, 1},
    {"ruins wait in space", "MIS_NAV_BAT_02", "launch 60; wait 2; fast-fleets; ship-health 0.2", 1, 1},
    {"too little ore, and full mines", "MIS_CON_UPG_05", "set Ore 20", 1, 1},
    {"too little ore, and empty mines", "MIS_CON_UPG_05", "set Ore 5; building 34; button Bank; set Ore 120", 1, 1},
    {"a price that takes half an hour to dig", "MIS_CON_UPG_10", "set Ore 20", 1, 1, 5},
    {"turrets without guns", "MIS_CON_DEF_05", "", 1, 1},
    {"a raid has left ruins", "MIS_CON_UPG_02", "", 1, 0.3f},
    {"the yard builds something else", "MIS_CON_UPG_01", "tap Build; tap Buttons/First", 1, 1},
};

struct MissionGuidance : testing::TestWithParam<MissionCase> {};

TEST_P(MissionGuidance, HighlightedButtonsLeadThroughTheMissions) {
    constexpr double MINUTES = 10;  // enough to lose a battle and try again
    const MissionCase& row = GetParam();
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    steps.Play(fmt::format("mission {}; close", row.Mission));
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        for (server::BaseObject& object : base.Base.Objects) {
            const server::ItemType* type = object.DraftOf ? nullptr : base.Known.Find(object.Type);
            if (type && type->Tag == "Hull") base.Set(object, "health", row.Fleets);
            if (type && type->IsModule()) base.Set(object, "health", row.Buildings);
        }
        for (server::BaseObject& object : base.Base.Objects)
            if (object.Type == "Fleet") server::TellFleet(base, object);
    });
    steps.Play("reload; close; wait 1");
    if (*row.Begin) steps.Play(row.Begin);
    steps.Play("close; wait 1");
    ASSERT_FALSE(HasFailure());
    const auto monkey = New<MonkeyPlayer>(game, 1);
    monkey->IsLed = true;
    monkey->EnoughMissions = row.Missions;
    monkey->Play(MINUTES);
    EXPECT_GE(monkey->MissionsDone().size(), row.Missions) << game.Log.Lines();
}

INSTANTIATE_TEST_SUITE_P(States, MissionGuidance, testing::ValuesIn(MISSION_CASES), MissionCase::NameOf);

// While the player saves up for a mission, the display shows another one. The menu's large button must be for the
// mission that is shown.
TEST(ShownMission, IsOfferedFirstInTheMenuOfItsBuilding) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    const auto look = [](const char* button) { return InterfaceStage::Find(button)->Get<Sprite>()->Name(); };
    steps.Play(
        "mission MIS_CON_UPG_10; close; set Ore 20; still Build two turrets.; tap MissionsShown/Flag;"
        "reads Upgrade your bridge to level 3.; tap Show me; wait 2");
    EXPECT_EQ(look("Upgrade/Round"), "round.first");
    steps.Play("key 27; wait 1; building 30; wait 1");
    EXPECT_EQ(look("Construct/Round"), "round.first")
        << "a menu that the player opens must highlight the mission on the display";
    steps.Play(
        "mission MIS_CON_LAB_02; close; set Ore 20; wait 2; tap MissionsShown/Flag; wait 1; tap Six barrels;"
        "wait 1; tap Show me; wait 2; tap Research; reads Six barrels that never cool down.");
}

TEST(MissionNeed, LeadsToAShipWithoutAFleet) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_NAV_FLD_01; close; wait 1; set-all HullA 1; close; wait 2; "
        "tap MissionsShown/Flag; wait 2; tap Ore from the diggers; wait 1; tap Show me; wait 3; "
        "tap Add to fleet; reads Launch fleet");
}

TEST(MissionNeed, LeadsToUnopenedBoxes) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_CON_UPG_13; close; wait 1; set Ore 5; grant BOX_MISS_01 2; close; wait 2; "
        "reads You can't afford this yet. Open your boxes first.; tap MissionsShown/Mission; wait 2; tap Supply box; tap Open");
}

TEST(MissionNeed, LeadsToTheTurretThatIsNotUpgradedYet) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_CON_DEF_06; close; finish; wait 1; tap MissionsShown/Flag; wait 2; tap Hale will bring cruisers; wait 1; "
        "tap Show me; wait 3; button Upgrade; wait 2; tap Buttons/First; wait 1; finish; wait 3; close; "
        "tap MissionsShown/Flag; wait 2; tap Hale will bring cruisers; wait 1; tap Show me; wait 3; button Upgrade");
}

TEST(MissionNeed, AnotherMissionIsShownWhileTheEnemyIsGone) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_NAV_BAT_04; close; wait 1; unanswered ftb; tap MissionsShown/Flag; wait 2; tap Take our ore back; "
        "wait 1; reads Vanguard needs one more ship.; tap Show me; wait 3; tap Add to fleet; wait 1; close; "
        "wait 1; reads Beat five toll crews near the planet.; tap MissionsShown/Mission; tap OK; "
        "lacks Beat five toll crews near the planet.");
}

TEST(MissionNeed, AMissionWithoutEnemyIsNotShownEvenIfNothingCanBePaid) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_NAV_BAT_04; close; finish; wait 1; tap Collect; wait 2; close; wait 1; tap Collect; wait 2; close; "
        "set Ore 0; set Rads 0; close; unanswered ftb; tap MissionsShown/Flag; wait 2; tap Take our ore back; wait 1; "
        "tap Show me; wait 3; tap Add to fleet; wait 1; close; tap No, thanks; "
        "still Beat five toll crews near the planet.; tap MissionsShown/Mission; tap OK; "
        "lacks Beat five toll crews near the planet.");
}

TEST(MissionNeed, AnotherMissionIsShownWhileTheWorkshopLacksItems) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_CON_WOR_02; close; finish; wait 1; tap Workshop; wait 2; tap Hardened plate; tap Buttons/First; "
        "wait 1; finish; wait 1; tap Buttons/First; wait 1; finish; wait 1; tap Buttons/First; wait 1; finish; close; "
        "tap MissionsShown/Flag; wait 1; tap A frame from scrap; wait 1; tap Show me; wait 2; close; "
        "lacks Make a hull frame from scrap");
}

TEST(MissionNeed, RepairMessageEndsWithTheRepair) {
    GameRun game({}, {}, GameRun::Who::BEGINNER);
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "mission MIS_NAV_BAT_02; close; ship-health 0.2; close; wait 1; tap Vanguard; wait 1; tap Repair; "
        "wait 1; tap Long Night; reads Another fleet is being repaired.; finish; "
        "lacks Another fleet is being repaired.");
}

}  // namespace
}  // namespace qd
