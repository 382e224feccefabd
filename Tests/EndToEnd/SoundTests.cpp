// Tests which sounds the running client plays.
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/FittedParts.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/InterfaceSounds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Sound/Mixer.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {

static bool Hears(std::string_view bank) {
    return (AudioEngine::Inst().GetChannelInfo(1) + AudioEngine::Inst().GetChannelInfo(2))
               .find(": " + std::string(bank) + " | ")
        != std::string::npos;
}

TEST(Sound, BaseHasMusicAndButtonsClick) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    Mixer::Shared()->MixWithoutDevice(true);
    EXPECT_TRUE(game.RunUntil([] { return Hears("musicbase") && Hears("ambienceloop"); }))
        << AudioEngine::Inst().GetChannelInfo(1) << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([] {
        return std::ranges::any_of(
            Mixer::Shared()->MixedSamples(), [](float value) { return std::abs(value) > 0.001f; });
    }));

    const auto buttons = InterfaceRoot::All().front()->Object().GetAllInSubtree<UISoundScript>();
    ASSERT_FALSE(buttons.empty());
    buttons.front()->Object().CallByName("OnClick");  // as `Pointer` does
    EXPECT_TRUE(game.RunUntil([&] { return Hears(buttons.front()->ClickBankName); }));

    // The base is attacked, and then the attack ends.
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,-1,c,7\n"); });
    EXPECT_TRUE(game.RunUntil([] { return Hears("musictension"); })) << AudioEngine::Inst().GetChannelInfo(1);
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,-1,ce,7\n"); });
    EXPECT_TRUE(game.RunUntil([] { return Hears("musicbase") && !Hears("musictension"); }))
        << AudioEngine::Inst().GetChannelInfo(1);

    // Work in a building must be heard when it begins or ends.
    const struct {
        const char* Line;
        const char* Bank;
    } ROWS[] = {{"a,33,upgrade,0,500,0\n", "uimoduleupgrade"},
        {"a,33,upgrade,0.5,500,0\na,31,conship,0,500,0\n", "uishipbuild"}, {"a,30,repair,0,1,0\n", "uirepaircomplete"}};

    for (const auto& row : ROWS) {
        game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(row.Line); });
        EXPECT_TRUE(game.RunUntil([&] { return Hears(row.Bank); }, 10))
            << row.Bank << AudioEngine::Inst().GetChannelInfo(2) << game.Log.Lines();
    }

    doors::Views::RequestMetaView(101, nullptr);  // repairs must also be heard while a map is open
    ASSERT_TRUE(game.RunUntil([] { return MetaView::Current() && MetaView::Current()->IsReady(); }));
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("a,30,repairfleet,0,500,0\n"); });
    EXPECT_TRUE(game.RunUntil([&] { return Hears("uirepair"); }, 10)) << AudioEngine::Inst().GetChannelInfo(2);
    EXPECT_EQ(game.Log.Lines().find("Bank not found"), std::string::npos);
}

TEST(Sound, CommanderAtHomeAnswersOnlyOnce) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play("close; tap 000000060; wait 3; tap 000000060; wait 3");
    const std::string heard = steps.TakeHeard();
    const size_t answer = heard.find("vofleetselect");
    EXPECT_NE(answer, heard.npos) << heard;
    EXPECT_EQ(answer, heard.rfind("vofleetselect")) << heard;
}

TEST(Sound, WreckOnTheMapExplodesAfterTheBattle) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play(
        "fast-fleets; bridge 4; close; launch 60; go 101; wait 2; object Scout; wait 1; tap Attack; battle; win; leave");
    ASSERT_TRUE(game.RunUntil([] { return !Hears("shipexplosion"); }, 5))
        << "the explosion in the battle must have ended";
    EXPECT_TRUE(game.RunUntil([] { return Hears("shipexplosion"); }, 12)) << steps.TakeHeard();
}

TEST(Sound, ShotsAreHeardWhenFiredFlyingAndHitting) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play("fight FLT_02; battle; tough-ships; wait 15");
    const std::string heard = steps.TakeHeard();
    for (const char* sound : {"weaponfire", "weaponfly", "weaponhit"})
        EXPECT_NE(heard.find(sound), heard.npos) << heard;
}

TEST(Sound, NextMerchantGreetsAtOnce) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play("bridge 3; wait 1; close; link launch=itemmarket&category=scrap");
    ASSERT_TRUE(game.RunUntil([] { return Hears("vohadrin"); }));
    OpenDialog<ItemMarketInitData>("time");
    EXPECT_TRUE(game.RunUntil([] { return Hears("vosybil"); }, 3)) << steps.TakeHeard();
}

TEST(Sound, UpgradeOfAShipInAFleetIsHeard) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play(
        "mission MIS_NAV_TEC_13; set-all TOK_HUL 3; close; tap Fleets; wait 1; tap Pike; wait 1; tap Details; wait 1;"
        "tap Hull versions; wait 1; tap Mark/Upgrade; wait 2; choose ShipUpgradeDialog/Buttons/Upgrade: Upgrade; wait 1");
    const std::string heard = steps.TakeHeard();
    EXPECT_NE(heard.find("uishipupgrade"), heard.npos) << heard;
}

TEST(Sound, EventMusicContinuesBehindItsPrizes) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play("bridge 4; hunt 600; wait 2; tap Thornback hunt; wait 3");
    ASSERT_TRUE(game.RunUntil([] { return Hears("musicevent"); })) << steps.TakeHeard();
    steps.Play("tap Quiet/Picture; wait 4");  // shows what can be won
    EXPECT_TRUE(Hears("musicevent"));
    steps.Play("close");
    EXPECT_TRUE(game.RunUntil([] { return Hears("musicbase") && !Hears("musicevent"); })) << steps.TakeHeard();
}

TEST(Sound, SquadronsAreHeardUntilTheyReturn) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play("armada; fight FLT_02; battle; tough-ships");
    const auto isOneOut = [] {
        return std::ranges::any_of(CombatView::Current()->BattleController().Ships(), [](const auto& ship) {
            return std::ranges::any_of(ship->Fitted()->Strikers(),
                [](const auto& craft) { return craft && !craft->IsOnCarrier() && !craft->IsLanding(); });
        });
    };
    const auto isHeard = [] { return Hears("squadronlaunch") || Hears("squadronreturn"); };
    ASSERT_TRUE(game.RunUntil([&] { return isOneOut() && isHeard(); })) << steps.TakeHeard();
    ASSERT_TRUE(game.RunUntil([&] { return !isOneOut(); }, 60));
    EXPECT_TRUE(game.RunUntil([&] { return !isHeard(); }, 1)) << steps.TakeHeard();
}

TEST(Sound, CallingAFleetBackEndsTheBattleMusic) {
    GameRun game;
    PlayedSteps steps(game);
    steps.Play("launch 60; go 101; wait 3; object Scout; wait 1; tap Attack; wait 2");
    EXPECT_TRUE(game.RunUntil([] { return Hears("musictension"); })) << steps.TakeHeard();
    steps.Play("object Vanguard; wait 1; tap Call back");
    EXPECT_TRUE(game.RunUntil([] { return Hears("musicplanet") && !Hears("musictension"); }, 10)) << steps.TakeHeard();
}

}  // namespace qd
