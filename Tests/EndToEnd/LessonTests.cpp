#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/InputLock.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

// Somebody plays for the first time, and is led.
struct LessonRun : testing::Test {
    LessonRun() : Game([](server::Rules& rules, server::World&) { rules.HasLessons = true; }, {}, GameRun::Who::BEGINNER) {}
    void SetUp() override { ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines(); }
    bool Says(std::string_view words) {
        return Game.RunUntil([&] { return GameRun::Texts().find(words) != std::string::npos; }, 20);
    }
    bool IsSilent() {
        return Game.RunUntil([] { return !ScriptManager::Inst().HasRunningScript() && !InterfaceStage::Find("Conversation(Clone)") && !InterfaceStage::Find("TutorialArrow(Clone)"); }, 20);
    }
    // The player can do all that they could before.
    void ExpectFree() {
        EXPECT_TRUE(IsSilent()) << Game.Log.Lines();
        const SceneObject* build = InterfaceStage::Find("Store");
        ASSERT_TRUE(build && UIManager::Inst().UIRoot()->IsActiveInHierarchy());
        EXPECT_TRUE(InputLock::Allows(*build));
        EXPECT_FALSE(doors::Hud::IsLoadingScreenActive());
    }
    void Continue() { Game.RunFrames(30), Game.Tap({300, 300}); }
    GameRun Game;
};

constexpr std::string_view HELLO = "There you are.", MINE = "That mine has been full", BUILD = "One mine, one lamp.";

TEST_F(LessonRun, LeadsANewPlayerToTheirFirstBuilding) {
    ASSERT_TRUE(Says(HELLO)) << Game.Log.Lines();
    ASSERT_TRUE(Says("Tap to continue"));
    Continue();
    ASSERT_TRUE(Says(MINE)) << Game.Log.Lines();
    Game.RunFrames(30);
    Game.TapBuilding("34");
    Game.RunFrames(60);
    ASSERT_TRUE(ScriptIDRegistry::Inst().GetObject("contextMenu.Bank"));
    Game.Tap(GameRun::PixelOf(*ScriptIDRegistry::Inst().GetObject("contextMenu.Bank")));
    ASSERT_TRUE(Says(BUILD)) << Game.Log.Lines();
    Game.TapPart("Store");
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::Find("ChosenCard(Clone)/Buttons/First") != nullptr; })) << "a lesson never stands in the way";
    Game.RunFrames(60);
    Game.TapPart("ChosenCard(Clone)/Buttons/First");
    ExpectFree();
}

// Whatever ends a lesson, at whatever step: it is taken up again where it was, and nothing stays locked.
TEST_F(LessonRun, IsTakenUpAgainAndCanBeSkipped) {
    for (const std::string_view step : {HELLO, MINE}) {
        ASSERT_TRUE(Says(step)) << Game.Log.Lines();
        doors::Session::ReloadGame("test");
        ASSERT_EQ(Game.Run(), "live");
        ASSERT_TRUE(Says(HELLO)) << "after a new start";
        Game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
        ASSERT_TRUE(Game.RunUntil([] { return qd::Game::Inst()->IsDisconnecting(); }));
        EXPECT_EQ(Game.Run(), "dc") << "the connection was lost";
        EXPECT_FALSE(ScriptManager::Inst().HasRunningScript() || InputLock::LockUIInput);
        Game.Press("ok");
        ASSERT_EQ(Game.Run(), "live");
        ASSERT_TRUE(Says(HELLO)) << Game.Log.Lines();
        ASSERT_TRUE(Says("Tap to continue"));
        Continue();
    }
    ASSERT_TRUE(Says(MINE));
    Game.TapPart("SkipTutorialButton(Clone)");
    ASSERT_TRUE(Says(BUILD)) << "the next one";
    Game.RunFrames(60);
    Game.TapPart("SkipTutorialButton(Clone)");
    ExpectFree();
}

}  // namespace
}  // namespace qd
