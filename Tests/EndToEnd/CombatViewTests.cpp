// A battle of the local world as the player sees it.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Net/Network.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CombatView, ShowsABattleAndLeavesNothingBehind) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_02");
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
    for (const WeakRef<Ship>& other : view.AllShips())
        EXPECT_LT(
            distance(other->Pos() - other->Aside(), view.Iso().serverToIsoCoords(other->ShipController()->Position())),
            0.1f);

    doors::Views::LeaveBattle();
    EXPECT_TRUE(game.RunUntil([] {
        return doors::RootView::CurrentViewType() == ViewType::Base && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
    EXPECT_FALSE(CombatView::Current());
    EXPECT_FALSE(doors::RootView::Combat());
    EXPECT_EQ(game.Log.Lines().find("ERROR] [Ship"), std::string::npos);
}

// Each gesture is seen at once, and reaches those ships alone that are chosen.
TEST(CombatView, FingersGiveOrders) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_NO_FATAL_FAILURE(game.Fight("FLT_02"));
    const CombatView& view = *CombatView::Current();
    std::vector<Ship*> own, enemies;
    for (const WeakRef<Ship>& ship : view.AllShips())
        (ship->EntityType() == CombatEntityType::Player ? own : enemies).push_back(ship.Get());
    ASSERT_EQ(own.size(), 3u);
    EXPECT_TRUE(view.Orders().AreAllShipsSelected());
    const auto pixelOf = [&](const Vector2& place) { return Vector2(view.GameCamera().WorldToScreen({place, 0})); };
    using What = battle::Order::What;
    const auto hasOrder = [&](const Ship& ship, What order) {
        return game.RunUntil([&] {
            bool isSo = false;
            Network::Run([&] {
                const server::RunningBattle* running = game.Server->GetBattles().Find(
                    view.BattleController().BattleId());
                const battle::Ship* found = running->Fight.Find(static_cast<int>(ship.ShipController()->ServerIndex()));
                isSo = found && found->Ordered.Does == order;
            });
            return isSo;
        });
    };
    const auto tap = [&](const Ship& ship) { game.TapAtRest([&] { return std::optional(pixelOf(ship.Pos())); }); };

    tap(*own[0]);
    EXPECT_TRUE(game.RunUntil([&] { return view.Orders().SelectedShips().size() == 1; }));
    EXPECT_TRUE(view.Orders().IsShipSelected(*own[0]));
    tap(*enemies[0]);
    EXPECT_TRUE(game.RunUntil(
        [&] { return own[0]->Course().Target() == static_cast<int>(enemies[0]->ShipController()->ServerIndex()); }));
    EXPECT_TRUE(hasOrder(*own[0], What::ATTACK));
    EXPECT_TRUE(hasOrder(*own[1], What::NONE));

    const Vector2 goal = own[1]->Pos() + Vector2(220, 0);
    game.Drag(pixelOf(own[1]->Pos()), pixelOf(goal));
    ASSERT_TRUE(game.RunUntil([&] { return own[1]->Course().Goal().has_value(); }));
    EXPECT_LT(distance(*own[1]->Course().Goal(), goal), 60);
    EXPECT_TRUE(hasOrder(*own[1], What::MOVE));
    EXPECT_TRUE(hasOrder(*own[0], What::ATTACK));
    EXPECT_TRUE(hasOrder(*own[2], What::NONE));
}

}  // namespace qd
