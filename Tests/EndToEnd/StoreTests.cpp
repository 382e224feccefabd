// The store, by a hand in the real game, against the real server.
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/GameData/Context.h"
#include "LocalServer/Social/Community.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

struct StoreRun : testing::Test {
    void SetUp() override { ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines(); }

    // The next visit, of a player whose bridge has that level.
    void ComeAgain(int bridge, bool hasGifts) {
        Game.Server->Change([&](server::Rules& rules, server::World& world) {
            rules.HasNeighbours = hasGifts;
            world.Players().front()->Base.Find(30)->Type = "MOD_REB_POP_0" + std::to_string(bridge);
        });
        Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
        Game.RunUntil([] { return doors::Hud::IsLoadingScreenActive(); }, 5);
        ASSERT_TRUE(Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    }

    static int Amount(const std::string& resource) {
        return Context::Root().GetValueOrElse("instances.base." + resource + ".cur", 0);
    }

    GameRun Game;
};

}  // namespace

TEST_F(StoreRun, SellsCoinsAndTimeAndACrateThatOpens) {
    ComeAgain(2, false);
    const int coins = Amount("Coins"), ore = Amount("Ore");
    Game.TapPart("MoreCoins");
    Game.TapText("Free: play money");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Coins") == coins + 30; })) << Game.Log.Lines();
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::FindText("Found in a coat"); })) << "it closes by itself";
    Game.RunUntil([] { return false; }, 1);  // against double taps the button rests for a second

    Game.TapPart("MoreCoins");
    Game.TapText("Odd minutes");
    Game.TapPart("Details/Pay");
    Game.TapPart("Buttons/Confirm");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Coins") == coins + 28; })) << Game.Log.Lines();

    Game.TapText("Pell Hadrin");
    Game.TapPart("Details/Buy");
    EXPECT_TRUE(Game.RunUntil([&] { return Amount("Ore") == ore - 1500; })) << Game.Log.Lines();
    Game.TapText("Tap to open");  // it shows itself
    Game.TapPart("Claim");
    EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Sold out. More next week."); }))
        << GameRun::Texts();
}

TEST_F(StoreRun, ClosesWhenTheBaseIsAttacked) {
    Game.RunUntil([] { return false; }, 2);  // the display has come to rest
    Game.TapPart("MoreCoins");
    Game.TapText("Resources");
    Game.Raid(GameRun::Lasts::AS_USUAL);
    EXPECT_TRUE(Game.RunUntil([] { return !InterfaceStage::FindText("Odd minutes"); })) << GameRun::Texts();
}

TEST_F(StoreRun, GivesAGiftOnTheNextVisit) {
    ComeAgain(1, true);
    Game.TapText("Take");
    EXPECT_TRUE(Game.RunUntil([&] {
        int taken = 0;
        Game.Server->Change(
            [&](server::Rules&, server::World& world) { taken = world.Players().front()->Social.Gifts.Taken; });
        return taken == 1;
    })) << Game.Log.Lines();
}

}  // namespace qd
