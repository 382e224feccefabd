// Tests how the game shows a battle of the local server.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BaseWalls.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputMap.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"
#include "Lib/Engine/Graphics/Fx/FxParams.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/Renderer.h"
#include "Platform/Input/Input.h"
#include "Platform/Net/Network.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/InterfaceStage.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <numbers>
#include <set>

namespace qd {

TEST(CombatView, ShowsABattleAndRemovesItAfterwards) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,FLT_02");
    const auto isSeen = [] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); };
    ASSERT_TRUE(game.RunUntil(isSeen)) << game.Log.Lines();
    const CombatView& view = *CombatView::Current();
    EXPECT_EQ(view.AllShips().size(), view.BattleController().Ships().size());

    // A lost ship disappears with all of its effects. All others are where their controllers say.
    const Ref<CombatShipController> lost = view.BattleController().Ships().front();
    const WeakRef<Ship> ship = view.GetShipFromId(lost->ServerIndex());
    ASSERT_TRUE(ship);
    ShipVitals::Condition destroyed;
    destroyed.Health = 0;
    lost->Vitals.Set(destroyed);
    EXPECT_TRUE(ship->IsDead());
    EXPECT_TRUE(game.RunUntil([&] { return !view.GetShipFromId(lost->ServerIndex()); }, 5));
    for (const WeakRef<Ship>& other : view.AllShips())
        EXPECT_LT(distance(other->Pos() - other->DisplayOffset(),
                      view.Iso().serverToIsoCoords(other->ShipController()->Position())),
            0.1f);

    doors::Views::LeaveBattle();
    EXPECT_TRUE(game.RunUntil([] {
        return doors::RootView::CurrentViewType() == ViewType::Base && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
    EXPECT_FALSE(CombatView::Current());
    EXPECT_FALSE(doors::RootView::Combat());
    EXPECT_EQ(game.Log.Lines().find("ERROR] [Ship"), std::string::npos);
}

// Lets so many seconds pass in the game, which can run faster than the clock.
static void Pass(GameRun& game, double seconds) {
    const double end = TimeManager::GetTimeSeconds() + seconds;
    EXPECT_TRUE(game.RunUntil([=] { return TimeManager::GetTimeSeconds() > end; }));
}

// Each gesture must have a visible effect at once, and give orders only to the chosen ships.
TEST(CombatView, GesturesCommandOnlySelectedShips) {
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
        [&] { return own[0]->OrderLine().Target() == static_cast<int>(enemies[0]->ShipController()->ServerIndex()); }));
    EXPECT_TRUE(hasOrder(*own[0], What::ATTACK));
    EXPECT_TRUE(hasOrder(*own[1], What::NONE));

    // far enough from the other ships, which would receive the tap
    const Vector2 goal = own[1]->Pos() + Vector2(700, 0);
    game.Drag(pixelOf(own[1]->Pos()), pixelOf(goal));
    ASSERT_TRUE(game.RunUntil([&] { return own[1]->OrderLine().Goal().has_value(); }));
    EXPECT_LT(distance(*own[1]->OrderLine().Goal(), goal), 60);
    EXPECT_TRUE(hasOrder(*own[1], What::MOVE));
    EXPECT_TRUE(hasOrder(*own[0], What::ATTACK));
    EXPECT_TRUE(hasOrder(*own[2], What::NONE));

    Pass(game, 0.7);  // otherwise, the next tap would count as part of the drag
    game.TapAtRest([&] { return std::optional(pixelOf(own[1]->OrderLine().Goal().value_or(goal))); });
    EXPECT_TRUE(game.RunUntil([&] { return own[1]->OrderLine().GetWay() == ShipOrderLine::Way::STRAFE; }, 5))
        << "after the tap, the ship must face the enemy while it flies";

    // If the finger rests on a ship and then moves, that ship turns, no matter which ones are chosen.
    const Vector2 held = pixelOf(own[2]->Pos());
    Input::Shared().PressFinger(1, held);
    Pass(game, 0.5);
    Input::Shared().MoveFinger(1, held + Vector2(0, 250));
    game.RunFrames(3);
    Input::Shared().ReleaseFinger(1, held + Vector2(0, 250));
    EXPECT_TRUE(view.Orders().IsShipSelected(*own[2]));
    EXPECT_TRUE(hasOrder(*own[2], What::TURN));
    EXPECT_TRUE(hasOrder(*own[1], What::MOVE));
}

// When two fingers zoom, one may lie on a ship, stay still, tremble or be lifted first. None of this may give an order.
TEST(CombatView, ZoomingFingersGiveNoOrders) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_NO_FATAL_FAILURE(game.Fight("FLT_02"));
    const CombatView& view = *CombatView::Current();
    Ship& ship = *std::ranges::find_if(view.AllShips(), [](const WeakRef<Ship>& each) {
        return each->EntityType() == CombatEntityType::Player;
    })->Get();
    Input& input = Input::Shared();
    using enum Scheme;
    for (const auto& [scheme, firstUp] :
        {std::pair(Mobile_Hyrbid, 1), {Mobile_Hyrbid, 2}, {Mobile_Tap, 1}, {Mobile_Drag, 1}}) {
        InputMap::SetSchemeFromId(scheme);
        const std::string how = fmt::format("{}, {}", GameInputMap::SchemeToSettingName(scheme), firstUp);
        view.GetScrollCamera()->SetZoom(0.5f), game.RunFrames(2);
        const Vector2 from(view.GameCamera().WorldToScreen({ship.Pos(), 0})), thumb = from + Vector2(0, 250);
        const float height = view.GameCamera().Size();
        input.PressFinger(1, from), game.RunFrames(2);
        input.MoveFinger(1, from + Vector2(1, 0)), game.RunFrames(2);
        input.PressFinger(2, thumb), game.RunFrames(2);
        float up = 0;
        while (up < 100) input.MoveFinger(1, from - Vector2(0, up += 10)), game.RunFrames(1);
        for (float aside = 1; aside < 4; ++aside) input.MoveFinger(1, from - Vector2(aside, up)), game.RunFrames(1);
        input.ReleaseFinger(firstUp, firstUp == 1 ? from - Vector2(0, up) : thumb), game.RunFrames(1);
        if (firstUp == 2) input.MoveFinger(1, from - Vector2(8, up)), game.RunFrames(2);
        input.ReleaseFinger(3 - firstUp, firstUp == 1 ? thumb : from - Vector2(8, up));
        Pass(game, 0.5);
        EXPECT_LT(view.GameCamera().Size(), height) << how;
        EXPECT_FALSE(ship.OrderLine().Goal()) << how;
    }

    InputMap::SetSchemeFromId(Mobile_Hyrbid);
    view.GetScrollCamera()->SetZoom(0.5f), game.RunFrames(2);
    const float height = view.GameCamera().Size();
    const Vector2 thumb(480, 560), finger(560, 480);
    input.PressFinger(1, thumb), Pass(game, 0.6);
    input.PressFinger(2, finger), game.RunFrames(2);
    for (float up = 10; up <= 100; up += 10) input.MoveFinger(2, finger - Vector2(0, up)), game.RunFrames(1);
    input.ReleaseFinger(2, finger - Vector2(0, 100)), game.RunFrames(1);
    input.ReleaseFinger(1, thumb), Pass(game, 0.5);
    EXPECT_LT(view.GameCamera().Size(), height) << "two fingers must zoom even if one of them has rested on the screen";
    EXPECT_FALSE(ship.OrderLine().Goal());
}

// Dragging a card or another part of the display mustn't move the camera. If the player moves it away from the battle,
// it must return.
TEST(CombatView, CameraReturnsToTheFight) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_NO_FATAL_FAILURE(game.Fight("FLT_02"));
    const CombatView& view = *CombatView::Current();
    ScrollCamera& camera = *view.GetScrollCamera();
    const auto seesFight = [&] {
        const Vector2 half = Vector2(view.GameCamera().Aspect(), 1) * view.GameCamera().Size();
        return std::ranges::any_of(view.AllShips(), [&](const WeakRef<Ship>& ship) {
            return glm::all(glm::lessThan(glm::abs(ship->Pos() - camera.InternalGamePos()), half));
        });
    };
    Network::Run([&] {  // moves the ships closer together, since the whole battle would be visible otherwise
        for (const auto& ship : game.Server->GetBattles().Find(view.BattleController().BattleId())->Fight.Ships)
            ship->Place *= 0.45f;
    });
    Pass(game, 4);  // until the camera has come closer
    const auto lookAway = [&] {
        camera.JumpTo(view.Area().Bounds().Max() * 3.f);
        EXPECT_FALSE(seesFight());
    };
    const Vector2 card = GameRun::PixelOf(*InterfaceStage::Find("CombatCard(Clone)"));
    game.Drag(card, card + Vector2(130, 0));
    lookAway();
    EXPECT_TRUE(game.RunUntil(seesFight, 5)) << "the camera must return, since dragging a card doesn't move it";
    Pass(game, 3);  // until all ships are large enough

    const Vector2 sky(512, 560);  // a place that isn't covered by cards or buttons
    Input::Shared().PressFinger(1, sky);
    game.RunFrames(2);
    Input::Shared().MoveFinger(1, sky - Vector2(0, 60));
    Pass(game, 0.3);  // so that the view doesn't move on after the drag
    Input::Shared().ReleaseFinger(1, sky - Vector2(0, 60));
    Pass(game, 1);
    const Vector2 left = camera.InternalGamePos();
    Pass(game, 1);
    EXPECT_LT(distance(left, camera.InternalGamePos()), 1)
        << "the camera must stay where the player has moved it while ships are visible";
    camera.SetZoom(0);  // zooms in, since the whole battle would be visible otherwise
    lookAway();
    EXPECT_TRUE(game.RunUntil(seesFight, 6));
}

// On the server, squadrons are slightly ahead of what the client shows. Their bars must stay beside them.
TEST(CombatView, SquadronsKeepTheirBarsBesideThem) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("armada; fight FLT_02; battle; tough-ships");
    Vector2 told(0);
    const auto squadron = [&] {
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects())
            if (const auto place = fx->Gang ? fx->Gang->AverageCenter() : std::nullopt) return told = fx->Pos, place;
        return std::optional<Vector2>();
    };
    const auto toNearestBar = [](const Vector2& place) {
        float nearest = std::numeric_limits<float>::max();
        for (const MeshRenderer* batch : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>()) {
            if (!batch->Object().Name().starts_with("ui # ")) continue;
            const std::span<const SpriteVertex> corners = batch->GetMesh()->Vertices<SpriteVertex>();
            for (size_t i = 0; i + 3 < corners.size(); i += 4)
                nearest = std::min(
                    nearest, distance(Vector2(corners[i].Position + corners[i + 3].Position) / 2.f, place));
        }
        return nearest;
    };
    ASSERT_TRUE(game.RunUntil([&] { return squadron().has_value(); }));
    EXPECT_LT(distance(*squadron(), told), 100) << "the squadron must start from its carrier";
    Pass(game, 1);
    for (int i = 0; i < 30 && squadron(); ++i, Pass(game, 0.2)) {
        EXPECT_LT(toNearestBar(*squadron()), 80) << i;
        EXPECT_LT(distance(*squadron(), told), 350)
            << "the squadron is shown too far from its place on the server in step " << i;
    }
}

TEST(CombatView, SquadronsHaveTheColourOfTheirSide) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("armada; fight FLT_10; battle; tough-ships");
    std::set<std::string> seen;
    game.RunUntil(
        [&] {
            for (const Ref<FxObject>& fx : FxManager::Inst().Objects())
                if (fx->Gang) seen.insert(fx->Params()->Name);
            return seen.size() > 1;
        },
        30);
    EXPECT_EQ(fmt::format("{}", fmt::join(seen, " ")), "GameAssets/FX/striker/wasps GameAssets/FX/striker/wasps_own");
}

// The size of the thin rings on the ground, such as the range of a ship's squadrons.
static Vector2 SizeOfThinRings() {
    Vector2 least(std::numeric_limits<float>::max()), most(-least);
    for (const MeshRenderer* batch : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>())
        if (batch->Object().Name().starts_with("shipsbot # stroke_thin_Arc"))
            for (const SpriteVertex& corner : batch->GetMesh()->Vertices<SpriteVertex>()) {
                least = min(least, Vector2(corner.Position));
                most = max(most, Vector2(corner.Position));
            }
    return max(most - least, Vector2(0));
}

// On the display, a circle on the ground is wider than high, whatever the ship's heading.
TEST(CombatView, RangeOfSquadronsLiesOnTheGround) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("armada; fight FLT_09; battle; tough-ships; wait 3; tap Nest");
    for (int i = 0; i < 8; ++i) {
        Pass(game, 1);
        const Vector2 size = SizeOfThinRings();
        EXPECT_NEAR(size.x / size.y, std::numbers::sqrt2, 0.01) << "after " << i << " seconds";
    }
}

// In a replay nobody can select the carrier. Its ring must be visible all the same.
TEST(CombatView, CarriersShowWhereTheyHelpOtherShips) {
    GameRun game(
        {}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = testing::TempDir() + "carrier-ring"});
    PlayedSteps(game).Play("close; gallery; battle; wait 4");
    const Vector2 size = SizeOfThinRings();
    EXPECT_GT(size.x, 300);
    EXPECT_NEAR(size.x / size.y, std::numbers::sqrt2, 0.02);
}

TEST(CombatView, AllShipsAreVisibleAtFirstInATallWindow) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("size 720 1280; fight FLT_02; battle; wait 4");
    for (const WeakRef<Ship>& ship : CombatView::Current()->AllShips()) {
        const float x = CombatView::Current()->GameCamera().WorldToScreen({ship->Pos(), 0}).x;
        EXPECT_GT(x, 0);
        EXPECT_LT(x, 720);
    }
}

// Returns the height of the numbers beside the ships' bars, as a share of the screen's height.
static float HeightOfNumbers(const Camera& camera) {
    float highest = 0;
    for (const MeshRenderer* batch : Gfx::Inst().RenderActionsObject().GetAllInSubtree<MeshRenderer>()) {
        if (!batch->Object().Name().starts_with("ui # ")) continue;
        const std::span<const SpriteVertex> corners = batch->GetMesh()->Vertices<SpriteVertex>();
        for (size_t i = 0; i + 3 < corners.size(); i += 4)
            highest = std::max(highest, std::abs(corners[i].Position.y - corners[i + 3].Position.y));
    }
    return highest / (2 * camera.Size());
}

// Arrows at the edge of the screen point to ships outside of it. On all screens, they must lie directly above the
// ships' cards.
TEST(CombatView, ArrowsToDistantShipsLieAboveTheCards) {
    for (const std::string_view size : {"1280 800", "2400 1080", "960 440"}) {
        GameRun game;
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        PlayedSteps(game).Play(fmt::format("size {}; fight FLT_02; battle; tough-ships; wait 4", size));
        CombatView& view = *CombatView::Current();
        EXPECT_NEAR(HeightOfNumbers(view.GameCamera()), 0.0235f, 0.003f) << size;
        view.ScrollTo(view.AllShips().front()->Pos() - Vector2(0, 2 * view.GameCamera().Size()));
        Pass(game, 1);
        constexpr float CARDS = 232, NEAR = 60;  // the same height as in `UIEffectsPass`
        int count = 0;
        for (const Ref<FxObject>& fx : FxManager::Inst().Objects()) {
            if (!fx->Params() || fx->Params()->Name.find("pips/") == std::string::npos) continue;
            ++count;
            EXPECT_LT(fx->Pos.y, CARDS) << size;
            EXPECT_GT(fx->Pos.y, CARDS - NEAR) << size;
        }
        EXPECT_GT(count, 2) << size;
    }
}

TEST(CombatView, SquadronsExplodeWithTheirCarrier) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    steps.Play("armada; fight FLT_02; battle; tough-ships");
    const auto flies = [](const Ref<CombatShipController>& ship) {
        return std::ranges::any_of(
            ship->Fitted()->Strikers(), [](const auto& craft) { return craft && !craft->IsOnCarrier(); });
    };
    const auto& ships = CombatView::Current()->BattleController().Ships();
    ASSERT_TRUE(game.RunUntil([&] { return std::ranges::any_of(ships, flies); }));
    Pass(game, 0.5);
    steps.TakeHeard();
    ShipVitals::Condition destroyed;
    destroyed.Health = 0;
    Ref(*std::ranges::find_if(ships, flies))->Vitals.Set(destroyed);
    Pass(game, 0.1);
    EXPECT_NE(steps.TakeHeard().find("fighterexplode"), std::string::npos);
}

// Shots through a wall do half of the damage. Walls must be visible on a player's base and on a station in space.
TEST(CombatView, WallsAreVisibleAtBasesAndStations) {
    for (const std::string_view enemy : {"BASE_4", "FLT_14"}) {
        GameRun game;
        ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
        ASSERT_NO_FATAL_FAILURE(game.Fight(enemy));
        EXPECT_TRUE(game.RunUntil([] { return CombatView::Current()->Walls().Count() > 0; }, 5)) << enemy;
    }
}

// A ship's drone bay must build drones by itself, without an order.
TEST(CombatView, DroneBaysBuildDronesUntilToldToStop) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    steps.Play("armada");
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (server::BaseObject& part : world.Players().front()->Base.Objects)
            if (part.Type == "TAC_REB_HUL_REP_01") part.Type = "TAC_REB_HUL_DRN_01";
    });
    const auto drones = [] {
        return std::ranges::count_if(CombatView::Current()->BattleController().Ships(),
            [](const auto& ship) { return ship->Owner.IsPlayerOwnShip && ship->IsPlayerSpawnShip.Get(); });
    };
    const auto columns = [] { return InterfaceStage::Find("Commands")->Get<LayoutTable>()->Columns(); };
    steps.Play("fight FLT_02; battle; tough-ships; wait 1");
    const int before = columns();
    steps.Play("wait 24");
    EXPECT_EQ(drones(), 1);
    EXPECT_EQ(columns(), before) << "the buttons must not move when a drone is built";
    steps.Play("tap Craft; wait 45");  // long enough for another drone, if the bay still built any
    EXPECT_LE(drones(), 1);
}

// When the player returns to a battle, there must be ruins of the destroyed buildings, and the ships must still attack
// their target.
TEST(CombatView, ReturningPlayerFindsRuinsAndTargets) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto ruins = [] {
        return std::ranges::count_if(CombatView::Current()->BattleController().Modules(), [](const auto& module) {
            return module->Vitals.IsDead() && CombatView::Current()->GetEntityFromController(*module);
        });
    };
    const auto isFocused = [] { return CombatView::Current()->Orders().IsFocused(); };
    PlayedSteps steps(game);
    steps.Play(
        "bridge 3; armada; reload; fast-fleets; go 101; wait 2; object Kira Dahl; wait 2; tap Attack; wait 2; try yes;"
        // given twice, since all ships attack the same enemy, which would be destroyed too soon
        "battle; wait 22; tough-ships; tough-ships");
    const auto before = ruins();
    ASSERT_GT(before, 0);
    steps.Play("tap Focus; leave; wait 1; tap Join; battle; wait 1");
    EXPECT_GE(ruins(), before);
    EXPECT_TRUE(isFocused());
    steps.Play("cut; wait 1; tap Connect again; battle; wait 2");
    EXPECT_TRUE(isFocused()) << "a lost connection must not change orders";
    steps.Play("tap Focus; leave; wait 1; tap Join; battle; wait 1");
    EXPECT_FALSE(isFocused()) << "the ships must still choose their targets themselves";
    steps.Play("tap Retreat; leave; wait 1; tap Join; battle");
    EXPECT_TRUE(CombatView::Current()->Orders().IsRetreating());
}

TEST(CombatView, ReturnsToTheFleetAfterALostConnection) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play(
        "fast-fleets; go 101; object Scout; wait 1; tap Attack; battle; wait 3; cut; tap Connect again; battle; win;"
        "on 101; wait 4");
    const MetaView* map = MetaView::Current();
    const MetaFleetController* fleet = map ? map->FindFleet(*OwnFleet("60")) : nullptr;
    ASSERT_TRUE(fleet);
    EXPECT_LT(distance(map->SeenMiddle(), fleet->Pos()), 200);
}

TEST(CombatView, FocusIsKeptDuringAnotherBattle) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps steps(game);
    steps.Play(
        "bridge 3; armada; reload; fast-fleets; go 101; wait 2; object Kira Dahl; wait 2; tap Attack; wait 2; try yes;"
        "battle; wait 8; tough-ships; tough-ships; tap Focus; wait 1; raiders 2; leave; wait 2; tap Defend base; battle; leave; wait 1;"
        "tap Join; battle; wait 1");
    EXPECT_TRUE(CombatView::Current()->Orders().IsFocused());
}

TEST(CombatView, ReturningPlayerSeesLostShips) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const auto lost = [] {
        return std::ranges::count_if(doors::RootView::Combat()->Ships(), [](const auto& ship) {
            return ship->Owner.IsPlayerOwnShip && ship->Vitals.IsDead()
                && ship->Node().GetValueOrElse("picture", "") != "";
        });
    };
    PlayedSteps steps(game);
    steps.Play("mission MIS_NAV_TEC_13; siege; battle; wait 14; reads Lost");
    const auto before = lost();
    ASSERT_GT(before, 0);
    steps.Play("leave; wait 1; tap Base under attack; battle; reads Lost");
    EXPECT_GE(lost(), before);
}

// Ships arrive one after another, from far outside of the battle. Orders must work as if they were already there.
TEST(CombatView, ArrivingShipsObeyOrders) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_NO_FATAL_FAILURE(game.Fight("FLT_02"));
    const CombatView& view = *CombatView::Current();
    const std::vector<WeakRef<Ship>> ships = view.Orders().SelectedShips();
    ASSERT_GT(ships.size(), 1u);
    const Vector2 apart = ships[0]->Pos() - ships[1]->Pos();
    ships[0]->ShipController()->Warp.InitWorldWarp();
    game.RunFrames(1);
    EXPECT_GT(distance(ships[0]->Pos() - ships[1]->Pos(), apart), 1000);
    view.Orders().MoveSelectedShipsToLocation(view.Area().Bounds().Center());
    EXPECT_LT(distance(*ships[0]->OrderLine().Goal() - *ships[1]->OrderLine().Goal(), apart), 100);
}

// Ships that would cover each other are drawn side by side, so they aren't drawn exactly where they were sent.
TEST(CombatView, OrderEndsWhenAShipArrivesBesideAnother) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("fight FLT_02; battle; wait 6; tough-ships; tap Auto");
    BattleOrders& orders = CombatView::Current()->Orders();
    Ship &ship = *orders.SelectedShips()[0], &other = *orders.SelectedShips()[1];
    orders.SelectOnlyThisShip(ship);
    orders.MoveSelectedShipsToLocation(other.Pos() + Vector2(70, 0));
    EXPECT_TRUE(game.RunUntil([&] { return !ship.OrderLine().Goal(); }, 20));
}

TEST(CombatView, RetreatLeadsAwayFromRaiders) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    PlayedSteps(game).Play("bridge 4; siege; battle; wait 4");
    const CombatView& view = *CombatView::Current();
    Vector2 raiders(0);
    float count = 0;
    for (const WeakRef<Ship>& ship : view.AllShips())
        if (!ship->ShipController()->IsFriendlySide()) raiders += ship->Pos(), ++count;
    view.Orders().Retreat();
    ASSERT_FALSE(view.Orders().SelectedShips().empty());
    for (const WeakRef<Ship>& ship : view.Orders().SelectedShips())
        EXPECT_LT(dot(*ship->OrderLine().Goal() - ship->Pos(), raiders / count - ship->Pos()), 0);
}

// If the player points to a place near the edge or beyond it, all ships must stay inside of the battle.
TEST(CombatView, OrdersNearTheEdgeKeepShipsInTheBattle) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_NO_FATAL_FAILURE(game.Fight("FLT_02"));
    const CombatView& view = *CombatView::Current();
    const Rect area = view.Area().Bounds();
    const auto stay = [&] {
        return std::ranges::all_of(view.Orders().SelectedShips(),
            [&](const WeakRef<Ship>& ship) { return view.Area().Contains(*ship->OrderLine().Goal()); });
    };
    for (const float part : {0.99f, 1.2f}) {
        view.Orders().MoveSelectedShipsToLocation(area.Center() - Vector2(0, part * area.height / 2));
        EXPECT_TRUE(stay()) << part;
    }
    EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Tap again") != std::string::npos; }, 2));
    Pass(game, 1);
    view.Orders().MoveSelectedShipsToLocation(area.Center() - Vector2(0, 1.2f * area.height / 2));
    EXPECT_FALSE(stay()) << "the repeated order must lead the ships out of the battle";
}

}  // namespace qd
