// Tests which orders reach the battle's server when the player taps and drags.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/CombatModule.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/Views/Battle/BattleOrders.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Event/InputMap.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Net/Network.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

class BattleGesturesTest : public testing::Test {
protected:
    // The first ship gets repair foam.
    static void Equip(server::ServerOptions&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        base.Objects.push_back({.Id = 95001, .Type = "TAC_REB_HUL_REP_01"});
        base.Find(Start::FIRST_SHIP)->Type = "HUL_REB_BAT_MET_01";
        base.Find(Start::FIRST_SHIP)->Fitted.push_back(95001),
            base.Find(Start::FIRST_SHIP)->Slots.emplace_back("SP_01");
    }

    void SetUp() override {
        ASSERT_EQ(mGame.Run(), "live") << mGame.Log.Lines();
        mGame.Server->Change(&Equip);
        ASSERT_NO_FATAL_FAILURE(mGame.Fight("FLT_02"));
        for (const auto& ship : doors::RootView::Combat()->Ships())
            (ship->Owner.IsPlayerOwnShip ? mOwn : mEnemies).push_back(View().GetShipFromId(ship->ServerIndex()));
        ASSERT_EQ(mOwn.size(), 3u);
        Heard();
    }

    static const CombatView& View() { return *CombatView::Current(); }

    static Vector2 PixelOf(const Vector2& place) { return Vector2(View().GameCamera().WorldToScreen({place, 0})); }

    static std::string Name(const Ship& ship) { return ToText(ship.ShipController()->ServerIndex()); }

    // Returns the orders that the server has received since the last call, one line for each ship.
    std::string Heard() {
        mGame.Wait(0.5);
        const std::string all = mGame.Server->GetTranscript().Text();
        std::string orders;
        size_t count = 0;
        for (const std::string_view line : Split(all, '\n'))
            if (line.starts_with("> {unit=") && ++count > mHeard) orders.append(line.substr(2)).append("\n");
        mHeard = count;
        return orders;
    }

    std::string WhereAllAre() const {
        std::string all = fmt::format("free {:.0f} {:.0f}", FreePlace().x, FreePlace().y);
        for (const Ship* ship : mOwn) all += fmt::format(", {:.0f} {:.0f}", ship->Pos().x, ship->Pos().y);
        return all;
    }

    // Returns a place without a ship or widget nearby.
    static Vector2 FreePlace() {
        Vector2 best(0);
        float most = 0;
        for (float x = 0.15f; x < 0.6f; x += 0.05f)
            for (float y = 0.35f; y < 0.8f; y += 0.05f) {
                const Vector2 place(
                    View().GameCamera().ScreenToWorld({Vector2(Screen::Width(), Screen::Height()) * Vector2(x, y), 0}));
                float nearest = 1e9f;
                for (const WeakRef<Ship>& ship : View().AllShips())
                    nearest = std::min(nearest, distance(place, ship->Pos()) - ship->Length() / 2);
                if (std::exchange(most, std::max(most, nearest)) < nearest) best = place;
            }
        return best;
    }

    void Hold(const Vector2& from, const Vector2& to, double seconds) {
        Input::Shared().PressFinger(1, from);
        mGame.Wait(seconds);
        for (int i = 1; i <= 10; ++i)
            Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / 10)), mGame.RunFrames(1);
        Input::Shared().ReleaseFinger(1, to);
        mGame.RunFrames(2);
    }

    void PressKey(int key) {
        for (const bool isDown : {true, false}) {
            Input::Shared().AddKeyEvent({.IsDown = isDown, .Key = key});
            mGame.RunFrames(3);
        }
    }

    // Returns the ships' cards from left to right.
    static std::vector<SceneObject*> Cards() {
        std::vector<SceneObject*> found;
        InterfaceRoot::All().front()->Object().VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
            if (object.Name() == "CombatCard(Clone)") found.push_back(&object);
            return false;
        });
        std::ranges::sort(found, {}, [](const SceneObject* card) { return card->Position().x; });
        return found;
    }

    // Moves the finger from an empty place around all of the player's ships, in straight lines. It goes to the nearest
    // corner first, since a loop ends where it crosses itself.
    void DrawAroundAll(const Vector2& start) {
        Vector2 least(1e9f), most(-1e9f);
        for (const Ship* ship : mOwn) {
            least = min(least, ship->Pos() - ship->Length() / 2);
            most = max(most, ship->Pos() + ship->Length() / 2);
        }
        std::array corners = {least, Vector2(most.x, least.y), most, Vector2(least.x, most.y)};
        std::ranges::rotate(corners,
            std::ranges::min_element(corners, {}, [&](const Vector2& corner) { return distance(corner, start); }));
        Vector2 from = start;
        for (const Vector2& corner : {corners[0], corners[1], corners[2], corners[3], corners[0]}) {
            for (int i = 1; i <= 8; ++i) {
                const Vector2 place = mix(from, corner, static_cast<float>(i) / 8);
                Input::Shared().MoveFinger(1, PixelOf(place)), mGame.RunFrames(1);
            }
            from = corner;
        }
        Input::Shared().ReleaseFinger(1, PixelOf(from));
        mGame.RunFrames(2);
    }

    GameRun mGame;
    std::vector<Ship*> mOwn, mEnemies;
    size_t mHeard = 0;
};

TEST_F(BattleGesturesTest, EachGestureSendsOnlyItsOrders) {
    const Ship &first = *mOwn[0], &second = *mOwn[1], &enemy = *mEnemies[0];
    const Vector2 space = FreePlace();

    const struct {
        std::string_view What;
        std::function<void()> Do;
        std::vector<std::string> Orders;
    } gestures[] = {
        // clang-format off
        {"a tap on a ship", [&] { mGame.Tap(PixelOf(first.Pos())); }, {}},
        {"a tap on an enemy", [&] { mGame.Tap(PixelOf(enemy.Pos())); }, {"{unit=" + Name(first) + ", attack={target=" + Name(enemy) + "}}"}},
        {"a tap on empty space", [&] { mGame.Tap(PixelOf(space)); }, {"{unit=" + Name(first) + ", move={strafe=False, x="}},
        {"a drag from another ship to empty space", [&] { mGame.Drag(PixelOf(second.Pos()), PixelOf(space)); }, {"{unit=" + Name(second) + ", move={strafe=False, x="}},
        {"a drag to an enemy", [&] { mGame.Drag(PixelOf(second.Pos()), PixelOf(enemy.Pos())); },
            {"{unit=" + Name(second) + ", attack={target=" + Name(enemy) + "}}"}},
        {"a drag that ends on its own ship", [&] { mGame.Drag(PixelOf(second.Pos()), PixelOf(second.Pos() + Vector2(20, 0))); }, {}},
        {"a long press, then a drag over empty space", [&] { Hold(PixelOf(space), PixelOf(space + Vector2(300, 0)), 1); },
            {"{unit=" + Name(second) + ", move={strafe=False, x=", "{unit=" + Name(second) + ", move={direction="}},
        {"stop by key, after a drag", [&] { PressKey('s'); }, {"{unit=" + Name(second) + ", cancelAction={}}"}},
        {"stop by button", [&] { mGame.TapText("Stop"); }, {"{unit=" + Name(second) + ", cancelAction={}}"}},
        {"stop by key for the next ship", [&] { PressKey(KeyCode::RIGHT), PressKey('s'); }, {"{unit=" + Name(*mOwn[2]) + ", cancelAction={}}"}},
        {"an ability", [&] { mGame.TapPart("CombatCard(Clone)/Ability"); },
            // clang-format on
            {"{unit=" + Name(first) + ", ability={slotId=\"SP_01\", active=True}}",
                "{unit=" + Name(first) + ", ability={slotId=\"SP_01\", active=False}}"}},
    };

    for (const auto& gesture : gestures) {
        gesture.Do();
        const std::string heard = Heard();
        std::vector<std::string_view> lines = Split(heard, '\n');
        std::erase(lines, "");
        ASSERT_EQ(lines.size(), gesture.Orders.size()) << gesture.What << ":\n" << heard;
        for (size_t i = 0; i < lines.size(); ++i)
            EXPECT_TRUE(lines[i].starts_with(gesture.Orders[i])) << gesture.What << ": " << lines[i];
    }
}

// The player's profile offers the control schemes "tap" and "drag". They must work as described there.
TEST_F(BattleGesturesTest, TapAndDragSchemesWorkAsDescribed) {
    const Ship &first = *mOwn[0], &second = *mOwn[1], &enemy = *mEnemies[0];
    const std::string flies = ", move={strafe=False, x=", turns = ", move={direction=", one = "{unit=" + Name(first),
                      other = "{unit=" + Name(second), attacks = ", attack={target=" + Name(enemy) + "}}",
                      aims = ", primaryTarget={target=" + Name(enemy) + "}}";
    const auto tap = [&](const Vector2& place) { mGame.Tap(PixelOf(place)); };
    const auto twice = [&](const Vector2& place) { mGame.Tap(PixelOf(place)), mGame.Tap(PixelOf(place)); };
    const auto drag = [&](const Vector2& from, const Vector2& to) { mGame.Drag(PixelOf(from), PixelOf(to)); };
    const auto hold = [&](const Vector2& from, const Vector2& to) { Hold(PixelOf(from), PixelOf(to), 1); };
    const auto loop = [&](bool isAfterTap, const Vector2& start, int framesBetween = 0) {
        if (isAfterTap) tap(start), mGame.RunFrames(framesBetween);
        Input::Shared().PressFinger(1, PixelOf(start));
        mGame.Wait(isAfterTap ? 0.2 : 1);  // seconds
        DrawAroundAll(start);
    };
    const auto beside = [](const Ship& ship, float way) { return ship.Pos() + Vector2(0, way); };
    const auto nearly = [](const Ship& ship) { return ship.Pos() + Vector2(ship.Length() / 2 + 20, 0); };

    const struct {
        Scheme Id;
        std::string_view What;
        std::function<void()> Do;
        std::vector<std::string> Orders;
        size_t Chosen;
    } gestures[] = {
        // clang-format off
        {Scheme::Mobile_Hyrbid, "a loop from beside a ship", [&] { loop(true, nearly(first)); }, {}, 3},
        {Scheme::Mobile_Hyrbid, "a loop right after the tap", [&] { tap(nearly(first)), Input::Shared().PressFinger(1, PixelOf(nearly(first))), DrawAroundAll(nearly(first)); }, {}, 3},
        {Scheme::Mobile_Hyrbid, "a loop from an enemy", [&] { tap(first.Pos()), mGame.Wait(1), loop(true, enemy.Pos()); }, {}, 3},
        {Scheme::Mobile_Hyrbid, "a loop after a tap that gave an order", [&] { tap(first.Pos()), mGame.Wait(1), loop(true, FreePlace(), 6); }, {one + flies, one + ", cancelAction={}}"}, 3},
        {Scheme::Mobile_Hyrbid, "a double tap on empty space", [&] {
            tap(first.Pos()), mGame.Wait(1);
            const Vector2 free = FreePlace();
            tap(free), Hold(PixelOf(free), PixelOf(free), 0.1); mGame.Wait(0.2), PressKey('s');
        }, {one + flies, one + ", cancelAction={}}"}, 1},
        {Scheme::Mobile_Hyrbid, "a loop around no ship, which keeps the order", [&] {
            tap(first.Pos()), mGame.Wait(1);
            const Vector2 free = FreePlace();
            tap(free), mGame.RunFrames(6), drag(free, free + Vector2(0, 100));
        }, {one + flies, one + ", cancelAction={}}", one + flies}, 1},
        {Scheme::Mobile_Hyrbid, "a loop after an order to aim, which is kept", [&] { tap(first.Pos()), mGame.Wait(1), twice(enemy.Pos()), mGame.Wait(1), loop(true, FreePlace(), 6); },
            {one + aims, one + flies, one + ", cancelAction={}}", one + aims}, 3},
        {Scheme::Mobile_Drag, "a loop from beside a ship", [&] { loop(true, nearly(first)); }, {}, 3},
        {Scheme::Mobile_Tap, "a loop from beside a ship", [&] { loop(false, nearly(first)); }, {}, 3},
        {Scheme::Mobile_Tap, "a tap on a ship", [&] { tap(first.Pos()); }, {}, 1},
        {Scheme::Mobile_Tap, "a tap on empty space", [&] { tap(FreePlace()); }, {one + flies}, 1},
        {Scheme::Mobile_Tap, "a tap on an enemy", [&] { tap(enemy.Pos()); }, {one + attacks}, 1},
        {Scheme::Mobile_Tap, "a double tap on an enemy, which changes nothing", [&] { twice(enemy.Pos()); }, {}, 1},
        {Scheme::Mobile_Tap, "a drag from a ship, which turns it", [&] { drag(first.Pos(), beside(first, 400)); }, {one + turns}, 1},
        {Scheme::Mobile_Tap, "a tap on another ship", [&] { tap(second.Pos()); }, {}, 1},
        {Scheme::Mobile_Tap, "a loop", [&] { loop(false, FreePlace()); }, {}, 3},
        {Scheme::Mobile_Drag, "a tap on a ship", [&] { tap(first.Pos()); }, {}, 1},
        {Scheme::Mobile_Drag, "a tap on empty space, which gives no order", [&] { tap(FreePlace()); }, {}, 1},
        {Scheme::Mobile_Drag, "a drag to empty space", [&] { drag(second.Pos(), FreePlace()); }, {other + flies}, 1},
        {Scheme::Mobile_Drag, "a drag from a ship to an enemy", [&] { drag(first.Pos(), enemy.Pos()); }, {one + attacks}, 1},
        {Scheme::Mobile_Drag, "a tap on an enemy", [&] { tap(enemy.Pos()); }, {one + attacks}, 1},
        {Scheme::Mobile_Drag, "a long press and a drag, which turn the ship", [&] { hold(first.Pos(), beside(first, 400)); }, {one + turns}, 1},
        {Scheme::Mobile_Drag, "a double tap on an enemy", [&] { tap(first.Pos()), mGame.Wait(1), twice(enemy.Pos()); }, {one + attacks}, 1},
        {Scheme::Mobile_Drag, "a loop", [&] { loop(true, FreePlace()); }, {}, 3},
        // clang-format on
    };
    for (const auto& gesture : gestures) {
        InputMap::SetSchemeFromId(gesture.Id);
        const std::string where = std::string(GameInputMap::SchemeToSettingName(gesture.Id)) + ", "
            + std::string(gesture.What);
        gesture.Do();
        const std::string heard = Heard();
        std::vector<std::string_view> lines = Split(heard, '\n');
        std::erase(lines, "");
        EXPECT_EQ(lines.size(), gesture.Orders.size()) << where << ":\n" << heard;
        for (size_t i = 0; i < std::min(lines.size(), gesture.Orders.size()); ++i)
            EXPECT_TRUE(lines[i].starts_with(gesture.Orders[i])) << where << ": " << lines[i];
        EXPECT_EQ(View().Orders().SelectedShips().size(), gesture.Chosen) << where << "\n" << WhereAllAre();
        mGame.Wait(1);
    }
}

// When a battle begins, all ships are chosen. Two taps choose all ships of one kind. The second tap may come so late
// that the first one has already had an effect.
TEST_F(BattleGesturesTest, DoubleTapSelectsAllShipsOfThatKind) {
    const auto kindOf = [](const Ship& ship) {
        return ship.Controller()->Node().GetValueOrElse("type.uiCategory", "");
    };
    const auto& chosen = View().Orders().SelectedShips();
    ASSERT_EQ(chosen.size(), 3u);
    ASSERT_NE(kindOf(*mOwn[0]), kindOf(*mOwn[1]));
    const auto tapTwice = [&](int between) {  // frames between both taps
        mGame.Tap(PixelOf(mOwn[0]->Pos())), mGame.RunFrames(between), mGame.Tap(PixelOf(mOwn[0]->Pos()));
        mGame.Wait(0.6);
    };
    tapTwice(0);
    ASSERT_EQ(chosen.size(), 1u);
    EXPECT_EQ(chosen[0].Get(), mOwn[0]);
    const std::string type = mOwn[2]->Controller()->Node().GetValueOrElse("type.type", "");
    Context::Root().SetItem("objects." + type + ".uiCategory", kindOf(*mOwn[0]));
    const auto ofThatKind = static_cast<size_t>(
        std::ranges::count(mOwn, kindOf(*mOwn[0]), [&](const Ship* ship) { return kindOf(*ship); }));
    ASSERT_GE(ofThatKind, 2u);
    for (const int between : {0, 6}) {
        CombatView::Current()->Orders().SelectOnlyThisShip(*mOwn[1]);
        tapTwice(between);
        EXPECT_EQ(chosen.size(), ofThatKind) << between;
    }
}

TEST_F(BattleGesturesTest, TapSelectsTheShipWithTheNearerCentre) {
    Network::Run([&] {
        const auto& ships = mGame.Server->GetBattles().Find(doors::RootView::Combat()->BattleId())->Fight.Ships;
        for (size_t i = 1; i < mOwn.size(); ++i) ships[i]->Place = ships[0]->Place + Vector2(0, i == 1 ? 60 : -60);
    });
    mGame.Wait(2);
    for (const Ship* ship : {mOwn[1], mOwn[0], mOwn[1], mOwn[2], mOwn[1]}) {
        mGame.Tap(PixelOf(ship->Pos()));
        mGame.Wait(0.6);
        const auto& chosen = View().Orders().SelectedShips();
        ASSERT_EQ(chosen.size(), 1u);
        EXPECT_EQ(Name(*chosen[0]), Name(*ship));
    }
}

TEST_F(BattleGesturesTest, TapOnEmptySpaceHitsNoShip) {
    Entity* root = EntityManager::Inst().EntityRoot();
    for (float x = 20; x < 1280; x += 20)
        for (float y = 20; y < 800; y += 20) {
            const auto* ship = dynamic_cast<const Ship*>(root->FindAt({x, y}));
            const Vector2 place = View().ScreenToGamePos({x, y}, View().GameCamera());
            ASSERT_TRUE(!ship || distance(ship->Pos(), place) < ship->Length())
                << "a tap here must not hit the distant ship " << Name(*ship);
        }
}

TEST(BaseAttackGestures, TapAttacksABuilding) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    doors::RootView::BaseComms()->Command(Id::FIRST_FLEET, "fight,BASE_2");
    ASSERT_TRUE(game.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
        << game.Log.Lines();
    const CombatView& view = *CombatView::Current();
    const auto& modules = view.BattleController().Modules();
    const auto bridge = std::ranges::find_if(modules, [](const auto& module) {
        return module->Node().GetValueOrElse("type.name", "").find("ridge") != std::string::npos;
    });
    ASSERT_NE(bridge, modules.end());
    ASSERT_TRUE(game.RunUntil([&] { return view.GetEntityFromController(**bridge) != nullptr; }));
    const ControlledEntity& building = *view.GetEntityFromController(**bridge);
    view.GetScrollCamera()->JumpTo(building.Pos());
    CombatView::Current()->GetScrollCamera()->SetZoom(1);
    // taps have no effect directly after the loading screen
    game.RunUntil([] { return doors::Hud::TimeSinceLoadingScreenDisabled() > 0.6f; });
    game.Tap(Vector2(view.GameCamera().WorldToScreen({building.AbsArea().Center(), 0})));
    const std::string order = "attack={target=" + ToText((*bridge)->ServerIndex()) + "}";
    EXPECT_TRUE(game.RunUntil([&] { return game.Server->GetTranscript().Has(order); }, 5)) << order;

    // The player can begin a loop around ships at a building.
    const Vector2 place(view.GameCamera().WorldToScreen({building.AbsArea().Center(), 0}));
    game.Tap(place);
    Input::Shared().PressFinger(1, place), game.Wait(0.2);
    Input::Shared().MoveFinger(1, place + Vector2(60, 0)), game.RunFrames(2);
    EXPECT_TRUE(InputManager::Inst().LockedEvent());
    Input::Shared().ReleaseFinger(1, place + Vector2(60, 0)), game.RunFrames(2);

    // Finds an undamaged building that isn't the bridge: its bars must show the state of its shield.
    const auto other = std::ranges::find_if(
        modules, [&](const auto& module) { return module != *bridge && module->Vitals.Health() >= 1; });
    ASSERT_NE(other, modules.end());
    const auto* whole = dynamic_cast<const CombatModule*>(view.GetEntityFromController(**other));
    ASSERT_TRUE(whole && !whole->HasBars());
    for (const float shield : {0.5f, 1.f}) {
        comms::CombatEntityState told;
        told.shieldHealth = shield;
        (*other)->Vitals.UpdateFrom(told);
        game.RunFrames(2);
        EXPECT_EQ(whole->HasBars(), shield < 1);
    }

    // The ruin of a building mustn't hinder orders to fly over it.
    comms::CombatEntityState destroyed;
    destroyed.health = 0.f;
    (*other)->Vitals.UpdateFrom(destroyed);
    view.GetScrollCamera()->JumpTo(whole->Pos());
    game.Wait(1);
    game.Tap(Vector2(view.GameCamera().WorldToScreen({whole->AbsArea().Center(), 0})));
    EXPECT_TRUE(game.RunUntil([&] { return game.Server->GetTranscript().Has("move={strafe=False"); }, 5));
    EXPECT_FALSE(game.Server->GetTranscript().Has("attack={target=" + ToText((*other)->ServerIndex()) + "}"));
}

TEST_F(BattleGesturesTest, LoopSelectsTheShipsInsideIt) {
    const Ship& wanted = *mOwn[1];
    const Vector2 middle = wanted.Pos();
    const float radius = wanted.Length() * 0.6f;
    const auto at = [&](int step) {
        const float angle = static_cast<float>(step) * 0.4f;
        return PixelOf(middle + Vector2(std::cos(angle), std::sin(angle)) * radius);
    };
    std::vector<const Ship*> inside;
    for (const Ship* ship : mOwn)
        if (distance(ship->Pos(), middle) < radius * 0.95f) inside.push_back(ship);
    mGame.Tap(at(0));
    Input::Shared().PressFinger(1, at(0));
    mGame.Wait(0.2);
    for (int step = 1; step < 15; ++step) Input::Shared().MoveFinger(1, at(step)), mGame.RunFrames(1);
    Input::Shared().ReleaseFinger(1, at(15));
    EXPECT_TRUE(mGame.RunUntil([&] { return View().Orders().SelectedShips().size() == inside.size(); }, 3))
        << inside.size();
    for (const Ship* ship : inside) EXPECT_TRUE(View().Orders().IsShipSelected(*ship));
    EXPECT_EQ(Heard(), "") << "selecting ships must not send an order";
}

// The second swipe begins a loop around ships. The game only notices this after the finger was lifted, and must end the
// loop.
TEST_F(BattleGesturesTest, TwoQuickSwipesLeaveNoLoopOpen) {
    const Vector2 from(500, 200), to(500, 500);
    for (int i = 0; i < 2; ++i) mGame.Drag(from, to);
    mGame.Wait(0.5);
    EXPECT_FALSE(InputManager::Inst().LockedEvent()) << "the loop must have ended";
}

// A drag can be cancelled, for example by a phone call. It then mustn't give an order.
TEST_F(BattleGesturesTest, CancelledDragGivesNoOrder) {
    const Vector2 from = PixelOf(mOwn[0]->Pos());
    Input::Shared().PressFinger(1, from), mGame.RunFrames(2);
    for (const float way : {60.f, 120.f, 180.f, 240.f})
        Input::Shared().MoveFinger(1, from + Vector2(way, 0)), mGame.RunFrames(1);
    ASSERT_TRUE(InputManager::Inst().LockedEvent()) << "the drag must have begun";
    Input::Shared().LoseFocus(), mGame.RunFrames(10);
    EXPECT_FALSE(InputManager::Inst().LockedEvent());
    EXPECT_EQ(Heard(), "");
}

TEST_F(BattleGesturesTest, CardsCanBeDraggedIntoGroups) {
    ASSERT_EQ(Cards().size(), 3u);
    mGame.Drag(GameRun::PixelOf(*Cards()[0]), GameRun::PixelOf(*Cards()[1]));
    EXPECT_EQ(Heard(), "{unit=" + Name(*mOwn[0]) + ", groupIndex={index=1}}\n");
    mGame.Picture("battle-groups");
    mGame.TapText("2");  // the tab of the group with both ships
    EXPECT_TRUE(mGame.RunUntil([] { return View().Orders().SelectedShips().size() == 2; }, 3));
    mGame.TapText("Focus");
    const std::string heard = Heard();
    EXPECT_EQ(std::ranges::count(heard, '\n'), 2) << heard;
    EXPECT_NE(heard.find("attack"), std::string::npos) << heard;

    const Vector2 first = GameRun::PixelOf(*Cards()[0]), last = GameRun::PixelOf(*Cards()[2]);
    mGame.Drag(first, first + Vector2(12, 3));
    EXPECT_EQ(View().Orders().SelectedShips().size(), 1u)
        << "a tap whose finger slips a little must still select the ship";
    Input::Shared().PressFinger(1, first), mGame.RunFrames(2);
    for (const float way : {0.2f, 0.6f, 1.f}) Input::Shared().MoveFinger(1, mix(first, last, way)), mGame.RunFrames(1);
    Input::Shared().LoseFocus(), mGame.RunFrames(10);
    EXPECT_EQ(Heard(), "") << "neither the slip nor the cancelled drag may change groups";
}

// More of the player's ships can join a running battle. The ship that is chosen must stay chosen.
TEST_F(BattleGesturesTest, ReinforcementsDoNotChangeASingleSelection) {
    const auto& chosen = View().Orders().SelectedShips();
    const auto comeAgain = [&] {
        CombatShipController& ship = *mOwn[2]->ShipController();
        mOwn[2]->Dispose();
        mGame.RunFrames(2);
        CombatView::Current()->OnCreateControllerObject(ship);
        ASSERT_TRUE(mGame.RunUntil([&] { return View().GetShipFromId(ship.ServerIndex()); }, 5));
        mOwn[2] = View().GetShipFromId(ship.ServerIndex());
    };
    comeAgain();
    EXPECT_EQ(chosen.size(), 3u);
    mGame.Tap(PixelOf(mOwn[0]->Pos()));
    ASSERT_TRUE(mGame.RunUntil([&] { return chosen.size() == 1; }, 5));
    comeAgain();
    EXPECT_EQ(chosen.size(), 1u);
}

// A fleet can return to its base in the middle of a battle there, or come to help. Its ships must be visible and have
// cards.
TEST_F(BattleGesturesTest, ReinforcementsAreVisibleAndHaveCards) {
    mGame.Server->Change([&](server::ServerOptions&, server::World&) {
        mGame.Server->GetBattles().Find("501")->Fight.Reinforce(0, battle::ReadShips("HUL_REB_BAT_MET_01"));
    });
    EXPECT_TRUE(mGame.RunUntil([] { return doors::RootView::Combat()->Ships().size() == 7; }, 15));
    EXPECT_TRUE(mGame.RunUntil([] { return Cards().size() == 4; }, 1));
}

// There is only room for six cards. A ship without a card gets the card of a lost ship.
TEST_F(BattleGesturesTest, ReinforcementsTakeTheCardsOfLostShips) {
    mGame.Server->Change([&](server::ServerOptions&, server::World&) {
        battle::Battle& fight = mGame.Server->GetBattles().Find("501")->Fight;
        for (int i = 0; i < 4; ++i) fight.Reinforce(0, battle::ReadShips("HUL_REB_BAT_MET_01"));
    });
    ASSERT_TRUE(mGame.RunUntil([] { return Cards().size() == 6; }, 15));
    ASSERT_TRUE(mGame.RunUntil([] { return doors::RootView::Combat()->Ships().size() == 10; }, 5));
    const auto isShown = [](const CombatShipController& ship) {
        return std::ranges::any_of(
            Cards(), [&](const SceneObject* card) { return card->Get<ContextPathComponent>()->Path() == ship.Path(); });
    };
    const CombatShipController& last = *doors::RootView::Combat()->Ships().back();
    ASSERT_FALSE(isShown(last));
    ShipVitals::Condition destroyed;
    destroyed.Health = 0;
    mOwn[1]->ShipController()->Vitals.Set(destroyed);
    EXPECT_TRUE(mGame.RunUntil([] { return GameRun::Texts().find("Lost") != std::string::npos; }, 2));
    EXPECT_TRUE(mGame.RunUntil([&] { return isShown(last); }, 8));
    EXPECT_EQ(Cards().size(), 6u);
    EXPECT_EQ(GameRun::Texts().find("Lost"), std::string::npos);
}

// Ships can already belong to a group when the server first reports them.
TEST_F(BattleGesturesTest, NumberKeySelectsTheGroupOfThatTab) {
    mGame.Server->Change([&](server::ServerOptions&, server::World&) {
        battle::Battle& fight = mGame.Server->GetBattles().Find("501")->Fight;
        fight.Reinforce(0, battle::ReadShips("HUL_REB_BAT_MET_01"));
        fight.Ships.back()->Group = 5;
    });
    ASSERT_TRUE(mGame.RunUntil([] { return Cards().size() == 4; }, 15));
    ASSERT_TRUE(mGame.RunUntil([] { return View().Orders().SelectedShips().size() == 4; }, 5));
    PressKey('6');
    EXPECT_EQ(View().Orders().SelectedShips().size(), 1u);
}

// The player can control the same ships on another device. The server then reports the changed setting.
TEST_F(BattleGesturesTest, AutoButtonFollowsTheOtherDevice) {
    const auto* button = InterfaceStage::Find("Auto/Round")->Get<MultiStateButton>();
    for (const bool isOn : {false, true}) {
        ClientSettingsManager::Inst().LoadServerSetting("combatHud.combatAI", isOn ? "true" : "false");
        mGame.RunFrames(2);
        EXPECT_EQ(button->Selected(), isOn);
    }
}

// A ship that leaves undamaged was sent away by the player, here or on another device. Only a damaged ship has fled,
// even if it was repaired on the way.
TEST_F(BattleGesturesTest, OnlyDamagedShipsAreShownAsFled) {
    const struct {
        float Least, Last;
        const char* Reads;
    } ROWS[] = {{0.9f, 0.9f, "Escaped"}, {0.2f, 0.6f, "has fled"}};
    size_t ship = 0;
    for (const auto& row : ROWS) {
        ShipVitals& vitals = mOwn[ship++]->ShipController()->Vitals;
        ShipVitals::Condition told;
        told.Health = row.Least;
        vitals.Set(told);
        mGame.RunFrames(2);
        told.Health = row.Last;
        told.HasEscaped = true;
        vitals.Set(told);
        EXPECT_TRUE(mGame.RunUntil([&] { return GameRun::Texts().find(row.Reads) != std::string::npos; }, 3))
            << row.Reads;
        EXPECT_EQ(GameRun::Texts().find("has fled") != std::string::npos, row.Least < 0.5f);
    }
}

// While the player watches another battle, a ship escapes from this one. Its card can exist longer than the ship.
TEST_F(BattleGesturesTest, CardMayOutliveAnEscapedShip) {
    const Ref<CombatShipController> ship(mOwn[0]->ShipController());
    ship->Vitals.Set({.Health = 0.2f, .Shield = {}, .HasEscaped = true});
    ship->Dispose();
    mGame.RunFrames(2);
    EXPECT_EQ(mGame.Log.Lines().find("UncaughtError"), std::string::npos);
}

// The player may write a letter during a battle, and type on after a tap on "Send".
TEST_F(BattleGesturesTest, KeysGiveNoOrdersWhileADialogCoversTheBattle) {
    PressKey(KeyCode::ESCAPE);
    ASSERT_NE(GameRun::Texts().find("Leave the battle?"), std::string::npos);
    mGame.Wait(1);
    for (const int key : {'1', 's'}) PressKey(key);
    EXPECT_EQ(Heard(), "");
    PressKey('q');
    EXPECT_EQ(Heard().find("active=True"), std::string::npos) << "no ability starts";
}

// When a battle begins, all ships are chosen.
TEST_F(BattleGesturesTest, ControlAndNumberGroupTheSelectedShips) {
    Input::Shared().AddKeyEvent({.Key = KeyCode::LEFT_CONTROL, .HasControl = true});
    Input::Shared().AddKeyEvent({.Key = '2', .HasControl = true});
    mGame.RunFrames(3);
    for (const int key : {int{'2'}, int{KeyCode::LEFT_CONTROL}})
        Input::Shared().AddKeyEvent({.IsDown = false, .Key = key});
    EXPECT_EQ(Heard(),
        "{unit=" + Name(*mOwn[0]) + ", groupIndex={index=1}}\n{unit=" + Name(*mOwn[2]) + ", groupIndex={index=1}}\n");
}

}  // namespace qd
