// Tests what the display shows during a battle.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/Clock.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CombatHUD, ShowsWhoIsWinning) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_02");
    ASSERT_TRUE(game.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
        << game.Log.Lines();
    const auto isRead = [&](std::string_view text) {
        const std::string line = fmt::format("\n{}\n", text);
        return game.RunUntil([&] { return ("\n" + GameRun::Texts()).find(line) != std::string::npos; }, 8);
    };
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("%") != std::string::npos; }, 8)) << GameRun::Texts();
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("\n2:") != std::string::npos; }, 8))
        << GameRun::Texts();
    const Ref<CombatController> battle = doors::RootView::Combat();
    ShipVitals::Condition destroyed;
    destroyed.Health = 0;
    for (const auto& ship : battle->Ships())
        if (!ship->IsFriendlySide()) ship->Vitals.Set(destroyed);
    EXPECT_TRUE(isRead("0%")) << GameRun::Texts();

    // A card chooses only its own ship, and shows when that ship is lost.
    const BattleOrders& orders = CombatView::Current()->Orders();
    ASSERT_TRUE(game.RunUntil([&] { return orders.SelectedShips().size() == 3; }, 5));
    game.TapText("All");
    game.TapText("Focus");
    EXPECT_TRUE(isRead("No ship is chosen. Tap one first, or “All”.")) << GameRun::Texts();
    CombatShipController& own = **std::ranges::find_if(
        battle->Ships(), [](const auto& ship) { return ship->Owner.IsPlayerOwnShip; });
    game.TapText(StringUtil::StripHTML(own.Node().Process("[type.name]")));
    EXPECT_TRUE(game.RunUntil(
        [&] { return orders.SelectedShips().size() == 1 && orders.SelectedShips()[0]->ShipController() == &own; }, 3));

    // Some ships have a last weapon that fires when they are nearly destroyed. The display counts down until it fires
    // or the ship is gone.
    comms::CombatEntityState lastWeapon;
    lastWeapon.onHealthWeapon = "WEA_REB_HUL_SPE_07_01";
    lastWeapon.healthWeaponWarmupTime = 4000;
    own.Vitals.UpdateFrom(lastWeapon);
    EXPECT_TRUE(isRead("A sun beam goes off in 4 s")) << GameRun::Texts();
    const auto heard = [] { return AudioEngine::Inst().GetChannelInfo(1) + AudioEngine::Inst().GetChannelInfo(2); };
    EXPECT_TRUE(game.RunUntil([&] { return heard().find("weaponwarmuploop") != std::string::npos; }, 1)) << heard();
    EXPECT_TRUE(isRead("A sun beam goes off in 2 s")) << GameRun::Texts();
    own.Vitals.UpdateFrom(lastWeapon);  // the server repeats it in several states
    game.Wait(0.1f);
    EXPECT_EQ(GameRun::Texts().find("goes off in 4 s"), std::string::npos) << GameRun::Texts();
    game.Picture("battle-last-weapon");
    own.Vitals.Set(destroyed);
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("goes off") == std::string::npos; }, 1))
        << GameRun::Texts();
    EXPECT_TRUE(isRead("Lost")) << GameRun::Texts();
    game.Picture("battle-card-lost");

    // The fleet needs some time to leave. A second tap leaves at once, unless it comes directly after the first one.
    const double tapped = Clock::Seconds();
    game.TapText("Retreat");
    EXPECT_TRUE(isRead("Leave")) << GameRun::Texts();
    game.TapText("Leave");
    EXPECT_TRUE(CombatView::Current() || Clock::Seconds() - tapped > 1);
    game.Wait(1.1);
    if (CombatView::Current()) game.TapText("Leave");
    EXPECT_TRUE(game.RunUntil([] { return !CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
        << game.Log.Lines();
    EXPECT_EQ(GameRun::Texts().find("Focus"), std::string::npos);
    EXPECT_FALSE(Context::Root().Exists("dialog.combathud"));
}

}  // namespace qd
