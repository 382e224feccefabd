// Tests the map of the player's planet, and the ways to get there.
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/Fleets/FleetOrder.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaSpawnerController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Maps/PlanetView.h"
#include "Game/Views/Maps/SectorView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

template <class View> bool IsShown() {
    const auto* view = dynamic_cast<const View*>(ISceneView::Current());
    return view && view->IsReady() && !doors::Hud::IsLoadingScreenActive();
}

// At every zoom and in every window size, a position on the screen must lead to the right position on the map, and
// back.
void CheckPlaces(GameRun& game, MetaView& view) {
    Random random(5);
    const Vector2 size = view.ShownController().Geometry().Size();
    view.GetScrollCamera()->StopLerp();
    for (const auto& [width, height] : {std::pair(1280, 800), std::pair(1024, 768), std::pair(1280, 1024)}) {
        Screen::SetSize(width, height);
        for (const float zoom : {0.f, 0.6f, 1.f}) {
            view.GetScrollCamera()->SetZoom(zoom);
            view.GetScrollCamera()->JumpTo(Vector2(random.Range(0.f, 1.f), random.Range(0.f, 1.f)) * size);
            game.RunFrames(2);
            for (int i = 0; i < 50; ++i) {
                const Vector2 pixel = Vector2(random.Range(0.f, 1.f), random.Range(0.f, 1.f)) * Vector2(width, height);
                const Vector2 place = view.ScreenToGamePos(pixel, view.GameCamera());
                ASSERT_TRUE(std::isfinite(place.x) && std::isfinite(place.y));
                EXPECT_LT(distance(*view.OnScreen(place), pixel), 4)
                    << place.x << " " << place.y << " at zoom " << zoom;
            }
        }
    }
}

// A tap on an empty place must choose that place.
void CheckEmptyPlaces(GameRun& game, PlanetView& view) {
    constexpr int STEP = 40, EDGE = 200;
    int count = 0;
    for (int x = EDGE; x < Screen::Width() - EDGE; x += STEP)
        for (int y = EDGE; y < Screen::Height() - EDGE; y += STEP) {
            const Vector2 pixel(x, y);
            const Rect around = Rect::Between(pixel - Vector2(STEP), pixel + Vector2(STEP));
            bool isFree = view.ShownController().Geometry().Contains(view.ScreenToGamePos(pixel, view.GameCamera()));
            view.ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
                isFree = isFree && !view.OnScreen(shown)->Overlaps(around);
            });
            if (!isFree) continue;
            EXPECT_FALSE(view.FindTouched(pixel)) << x << " " << y;
            if (count++) continue;
            for (int taps = 0; taps < 2; ++taps) game.Tap(pixel);  // a quick second tap mustn't send a fleet there
            EXPECT_TRUE(game.RunUntil([] { return GameRun::Texts().find("Bookmark") != std::string::npos; }, 3))
                << x << " " << y << "\n"
                << GameRun::Texts();
            EXPECT_FALSE(view.SelectedEntity());
            doors::Hud::SelectObject(nullptr);
        }
    EXPECT_GT(count, 5) << "the map must have empty places";
    EXPECT_EQ(game.CountInSession("ry lf"), 0u);
}

// A bookmarked object must still react to taps, also on its marker.
void CheckMarks(GameRun& game, PlanetView& view) {
    const auto* field = view.ShownController().FindObj<PlanetAsteroidController>(
        [](const PlanetAsteroidController&) { return true; });
    const ControlledEntity* shown = field ? view.GetEntityFromController(*field) : nullptr;
    ASSERT_TRUE(shown);
    MapBookmarks::Add(*field);
    ASSERT_TRUE(game.RunUntil([&] { return MapBookmarks::BookmarkOf(*field); })) << game.Log.Lines();
    view.GetScrollCamera()->JumpTo(field->Pos());
    game.Wait(1);
    game.Tap(view.OnScreen(*shown)->Center());
    EXPECT_TRUE(game.RunUntil([&] { return doors::Hud::IsCurrentContextTarget(*field); }, 3));
    EXPECT_TRUE(game.RunUntil([&] { return game.MenuOffers("Move") && game.MenuOffers("Dispose_Bookmark"); }, 3));
    doors::Hud::SelectObject(nullptr);
    MapBookmarks::BookmarkOf(*field)->Delete();
}

// A long press where several objects overlap asks which one is meant. Lifting the finger mustn't answer that.
void CheckLongPress(GameRun& game, PlanetView& view, const ControlledEntity& home) {
    const auto isAsked = [] { return UIManager::Inst().DialogPackageWithTagExistsAndVisible("MultiObjectSelect"); };
    const Ref<ProxyFleet> fleet = doors::RootView::Fleets()->GetFleetFromBaseId(Id::FIRST_FLEET);
    ASSERT_TRUE(FleetOrder::Move(home.Pos() + Vector2(50, 0), view.ShownController().MapId()).GiveTo(*fleet));
    const auto guest = [&] {
        return fleet->MetaFleet() && !fleet->MetaFleet()->IsMoving() ? view.GetEntityFromController(*fleet->MetaFleet())
                                                                     : nullptr;
    };
    ASSERT_TRUE(game.RunUntil([&] { return guest() && distance(guest()->Pos(), home.Pos()) < 100; }))
        << game.Log.Lines();
    const float zoom = view.GetScrollCamera()->GetZoom();
    view.GetScrollCamera()->JumpTo(home.Pos());
    view.GetScrollCamera()->SetZoom(1);  // at this zoom, one finger covers both objects
    game.Wait(2);                        // until the fleet has moved aside
    const Rect left = *view.OnScreen(home), right = *view.OnScreen(*guest());
    const Vector2 between((left.x + left.width + right.x) / 2, (left.Center().y + right.Center().y) / 2);
    // the list now chooses which fleet to escort, as a tap would
    doors::RootView::Fleets()->SetHasPendingEscort(true);
    Input::Shared().PressFinger(1, between);
    EXPECT_TRUE(game.RunUntil(isAsked, 5)) << left.x + left.width << " " << right.x;
    Input::Shared().ReleaseFinger(1, between);
    game.RunFrames(60);
    EXPECT_TRUE(isAsked() && !view.SelectedEntity());
    game.TapText("Vanguard · Level 3");
    const std::string refusal = doors::Popups::GetGenericPopupTag("fes");  // a fleet can't escort itself
    EXPECT_TRUE(game.RunUntil([&] { return UIManager::Inst().DialogPackageWithTagExistsAndVisible(refusal); }))
        << GameRun::Texts();
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    view.GetScrollCamera()->SetZoom(zoom);
}

// Drags a finger from the fleet to a place or an enemy, which must give an order. The last order leads to a battle.
void CheckDrawnOrders(GameRun& game, PlanetView& view) {
    const Ref<ProxyFleet> fleet = doors::RootView::Fleets()->GetFleetFromBaseId(Id::FIRST_FLEET);
    const auto there = [&] { return fleet->MetaFleet(); };
    const auto stand = [&](const Vector2& place) {
        FleetOrder::Move(place, view.ShownController().MapId()).GiveTo(*fleet);
        ASSERT_TRUE(game.RunUntil([&] {
            return there() && !there()->IsMoving() && distance(there()->Pos(), place) < 50;
        })) << game.Log.Lines();
        view.GetScrollCamera()->JumpTo(place);
        game.Wait(1);  // until the fleet has moved aside
    };
    const auto seen = [&] { return view.OnScreen(*view.GetEntityFromController(*there()))->Center(); };
    stand(view.HomePos() + Vector2(-150, 0));
    Vector2 free;
    for (float angle = 3; angle < 9; angle += 0.3f) {
        constexpr float AWAY = 150, AROUND = 50;  // pixels that must be free, since other fleets move during the drag
        free = seen() + AWAY * Vector2(std::cos(angle), std::sin(angle));
        bool isFree = true;
        view.ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
            isFree = isFree && !view.OnScreen(shown)->Overlaps(Rect::Between(free - AROUND, free + AROUND));
        });
        if (isFree) break;
    }
    const Vector2 goal = view.ScreenToGamePos(free, view.GameCamera());
    game.Drag(seen(), free);
    EXPECT_TRUE(game.RunUntil([&] { return there() && distance(there()->Pos(), goal) < 60; }, 5))
        << seen().x << " " << seen().y << " to " << free.x << " " << free.y << game.Log.Lines();

    const auto* foe = view.ShownController().FindObj<MetaFleetController>(
        [](const MetaFleetController& each) { return each.IsOwnedByNobody() && each.Level.Get() == 1; });
    ASSERT_TRUE(foe);
    const std::string id = foe->Id();
    stand(foe->Pos() + Vector2(150, 0));
    game.Drag(seen(), view.OnScreen(*view.GetEntityFromController(*foe))->Center());
    EXPECT_TRUE(game.RunUntil([&] { return !there() || there()->TargetId() == id || there()->IsInBattle(); }, 5))
        << game.Log.Lines();
}

}  // namespace

TEST(PlanetViewRun, ShowsThePlayersPlanetAndLeadsToTheSectorAndBack) {
    GameRun game([](server::ServerOptions& options, server::World&) { options.AreFlightsInstant = true; });
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    Screen::SetSize(1280, 800);
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive() && doors::Maps::HomePlanet() > 0; }));
    game.TapPart("Planet");
    ASSERT_TRUE(game.RunUntil(&IsShown<PlanetView>)) << game.Log.Lines();
    game.RunFrames(60);

    PlanetView& view = *PlanetView::Current();
    const auto* home = view.ShownController().FindObj<PlanetBaseController>(
        [](const PlanetBaseController& base) { return base.IsOwnedByLocalPlayer(); });
    ASSERT_TRUE(home);
    const ControlledEntity* entity = view.GetEntityFromController(*home);
    ASSERT_TRUE(entity && entity->HasDisplay());
    game.Tap(view.OnScreen(*entity)->Center());
    EXPECT_TRUE(game.RunUntil([&] { return doors::Hud::IsCurrentContextTarget(*home) && entity->IsSelected(); }, 3));
    doors::Hud::SelectObject(nullptr);
    const Rect seen = *view.OnScreen(*entity);
    EXPECT_EQ(view.FindTouched(seen.Center() + Vector2(0, seen.height / 2 + 10)), entity)
        << "a tap slightly beside the base must select it";
    game.RunFrames(30);
    CheckEmptyPlaces(game, view);
    CheckMarks(game, view);
    CheckLongPress(game, view, *entity);

    // The map is a ring around the planet. The camera must take the shorter way.
    ScrollCamera& scroll = *view.GetScrollCamera();
    const float width = view.ShownController().Geometry().Size().x;
    scroll.JumpTo({10, 100});
    scroll.LerpTo({width - 10, 100}, 0.2f);
    for (int i = 0; i < 30; ++i) {
        game.RunFrames(1);
        EXPECT_LT(std::abs(view.ShortestWay({0, 100}, scroll.CurrentGamePos()).x), 11);
    }
    CheckPlaces(game, view);

    Screen::SetSize(1280, 800);
    game.TapPart("Sector");
    ASSERT_TRUE(game.RunUntil(&IsShown<SectorView>)) << game.Log.Lines();
    game.RunFrames(60);
    CheckPlaces(game, *SectorView::Current());
    Screen::SetSize(1280, 800);
    game.RunFrames(2);
    // Measures the changes of view after each view was loaded once.
    for (const std::string_view way : {"Base", "Planet", "Sector", "Base", "Sector", "Planet", "Base"}) {
        const double start = Clock::Seconds();
        game.TapPart(way);
        ASSERT_TRUE(game.RunUntil([&] {
            if (way == "Base") return doors::RootView::IsInBase() && !doors::Hud::IsLoadingScreenActive();
            return way == "Planet" ? IsShown<PlanetView>() : IsShown<SectorView>();
        }));
        RecordProperty("seconds-" + std::string(way), fmt::format("{:.2f}", Clock::Seconds() - start));
        std::cout << way << fmt::format(" {:.2f} s", Clock::Seconds() - start) << std::endl;
    }

    game.TapPart("Planet");
    ASSERT_TRUE(game.RunUntil(&IsShown<PlanetView>)) << game.Log.Lines();
    CheckDrawnOrders(game, *PlanetView::Current());
}

// Menus need to know whether the chosen fleet is there.
TEST(PlanetViewRun, FleetAtHomeIsKnownEachTimeTheMapOpens) {
    GameRun game;
    PlayedSteps(game).Play("fast-fleets; close; go 101; go -1; go 101; wait 1");
    EXPECT_EQ(Context::Root().GetValueOrElse("meta.contextMenu.selectedFleetOnMap", 0), 1);
}

// Some servers describe a planet's look only in the map of its sector, not in the planet's own map.
TEST(PlanetViewRun, UsesThePlanetPictureNamedByTheSector) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    game.Server->Change(
        [](server::ServerOptions&, server::World& world) { world.Players().front()->Base.Home.Look = "PlanetC"; });
    doors::Views::RequestMetaView(doors::Maps::HomePlanet(), nullptr);
    ASSERT_TRUE(game.RunUntil(&IsShown<PlanetView>)) << game.Log.Lines();
    ASSERT_FALSE(static_cast<PlanetController&>(PlanetView::Current()->ShownController()).PlanetBackground());
    EXPECT_TRUE(game.RunUntil([] { return World::Current().Find("HomePlanet") != nullptr; }, 5)) << game.Log.Lines();
}

TEST(PlanetViewRun, AppearsAgainAfterThePlayersBaseHasMoved) {
    GameRun game;
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    const int planet = doors::Maps::HomePlanet();
    const auto move = [&](int to) {
        game.Server->ForPlayers([=](server::GatewaySession& session) {
            session.SendLines("mid," + ToText(to) + ",1000,105,4000,210,PlanetC;8899AA;3;StarA;FFEEAA\n");
        });
        return game.RunUntil([=] { return doors::Maps::HomePlanet() == to; });
    };
    const auto isWhole = [] {
        return IsShown<PlanetView>() && !PlanetView::Current()->ShownController().IsDisposed()
            && PlanetView::Current()->ShownController().InitialDataLoaded();
    };
    doors::Views::RequestMetaView(planet, nullptr);
    EXPECT_TRUE(move(planet + 1));  // while the map is being loaded
    EXPECT_TRUE(game.RunUntil(isWhole)) << game.Log.Lines();
    EXPECT_TRUE(move(planet));  // while the map is visible
    EXPECT_TRUE(game.RunUntil(isWhole, 10)) << game.Log.Lines();
}

}  // namespace qd
