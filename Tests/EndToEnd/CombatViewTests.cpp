// A battle of the local world as the player sees it.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/CombatView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CombatView, ShowsABattleAndLeavesNothingBehind) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::RootView::BaseComms()->Command("60", "fight,FLT_02");
    const auto isSeen = [] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); };
    ASSERT_TRUE(game.RunUntil(isSeen)) << game.Log.Lines();
    const CombatView& view = *CombatView::Current();
    EXPECT_EQ(view.AllShips().size(), view.BattleController().Ships().size());

    // Who is lost goes, with all that was around it; the others are where their controllers are.
    const Ref<CombatShipController> lost = view.BattleController().Ships().front();
    const WeakRef<Ship> ship = view.GetShipFromId(lost->ServerIndex());
    ASSERT_TRUE(ship);
    ShipVitals::Condition destroyed;
    destroyed.Health = 0;
    lost->Vitals.Set(destroyed);
    EXPECT_TRUE(ship->IsDead());
    EXPECT_TRUE(game.RunUntil([&] { return !view.GetShipFromId(lost->ServerIndex()); }, 5));
    for (const WeakRef<Ship>& other : view.AllShips()) EXPECT_EQ(other->Pos(), view.Iso().serverToIsoCoords(other->ShipController()->Position()));

    game.TapText("Retreat");
    EXPECT_TRUE(game.RunUntil([] { return doors::RootView::CurrentViewType() == ViewType::Base && !doors::Hud::IsLoadingScreenActive(); })) << game.Log.Lines();
    EXPECT_FALSE(CombatView::Current());
    EXPECT_FALSE(doors::RootView::Combat());
    EXPECT_EQ(game.Log.Lines().find("ERROR] [Ship"), std::string::npos);
}

}  // namespace qd
