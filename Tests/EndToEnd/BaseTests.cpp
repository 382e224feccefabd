// The player's base, from the server's world to the page and back.
#include "Game/Doors/Session.h"
#include "Game/Views/BasePage.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Clock.h"
#include "Platform/Net/Network.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

int Number(const char* path) { return Context::Root().GetValueOrElse(path, -1); }

// As the player does it, in the row of that module.
void PressUpgrade(const std::string& id) {
    for (BasePageModuleRow* row : InterfaceRoot::All().front()->Object().GetAllBelow<BasePageModuleRow>())
        if (row->Path().ends_with("." + id)) return row->OnUpgradeClick();
    ADD_FAILURE() << "there is no row for " << id;
}

}  // namespace

TEST(Base, UpgradesAModuleWhileTheGameBeginsAnew) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !InterfaceRoot::All().front()->Object().GetAllBelow<BasePageModuleRow>().empty(); })) << game.Log.Lines();
    const std::string bridge = Context::Root().GetValueOrElse("instances.base.Outpost.Id", "");
    const int ore = Number("instances.base.Ore.cur"), price = Number("instances.base.Outpost.type.upgradesTo.cost.Ore");
    ASSERT_GT(price, 0);
    ASSERT_EQ(Number("instances.base.Outpost.type.level"), 1);

    PressUpgrade(bridge);
    const auto isBusy = [] { return Context::Root().GetValueOrElse("instances.base.Outpost.activeProcess.duration", 0.0f) > 0; };
    ASSERT_TRUE(game.RunUntil(isBusy)) << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([&] { return Number("instances.base.Ore.cur") == ore - price; })) << Number("instances.base.Ore.cur");
    EXPECT_EQ(Context::Root().Process("[buildqueues.build.buildingId]"), bridge);

    doors::Session::ReloadGame("in the middle");
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil(isBusy)) << game.Log.Lines();
    EXPECT_EQ(game.CountInSession("vb 1"), 1u);

    Clock::Manual clock(Clock::UnixMilliseconds());     // the server goes by the date
    auto last = std::chrono::steady_clock::now();
    EXPECT_TRUE(game.RunUntil([&] {
        const auto now = std::chrono::steady_clock::now();
        clock.Advance(std::min(0.05, 50 * std::chrono::duration<double>(now - std::exchange(last, now)).count()));      // the server still answers pings in time
        Network::Run([&] { game.Server->FollowWork(); });      // its own timer runs by the real clock
        return Number("instances.base.Outpost.type.level") == 2;
    }, 30)) << game.Log.Lines();
    EXPECT_FALSE(isBusy());
    EXPECT_EQ(Number("instances.base.Ore.cur"), ore - price);
    EXPECT_EQ(Context::Root().Process("[buildqueues.build.type]"), "none");
}

}  // namespace qd
