// Tests the menu on maps: for everything that can be tapped there, and for what is visible when a map opens.
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/Hud/HudFlyouts.h"
#include "Game/Views/Maps/SectorView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/Clock.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/UnreadableNames.h"
#include "Tests/Support/UnreadableTexts.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

Rect InUnits(const Rect& pixels) {
    return Rect::Between(Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixels.Min(), 0})),
        Vector2(WidgetHelper::WidgetScreenSpaceToWorld({pixels.Max(), 0})));
}

bool IsOnDisplay(const Rect& area) {
    std::vector<Rect> parts;
    HudObstacle::AddAllVisible(parts);
    return std::ranges::any_of(parts, [&](const Rect& part) { return part.Overlaps(area); });
}

struct MapMenuRun : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        ASSERT_TRUE(
            Game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive() && doors::Maps::HomeSector() > 0; }));
        Menu = InterfaceRoot::All().front()->Object().GetInSubtree<ContextMenuController>(Inactive::INCLUDE);
        ASSERT_TRUE(Menu);
    }

    void GoTo(int map) {
        doors::Views::RequestMetaView(map, nullptr);
        ASSERT_TRUE(Game.RunUntil([&] {
            return doors::Views::CurrentMapId() == map && MetaView::Current() && MetaView::Current()->IsReady()
                && !doors::Hud::IsLoadingScreenActive();
        })) << map;
        Game.Wait(1);  // until the camera has stopped
    }

    static Rect Window() {
        const Vector2 screen = InterfaceRoot::All().front()->Size();
        return {-screen.x / 2, -screen.y / 2, screen.x, screen.y};
    }

    static MetaObjectController* Foe() {  // returns any enemy on the current map, or null
        MetaObjectController* foe = nullptr;
        MetaView::Current()->ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
            if (object.GetContextMenuTag() == "Ivra") foe = shown.Shown();
        });
        return foe;
    }

    GameRun Game;
    ContextMenuController* Menu = nullptr;
};

}  // namespace

TEST_F(MapMenuRun, StandsBesideItsTarget) {
    for (const auto& [width, height] : {std::pair(1024, 768), std::pair(1280, 1024), std::pair(1600, 900)}) {
        Screen::SetSize(width, height);
        Game.RunFrames(2);
        for (const int map : {doors::Maps::HomeSector(), doors::Maps::HomePlanet()}) {
            const std::string where = fmt::format("map {} at {} x {}", map, width, height);
            GoTo(map);
            if (HasFatalFailure()) return;
            const MetaView& view = *MetaView::Current();
            const Rect window = Window();
            std::vector<MetaObjectController*> things;
            view.ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
                const Rect area = InUnits(*view.OnScreen(shown));
                const bool isInSight = window.Contains(area.Min()) && window.Contains(area.Max()) && !IsOnDisplay(area);
                if (isInSight) things.push_back(shown.Shown());
                const std::string tag = shown.Shown()->Node().GetValueOrElse("type.tag", "");
                EXPECT_TRUE(isInSight || tag != "Planet") << where << ": all planets must be visible at first";
            });
            EXPECT_GT(things.size(), 2U) << where;
            for (MetaObjectController* thing : things) {
                const std::string what = where + ", " + thing->Id();
                const ControlledEntity* shown = view.GetEntityFromController(*thing);
                ASSERT_TRUE(shown) << what;
                doors::Hud::SelectObject(thing);
                const auto isBeside = [&] {
                    const Vector2 middle = InUnits(*view.OnScreen(*shown)).Center();
                    return std::ranges::none_of(Menu->Areas(), [&](const Rect& part) { return part.Contains(middle); });
                };
                int hidden = 0;
                Game.RunFrames(1);
                // waits a little, since the menu may still be moving to a better place
                Game.RunUntil([&] { return hidden += !isBeside(), false; }, 0.3);
                EXPECT_EQ(hidden, 0) << what << " is hidden by its menu in some frames";
                ASSERT_EQ(Menu->Areas().size(), 2U) << what;
                for (const Rect& part : Menu->Areas())
                    EXPECT_TRUE(window.Contains(part.Min()) && window.Contains(part.Max()))
                        << what << ": " << part.x << " " << part.y << ", " << part.width << " wide";
                doors::Hud::SelectObject(nullptr);
                Game.RunFrames(1);
            }
        }
    }
}

TEST_F(MapMenuRun, VictoryPictureMakesRoomForIt) {
    PlayedSteps(Game).Play(
        "fast-fleets; go 101; wait 1; fight FLT_02; battle; wait 2; win; wait 5; object Tova Lind; wait 1");
    ASSERT_FALSE(Menu->Areas().empty());
    for (const Rect& part : HudObstacle::VisibleAreas())
        EXPECT_FALSE(part.Overlaps(Menu->Areas()[0]))
            << "the name in the menu must not cover the part of the HUD at " << part.x << " " << part.y;
}

// The menu must find a place wherever its target is, even beside the buttons at the screen's edges, and while the
// target moves.
TEST_F(MapMenuRun, FindsRoomAnywhereOnTheScreen) {
    constexpr float STEP = 20, TARGET = 56, NEAR = 20, FLIES = 60, TOUCH = 6;
    constexpr int RARE = 50;  // how many places may fail: sometimes no place is free for the whole time
    for (const auto& [width, height] :
        {std::pair(1024, 768), std::pair(1280, 800), std::pair(1280, 1024), std::pair(1600, 900)}) {
        Screen::SetSize(width, height);
        Game.RunFrames(2);
        GoTo(doors::Maps::HomePlanet());
        if (HasFatalFailure()) return;
        MetaObjectController* foe = Foe();
        ASSERT_TRUE(foe);
        RoomForMenu room;
        HudObstacle::AddAllVisible(room.Obstacles);
        doors::Hud::SelectObject(foe);
        Game.Wait(0.5f);
        const Vector2 buttons(Menu->m_Actions->LocalPosition());
        room.Menu = {.HalfName = Menu->Areas()[0].width / 2,
            .Reach = {buttons.x - Menu->Areas()[1].x, Menu->Areas()[1].Max().x - buttons.x},
            .Information = static_cast<float>(Menu->InfoPanel->FinalHeight()),
            .HalfScreen = Window().Size() * 0.5f};
        doors::Hud::SelectObject(nullptr);
        const Rect window = Window();
        const Vector2 half = Vector2(TARGET, TARGET * 0.8f);
        int places = 0, covering = 0;
        std::map<std::string, std::vector<std::string>> bad;
        for (float y = window.y + half.y; y < window.Max().y - half.y; y += STEP)
            for (float x = window.x + half.x; x < window.Max().x - half.x; x += STEP) {
                const Rect target = Rect::Between(Vector2(x, y) - half, Vector2(x, y) + half);
                if (std::ranges::any_of(room.Obstacles, [&](const Rect& part) { return part.Overlaps(target); }))
                    continue;
                ++places;
                RoomForMenu::Side side;
                room.Choose(side, true, target, {});
                float apart = 1e9f;
                const auto note = [&](const char* what, bool isBad) {
                    if (isBad) bad[what].push_back(fmt::format("{:.0f} {:.0f}", x, y));
                };
                for (const Rect& area : room.AreasOf(room.NameAndButtonsAt(side, target))) {
                    if (area.width <= 0) continue;
                    apart = std::min(
                        apart, length(max(max(area.Min() - target.Max(), target.Min() - area.Max()), Vector2(0))));
                    const Vector2 shared = area.Intersection(target).Size();
                    note("hides its target", shared.x * shared.y > 100);
                    note("lies on the HUD",
                        std::ranges::any_of(room.Obstacles, [&](const Rect& part) { return part.Overlaps(area); }));
                    note("isn't on the screen", !window.Contains(area.Min()) || !window.Contains(area.Max()));
                }
                note("isn't near its target", apart > NEAR);
                for (const float way : {-FLIES, FLIES}) {
                    const Vector2 flight[] = {{way, 0}, {2 * way, 0}, {3 * way, 0}, {4 * way, 0}, {5 * way, 0}};
                    room.Choose(side, true, target, flight);
                    const auto areas = room.AreasOf(room.NameAndButtonsAt(side, target));
                    covering += std::ranges::any_of(room.Obstacles, [&](const Rect& part) {
                        return std::ranges::any_of(areas, [&](const Rect& area) {
                            const Vector2 shared = part.Intersection(area).Size();
                            return std::min(shared.x, shared.y) > TOUCH;
                        });
                    });
                }
            }
        EXPECT_GT(places, 500);
        EXPECT_LT(covering, places / RARE)
            << width << " x " << height << ": the menu covers the HUD at too many places while its target flies";
        for (const auto& [what, where] : bad)
            ADD_FAILURE() << width << " x " << height << ": it " << what << " at " << where.size() << " of " << places
                          << " places: " << fmt::format("{}", fmt::join(where, ", "));
    }
}

// A fleet at home isn't visible on the map. The text of its menu can be as wide as three buttons.
TEST_F(MapMenuRun, MenuOfAFleetAtHomeCoversNoFleetTabs) {
    const auto fleets = doors::RootView::Fleets()->ProxyFleets();
    const auto hurt = std::ranges::find_if(
        fleets, [](const Ref<ProxyFleet>& each) { return each->Node().GetValueOrElse("health", 1.f) < 1; });
    ASSERT_NE(hurt, fleets.end());
    doors::Hud::SelectObject(hurt->Get());
    Game.Wait(0.5f);
    Game.PressMenu("Repair");
    ASSERT_TRUE(Game.RunUntil([&] { return Menu->InfoPanel->FinalHeight() > 0; })) << GameRun::Texts();
    PlayedSteps(Game).Play("pass -600");  // gives the flight more time, so that it doesn't end during the test
    for (const int map : {0, doors::Maps::HomePlanet()})
        for (const auto& [width, height] : {std::pair(1024, 768), std::pair(1280, 800), std::pair(1600, 900)}) {
            const std::string where = fmt::format("map {} at {} x {}", map, width, height);
            Screen::SetSize(width, height);
            Game.RunFrames(2);
            if (map) GoTo(map);
            if (HasFatalFailure()) return;
            if (!doors::Hud::IsCurrentContextTarget(**hurt)) doors::Hud::SelectObject(hurt->Get());
            Game.Wait(0.5f);
            ASSERT_GT(Menu->InfoPanel->FinalHeight(), 0) << where;
            const Rect panel = Menu->InfoPanel->Object().Get<InterfaceElement>()->WorldRect();
            EXPECT_TRUE(Window().Contains(panel.Min()) && Window().Contains(panel.Max())) << where;
            for (const Ref<ProxyFleet>& each : fleets)
                if (const std::optional<Rect> tab = doors::Hud::TabOf(*each)) {
                    EXPECT_FALSE(tab->Overlaps(panel)) << where << ": it covers " << each->Id();
                }
        }
}

TEST_F(MapMenuRun, LongFleetNamesCoverNoFleetTabs) {
    for (const Ref<ProxyFleet>& fleet : doors::RootView::Fleets()->ProxyFleets())
        fleet->Node().SetItem("name", std::string(16, 'W'));
    for (const int map : {0, doors::Maps::HomePlanet()}) {
        if (map) GoTo(map);
        if (HasFatalFailure()) return;
        for (const Ref<ProxyFleet>& fleet : doors::RootView::Fleets()->ProxyFleets()) {
            const std::optional<Rect> tab = doors::Hud::TabOf(*fleet);
            if (!tab) continue;
            if (!doors::Hud::IsCurrentContextTarget(*fleet)) doors::Hud::SelectObject(fleet.Get());
            Game.Wait(0.5f);
            ASSERT_FALSE(Menu->Areas().empty()) << map;
            const Rect name = Menu->Areas()[0];
            EXPECT_GT(name.width, 300) << fleet->Id();
            EXPECT_TRUE(Window().Contains(name.Min()) && Window().Contains(name.Max())) << map << ", " << fleet->Id();
            EXPECT_FALSE(tab->Overlaps(name)) << map << ", " << fleet->Id();
        }
    }
}

// Taps at many places of a full map, on which players have long names. No menu may cover the display or its own target,
// a route must show its flight time, and all names must be readable.
TEST_F(MapMenuRun, EachTapShowsAReadableMenu) {
    constexpr float STEP = 150, TOUCH = 4, AROUND_MENU = 24, SETTLES = 0.6f;
    constexpr size_t BY_CHANCE = 2;  // so many taps may fail, since fleets fly into the picture by chance
    Game.Speed = 10;
    Game.Server->Change([&](server::ServerOptions&, server::World&) {
        server::MapPlan& plan = Game.Server->GetPlan();
        for (int i = 0; i < plan.CountCaptains(); ++i)
            plan.Rename(server::MapPlan::FIRST_CAPTAIN + i, fmt::format("Wwwwwwwwwwwwww{:02}", i));
    });
    SceneObject& interface = InterfaceRoot::All().front()->Object();
    constexpr int WIDTH = 1024, HEIGHT = 768;  // the smallest window, which has the least room
    Screen::SetSize(WIDTH, HEIGHT);
    for (const int map : {doors::Maps::HomeSector(), doors::Maps::HomePlanet()}) {
        GoTo(map);
        if (HasFatalFailure()) break;
        interface.GetInSubtree<HudFlyoutManager>()->OpenFlyout("missions");
        Game.Wait(SETTLES);
        std::vector<Rect> buttons;
        HudObstacle::AddAllVisible(buttons);
        for (const Rect& button : buttons)
            EXPECT_TRUE(std::ranges::any_of(
                HudObstacle::VisibleAreas(), [&](const Rect& part) { return part.Contains(button.Center()); }))
                << "map " << map << ": a tap that misses the button at " << button.x << " " << button.y
                << " would open a menu";
        MetaView& view = *MetaView::Current();
        std::map<std::string, std::vector<std::string>> bad;
        int menus = 0;
        for (float y = STEP / 4; y < static_cast<float>(HEIGHT); y += STEP)
            for (float x = STEP / 4; x < static_cast<float>(WIDTH); x += STEP) {
                if (HitArea::FindAt({Vector2(WidgetHelper::WidgetScreenSpaceToWorld({x, y, 0})), 0})) continue;
                Game.Tap({x, y});
                Game.Wait(SETTLES);
                if (!doors::Hud::IsContextMenuOpen()) continue;
                ++menus;
                const auto note = [&](const std::string& what, bool isBad) {
                    if (isBad) bad[what].push_back(fmt::format("{:.0f} {:.0f}", x, y));
                };
                const std::vector<Rect> parts = HudObstacle::VisibleAreas();
                const auto covers = [&](const Rect& area, float touch) {
                    return std::ranges::any_of(parts, [&](const Rect& part) {
                        const Rect both = part.Intersection(area);
                        return both.width > touch && both.height > touch;
                    });
                };
                note("the menu lies on the HUD",
                    std::ranges::any_of(Menu->Areas(), [&](const Rect& area) { return covers(area, AROUND_MENU); }));
                const std::optional<LitSpot> spot = view.MenuTargetSpot();
                note("nothing is seen of what it is about", !spot);
                if (spot) {
                    const Vector2 seen(WidgetHelper::WorldToWidgetPosition({spot->Middle, 0}));
                    note("the HUD lies on what it is about", covers(Rect::Between(seen - TOUCH, seen + TOUCH), TOUCH));
                }
                const std::string time = Context::Root().Process("[/contextMenu.flightTime:c]");
                bool isTold = !view.PointOfPreview(0.5f)
                    || Context::Root().GetValueOrElse("contextMenu.flightTime", 0.f) <= 0;
                view.Labels().ForEachReadable([&](std::string_view text, const Rect&) { isTold |= text == time; });
                note("the route has no flight time", !isTold);
                if (const std::string before = UnreadableNames(interface); !before.empty()) {
                    Game.Wait(SETTLES);
                    const std::string after = UnreadableNames(interface);
                    for (const std::string_view line : Split(before, '\n'))
                        note(std::string(line), !line.empty() && after.find(line) != after.npos);
                }
                doors::Hud::SelectObject(nullptr);
                Game.RunFrames(2);
            }
        EXPECT_GT(menus, 10);
        for (const auto& [what, where] : bad)
            EXPECT_LE(where.size(), BY_CHANCE)
                << "map " << map << " at " << WIDTH << " x " << HEIGHT << ": " << what << " after " << where.size()
                << " of " << menus << " taps: " << fmt::format("{}", fmt::join(where, ", "));
    }
    Game.Speed = 1;
}

// While fleets move, menus are open and somebody speaks, all names and flight times must stay readable.
TEST_F(MapMenuRun, NamesStayReadableWhileFleetsMove) {
    constexpr float LASTING = 0.5f;  // seconds; a text that disappears may overlap a new one for a moment
    constexpr size_t MENUS = 3;
    Screen::SetSize(1024, 768);
    Game.RunFrames(2);
    SceneObject& interface = InterfaceRoot::All().front()->Object();
    for (const int map : {doors::Maps::HomeSector(), doors::Maps::HomePlanet()}) {
        GoTo(map);
        if (HasFatalFailure()) return;
        std::vector<WeakRef<MetaObjectController>> things{nullptr};
        MetaView::Current()->ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
            if (things.size() <= MENUS) things.emplace_back(shown.Shown());
        });
        for (const auto& thing : things) {
            doors::Hud::SelectObject(thing.Get());
            Game.Wait(LASTING);
            const std::string before = UnreadableNames(interface);
            if (!before.empty()) Game.Wait(LASTING);
            for (const std::string_view line : Split(before, '\n'))
                EXPECT_TRUE(line.empty() || UnreadableNames(interface).find(line) == std::string::npos)
                    << line << ", map " << map;
        }
    }
    doors::Hud::SelectObject(nullptr);
    Context& talk = *Context::Root().Get("dialog.tut");
    for (const char* side : {"left", "right"}) talk.SetItem(std::string(side) + ".person", "sybil");
    talk.SetItem("left.text", "Whoever lives there has been there longer than we have. They never say good morning.");
    talk.SetItem("right.text", "I have counted their ships for you. Then I have counted ours.");
    Game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendLines(
            "nsc,L7\ncrs,L7,1,test,1,loadLibrary,`base\n"
            "crs,L7,2,test,1,loadDialogNoContext,`conversation,`UIAssets/Templates/NUX/Common/"
            "Conversation.template\n");
    });
    for (const int isSmall : {0, 1}) {
        talk.SetItem("isSmall", isSmall);
        Game.Wait(4);
        ASSERT_NE(GameRun::Texts().find("good morning"), std::string::npos) << Game.Log.Lines();
        EXPECT_EQ(UnreadableNames(interface), "") << isSmall;
    }
}

// If many fleets are close together, not all names are shown. The mouse must show the name of the fleet at which it
// points.
TEST_F(MapMenuRun, MouseShowsTheNameOfTheFleetUnderIt) {
    GoTo(doors::Maps::HomePlanet());
    MetaView& view = *MetaView::Current();
    constexpr int FIRST = 60000, LAST = 60019;
    const int map = view.ShownController().MapId();
    const auto idOf = [&](int number) { return fmt::format("{}:{}", map, number); };
    for (int i = FIRST; i <= LAST; ++i) {
        const Vector2 pixel(400 + 10 * (i - FIRST), 310);
        const Vector2 place = view.ScreenToGamePos(pixel, view.GameCamera());
        for (const std::string& line :
            {fmt::format("t,{},FleetIVRA03", idOf(i)), fmt::format("ac,{},1,{},0,{},FLT_01", idOf(i), i, map),
                fmt::format("an,{},none,1,N{},1,0:0,0,", idOf(i), i), fmt::format("av,{},1,0,0,0,1", idOf(i)),
                fmt::format("i,{},{:.0f},{:.0f},0", idOf(i), place.x, place.y), fmt::format("end,{}", idOf(i))})
            view.ShownController().Dispatch(Split(line, ','));
    }
    Game.Wait(5);
    const auto isRead = [&](int number) {
        bool is = false;
        view.Labels().ForEachReadable(
            [&](std::string_view text, const Rect&) { is |= text.find(fmt::format("N{}", number)) != text.npos; });
        return is;
    };
    const auto placeOf = [&](int number) {
        const auto* fleet = view.ShownController().FindObj<MetaObjectController>(
            [&](const MetaObjectController& each) { return each.Id() == idOf(number); });
        return view.OnScreen(*view.GetEntityFromController(*fleet))->Center();
    };
    // Fleets behind the HUD, at its edge or out of the picture never have a name.
    const auto isInTheOpen = [](const Vector2& pixel) {
        constexpr float MARGIN = 100;
        const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
        const Vector2 place(WidgetHelper::WidgetScreenSpaceToWorld({pixel, 0}));
        return pixel.x > MARGIN && pixel.y > MARGIN && pixel.x < width - MARGIN && pixel.y < height - MARGIN
            && std::ranges::none_of(
                HudObstacle::VisibleAreas(),
                [&](const Rect& area) { return distance(clamp(place, area.Min(), area.Max()), place) <= MARGIN; });
    };
    int nameless = FIRST;
    while (nameless <= LAST && (isRead(nameless) || !isInTheOpen(placeOf(nameless)))) ++nameless;
    ASSERT_LE(nameless, LAST) << "at least one fleet must have no room for its name";
    // The fleets fly, so the mouse follows this one until the map has looked where it points.
    for (int frame = 0; frame < 30 && !isRead(nameless); ++frame) {
        Input::Shared().MoveMouse(placeOf(nameless));
        Game.RunFrames(1);
    }
    EXPECT_TRUE(isRead(nameless)) << nameless;
}

// A tap on something near the edge moves the camera. The menu must move along with its target.
TEST_F(MapMenuRun, StaysBesideItsTargetWhenTheCameraMoves) {
    // `NEAR` is in units, the others are shares of the screen
    constexpr float NEAR = 160, LOWER = 0.1f, AT_EDGE = 0.435f;
    Screen::SetSize(1600, 900);
    GoTo(doors::Maps::HomePlanet());
    if (HasFatalFailure()) return;
    MetaView& view = *MetaView::Current();
    MetaObjectController* foe = nullptr;
    view.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
        if (object.GetContextMenuTag() == "Ivra") foe = shown.Shown();
    });
    ASSERT_TRUE(foe);
    const ControlledEntity* shown = view.GetEntityFromController(*foe);
    ASSERT_TRUE(shown);
    const Vector2 window = view.GameCamera().TargetSize();
    const auto seen = [&] { return view.OnScreen(*shown)->Center(); };
    for (const int side : {-1, 1}) {
        Vector2 middle = foe->Pos() + Vector2(0, LOWER * 2 * view.GameCamera().Size());
        do {
            middle.x -= 10 * view.InterfaceUnit() * static_cast<float>(side);
            view.GetScrollCamera()->JumpTo(middle);
            Game.RunFrames(1);
        } while (std::abs(seen().x / window.x - 0.5f) < AT_EDGE);
        Game.Tap(seen());
        Game.Wait(1.5f);
        ASSERT_TRUE(doors::Hud::IsCurrentContextTarget(*foe)) << side;
        const Vector2 place = InUnits(*view.OnScreen(*shown)).Center();
        const Rect buttons = Menu->Areas()[1];
        EXPECT_LT(distance(clamp(place, buttons.Min(), buttons.Max()), place), NEAR) << side;
        doors::Hud::SelectObject(nullptr);
    }
}

// A fleet makes a detour round bases. Its menu mustn't cover it there.
TEST_F(MapMenuRun, DoesNotCoverTheDetourOfItsFleet) {
    constexpr float BEYOND = 260, SECONDS = 12, PASSES = 2;  // units, seconds, and the number of detours
    PlayedSteps(Game).Play("launch 60");
    GoTo(doors::Maps::HomePlanet());
    if (HasFatalFailure()) return;
    const MetaView& view = *MetaView::Current();
    const auto fleets = doors::RootView::Fleets();
    Ref<MetaFleetController> own;
    for (const Ref<ProxyFleet>& each : fleets->ProxyFleets())
        if (MetaFleetController* there = view.FindFleet(*each)) own = there, fleets->SelectFleet(each->Id());
    ASSERT_TRUE(own);
    Game.Speed = 3;
    for (const float side : {1.f, -1.f}) {
        doors::Hud::SelectObject(nullptr);
        doors::Hud::SendFleet(nullptr, view.HomePos() + Vector2(side * BEYOND, 0) * view.UnitOnMap());
        ASSERT_TRUE(Game.RunUntil([&] { return own->IsMoving(); }, 5)) << Game.Log.Lines();
        doors::Hud::SelectObject(own.Get());
        const double begins = Clock::Seconds();
        double last = begins, hidden = 0;
        Game.RunUntil(
            [&] {
                const Vector2 middle = InUnits(*view.OnScreen(*view.GetEntityFromController(*own))).Center();
                const double now = Clock::Seconds(), passed = now - std::exchange(last, now);
                if (std::ranges::any_of(Menu->Areas(), [&](const Rect& part) { return part.Contains(middle); }))
                    hidden += passed;
                return now > begins + SECONDS;
            },
            SECONDS);
        EXPECT_LT(hidden, PASSES) << side;
    }
    Game.Speed = 1;
}

TEST_F(MapMenuRun, FollowsItsTargetAndClosesWithIt) {
    GoTo(doors::Maps::HomePlanet());
    if (HasFatalFailure()) return;
    MetaView& view = *MetaView::Current();
    const Rect window = Window();
    MetaObjectController* chosen = nullptr;
    view.ForAllShown([&](MetaObject& shown, const MetaObjectController&) {
        if (window.Contains(InUnits(*view.OnScreen(shown)).Center())) chosen = shown.Shown();
    });
    ASSERT_TRUE(chosen);
    const auto isOpen = [&] { return doors::Hud::IsCurrentContextTarget(*chosen); };
    const auto move = [&](float along) {
        ScrollCamera& camera = *view.GetScrollCamera();
        camera.StopLerp();
        camera.JumpTo(chosen->Pos() + Vector2(along * view.ShownController().Geometry().Size().x, 0));
        Game.RunFrames(5);
    };
    doors::Hud::SelectObject(chosen);
    move(0.02f);
    EXPECT_TRUE(isOpen());
    move(0.4f);
    EXPECT_FALSE(isOpen()) << "the menu must close once its target is under the HUD";

    doors::Hud::SelectObject(chosen);  // chooses the fleet without a tap on it, as a list does
    Game.RunFrames(5);
    EXPECT_TRUE(isOpen());
    EXPECT_TRUE(Game.RunUntil([&] { return view.MenuTargetSpot().has_value(); }, 3))
        << "the camera must move to the target of the menu";

    Game.Server->ForPlayers([&](server::GatewaySession& session) {
        session.SendMapLines(doors::Maps::HomePlanet(), "r," + chosen->Id() + "\n");
    });
    EXPECT_TRUE(Game.RunUntil([&] { return Menu->Areas().empty(); }, 5))
        << "the menu must close when its target leaves the map";
}

TEST_F(MapMenuRun, ShowsWhatAFleetResists) {
    GoTo(doors::Maps::HomePlanet());
    if (HasFatalFailure()) return;
    MetaObjectController* foe = Foe();
    ASSERT_TRUE(foe);
    foe->Node().SetItem("fleetTemplate.resistanceKey", "thick");
    Game.Server->Change([](server::ServerOptions& options, server::World&) { options.Unanswered = "drd"; });
    doors::Hud::SelectObject(foe);
    EXPECT_TRUE(Game.RunUntil([&] { return Game.CountInSession("drd thick") == 1; }, 5)) << Game.Log.Lines();
    EXPECT_EQ(GameRun::Texts().find("Resists"), std::string::npos);
    Game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("drd,thick,DMG_PYRO:0.5\n"); });
    EXPECT_TRUE(Game.RunUntil([] { return GameRun::Texts().find("Resists Explosive") != std::string::npos; }, 5))
        << GameRun::Texts();
}

// A damaged fleet returns after a battle, and its menu must offer both that and the repair, in different places.
TEST_F(MapMenuRun, HighlightsCallingBackADamagedFleet) {
    PlayedSteps(Game).Play(
        "close; fast-fleets; go 101; launch 60; wait 2; ship-health 0.5; go 101; object Vanguard; wait 1");
    EXPECT_EQ(InterfaceStage::Find("Recall/Round")->Get<Sprite>()->Name(), "round.first");
    EXPECT_EQ(UnreadableTexts(*InterfaceStage::Find("ContextMenu(Clone)")), "");
}

TEST_F(MapMenuRun, DoesNotHighlightAttacksOnFriends) {
    constexpr int MAIN = 96;  // width of the large button
    PlayedSteps steps(Game);
    steps.Play("fast-fleets; bridge 5; event-day 3; lead-alliance; reload; wait 2; close; go 101");
    // the first one is in the player's alliance, the second one in a friendly alliance
    for (const char* friendly : {"Tariq Haddad", "Anouk Perrin"}) {
        steps.Play("object " + std::string(friendly) + "; wait 2");
        EXPECT_LT(InterfaceStage::Find("Attack/Round")->Get<Sprite>()->Width(), MAIN) << friendly;
    }
    steps.Play("leave-alliance; wait 1");
    EXPECT_GE(InterfaceStage::Find("Attack/Round")->Get<Sprite>()->Width(), MAIN)
        << "the attack must be highlighted once the player has left the alliance";
}

// An owner's name has the same colour on the map and in the menu. A planet that belongs to an enemy isn't marked like
// the enemy's base.
TEST_F(MapMenuRun, ShowsNamesInTheColoursOfTheMap) {
    std::set<int> seen;
    for (const int map : {doors::Maps::HomeSector(), doors::Maps::HomePlanet()}) {
        GoTo(map);
        if (HasFatalFailure()) return;
        std::vector<Ref<MetaObject>> all;
        MetaView::Current()->ForAllShown(
            [&](MetaObject& shown, const MetaObjectController&) { all.emplace_back(&shown); });
        for (const Ref<MetaObject>& shown : all) {
            MetaObjectController& object = *shown->Shown();
            // a planet that belongs to nobody gets an owner
            if (object.IsOwnedByNobody() && !object.IsWarship()) object.SetPlayerId("2005");
            if (object.PlayerIdInt() > MetaObjectController::LAST_OWNER_NOT_A_PLAYER && !object.IsOwnedByLocalPlayer())
                doors::RootView::Relations()->SetFoe(object.PlayerId(), true);
            doors::Hud::SelectObject(&object);
            Game.RunFrames(2);
            const int stance = Context::Root().GetValueOrElse("meta.contextMenu.stance", -1);
            EXPECT_EQ(stance, static_cast<int>(shown->GetStance())) << shown->ListName() << " " << object.Id();
            seen.insert(stance);
        }
    }
    EXPECT_GE(seen.size(), 3) << "there must be strangers, foes and objects of the player";
}

TEST_F(MapMenuRun, DoesNotHighlightAttacksByAFleetThatNeedsRepair) {
    const auto frame = [] { return InterfaceStage::Find("Attack/Round")->Get<Sprite>()->Name(); };
    PlayedSteps steps(Game);
    steps.Play("launch 60; fast-fleets; wait 1; go 101; object Scout; wait 1");
    EXPECT_EQ(frame(), "round.first");
    steps.Play("ship-health 0.02; go 101; object Scout; reads Once repaired");
    EXPECT_EQ(frame(), "round.large") << "the menu must not highlight an attack by a damaged fleet";
}

TEST_F(MapMenuRun, KeysPressItsButtonsFromLeftToRight) {
    PlayedSteps(Game).Play(
        "fast-fleets; go 101; object Scout; wait 1; key 101; reads What you can win here; key 27; wait 1; key 119; battle");
}

TEST_F(MapMenuRun, RejoinedBattleShowsTheNameOfTheFleet) {
    PlayedSteps(Game).Play(
        "fast-fleets; go 101; object Scout; wait 1; tap Attack; battle; wait 1; leave; wait 4;"
        "object Scout; wait 1; button Join; battle; wait 1");
    EXPECT_TRUE(InterfaceStage::FindText("Vanguard")) << "the name of the fleet must be shown";
}

struct FlyingTargetRun : MapMenuRun {
    // Returns a flying enemy, or null if there is none.
    static MetaObjectController* LetFly(float speed) {  // 5 is the usual speed of fleets
        constexpr float LASTS = 15;
        MetaView& view = *MetaView::Current();
        MetaObjectController* foe = nullptr;
        view.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
            if (object.GetContextMenuTag() == "Ivra" && !object.IsInBattle()) foe = shown.Shown();
        });
        if (!foe) return ADD_FAILURE() << "the map has no enemy to attack", nullptr;
        const Vector2 from = foe->Pos(), to = from + Vector2(speed * LASTS * view.UnitOnMap().x, 0);
        doors::RootView::SectorComms()->OnLine.Clear();  // the server would change the flight
        view.ShownController().Dispatch(Split(fmt::format("m,{},{:.0f},{:.0f},{:.0f},{:.0f},0,{:.0f},0", foe->Id(),
                                                  from.x, from.y, to.x, to.y, LASTS * 1000),
            ','));
        view.GetScrollCamera()->JumpTo(from);
        return foe;
    }

    static constexpr float REACTS = 0.3f;

    Vector2 Place() const { return Vector2(Menu->m_Actions->Position()); }

    void OpenMenu(MetaObjectController* foe) {
        constexpr float OPENS = 0.7f;
        ASSERT_TRUE(foe);
        Game.RunFrames(2);
        doors::Hud::SelectObject(foe);
        Game.Wait(OPENS);
    }

    void PressAttackAt(const Vector2& place) {
        constexpr Vector2 MAIN(0, -48);  // from the centre of the menu to its large button
        const Vector2 pixel(Pointer::Shared().EventCamera()->WorldToScreen({place + MAIN, 0}));
        const auto clicks = New<Clicks>();
        ContextMenuController::OnContextMenuClick.Add<&Clicks::Count>(clicks.Get());
        Game.Tap(pixel);
        Game.RunFrames(5);
        EXPECT_EQ(clicks->Last, ContextButton::Attack);
    }

    // Opens the menu of a flying enemy. Returns whether the menu moves within ten seconds. Then presses where "Attack"
    // was at first.
    bool PressLater(float speed) {
        MetaObjectController* foe = LetFly(speed);
        OpenMenu(foe);
        if (HasFatalFailure()) return false;
        const Vector2 first = Place();
        const bool hasMoved = Game.RunUntil([&] { return distance(Place(), first) > 1; }, 10);
        if (hasMoved) Game.Wait(REACTS);
        EXPECT_TRUE(doors::Hud::IsCurrentContextTarget(*foe));
        PressAttackAt(first);
        return hasMoved;
    }

    struct Clicks : ZelObject {
        void Count(ObjectController*, ContextButton type) { Last = type; }

        std::optional<ContextButton> Last;
    };
};

TEST_F(FlyingTargetRun, ButtonsStandStillWhileTheTargetFlies) {
    GoTo(doors::Maps::HomePlanet());
    EXPECT_FALSE(PressLater(5));
}

// While a window has covered the map, the target has moved on.
TEST_F(FlyingTargetRun, ButtonsStandStillAfterADialogHasClosed) {
    GoTo(doors::Maps::HomePlanet());
    OpenMenu(LetFly(45));
    if (HasFatalFailure()) return;
    PlayedSteps(Game).Play("tap MoreCoins; reads Time tokens; wait 3; key 27");
    ASSERT_TRUE(Game.RunUntil([] { return doors::Hud::IsContextMenuOpen(); }));
    Game.RunFrames(2);
    const Vector2 first = Place();
    EXPECT_FALSE(Game.RunUntil([&] { return distance(Place(), first) > 1; }, 1.5));
}

TEST_F(FlyingTargetRun, PressHitsAButtonThatHasJustMoved) {
    GoTo(doors::Maps::HomePlanet());
    EXPECT_TRUE(PressLater(45));
}

TEST_F(FlyingTargetRun, PressHitsAButtonThatMovesWithTheMap) {
    GoTo(doors::Maps::HomePlanet());
    OpenMenu(LetFly(5));
    if (HasFatalFailure()) return;
    MetaView::Current()->GetScrollCamera()->LerpToOffset({-200, 0}, 1);
    Game.Wait(0.2);
    const Vector2 seen = Place();
    Game.Wait(REACTS);
    EXPECT_GT(distance(Place(), seen), 70) << "the button must have moved with the map";
    PressAttackAt(seen);
}

TEST_F(FlyingTargetRun, MenuStandsStillBesideAFollowedTarget) {
    GoTo(doors::Maps::HomePlanet());
    MetaView& view = *MetaView::Current();
    MetaObjectController* foe = LetFly(45);
    ASSERT_TRUE(foe);
    view.Follow(foe);
    doors::Hud::SelectObject(foe);
    Game.Wait(3);
    ASSERT_TRUE(view.GetScrollCamera()->FollowTarget());
    const Vector2 before(Menu->m_Actions->Position());
    const auto moved = [&] { return distance(Vector2(Menu->m_Actions->Position()), before); };
    Game.Speed = 0;
    Game.Time.Advance(1);  // after such a long frame, the camera hasn't caught up yet
    Game.RunFrames(1);
    EXPECT_LT(moved(), 1);
    view.GetScrollCamera()->ClearFollowTarget();
    Game.Time.Advance(0.05f);
    Game.RunFrames(3);
    EXPECT_LT(moved(), 10) << "the menu must hardly move when the camera stops following";
}

TEST_F(FlyingTargetRun, MapStandsStillWhenTheFollowedTargetMovesAside) {
    GoTo(doors::Maps::HomePlanet());
    MetaView& view = *MetaView::Current();
    MetaObjectController* foe = LetFly(45);
    ASSERT_TRUE(foe);
    view.Follow(foe);
    Game.Wait(3);
    auto* shown = dynamic_cast<MetaObject*>(view.GetEntityFromController(*foe));
    ASSERT_TRUE(shown);
    shown->MoveAside({300, 0});
    Game.RunFrames(3);
    EXPECT_GT(length(shown->DisplayOffset()), 20);
    EXPECT_LT(distance(view.GetScrollCamera()->CurrentGamePos(), foe->Pos()), 5);
}

// "Escort" in a fleet's menu lets the next tap choose which fleet to escort. If the menu closes first, the next tap
// must be a normal one.
TEST_F(MapMenuRun, ClosingItCancelsAnUnfinishedEscortOrder) {
    GoTo(doors::Maps::HomePlanet());
    if (HasFatalFailure()) return;
    const auto isForgotten = [&](const char* how, const std::function<void(MetaView & view)>& leave) {
        MetaView& view = *MetaView::Current();
        MetaObjectController* chosen = nullptr;
        view.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
            if (object.GetContextMenuTag() == "Ivra") chosen = shown.Shown();
        });
        ASSERT_TRUE(chosen) << how;
        doors::Hud::SelectObject(chosen);
        doors::RootView::Fleets()->SetHasPendingEscort(true);
        Game.RunFrames(5);
        EXPECT_TRUE(doors::RootView::Fleets()->HasPendingEscort()) << how;
        leave(view);
        EXPECT_TRUE(Game.RunUntil([] { return !doors::RootView::Fleets()->HasPendingEscort(); }, 3)) << how;
    };
    isForgotten("a tap on nothing", [&](MetaView& view) {
        Vector2 empty = view.HomePos();
        while (view.FindTouched(*view.OnScreen(empty))) empty.x += view.UnitOnMap().x * 30;
        Game.Tap(*view.OnScreen(empty));
    });
    isForgotten("the Back key", [](MetaView& view) { view.OnSystemAction(ACTION_TYPE::GoBackDialog); });
    isForgotten("its fleet is gone", [&](MetaView& view) {
        view.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
            if (doors::Hud::IsCurrentContextTarget(object))
                Game.Server->ForPlayers([id = shown.Shown()->Id()](server::GatewaySession& session) {
                    session.SendMapLines(doors::Maps::HomePlanet(), "r," + std::string(id) + "\n");
                });
        });
    });
    isForgotten("another map", [&](MetaView&) { GoTo(doors::Maps::HomeSector()); });
}

TEST_F(MapMenuRun, RightClickSendsTheChosenFleet) {
    GoTo(doors::Maps::HomePlanet());
    if (HasFatalFailure()) return;
    MetaView& view = *MetaView::Current();
    const Ref<FleetManager> fleets = doors::RootView::Fleets();
    const auto click = [&](const Vector2& place) {
        view.GetScrollCamera()->JumpTo(place);
        Game.RunFrames(5);
        const Vector2 pixel = *view.OnScreen(place);
        Input::Shared().PressButton(MouseButton::RIGHT, pixel);
        Game.RunFrames(2);
        Input::Shared().ReleaseButton(MouseButton::RIGHT, pixel);
        Game.RunFrames(5);
    };
    Vector2 empty = view.HomePos();
    while (view.FindTouched(*view.OnScreen(empty))) empty.x += view.UnitOnMap().x * 30;

    std::string hurt;
    for (const Ref<ProxyFleet>& each : fleets->ProxyFleets())
        if (each->Node().GetValueOrElse("health", 1.f) < 1)
            fleets->SelectFleet(each->Id()), hurt = each->Node().GetValueOrElse("name", "");
    click(empty);
    EXPECT_TRUE(
        Game.RunUntil([&] { return GameRun::Texts().find(hurt + " needs a repair first.") != std::string::npos; }, 3))
        << "the menu must say why the fleet can't be sent: " << GameRun::Texts();

    fleets->SelectFleet(Id::FIRST_FLEET);
    const Ref<ProxyFleet> fleet = fleets->CurrentSelectedFleet();
    click(empty);
    EXPECT_FALSE(doors::Hud::IsContextMenuOpen());
    ASSERT_TRUE(Game.RunUntil([&] { return fleet->MetaFleet() && fleet->MetaFleet()->IsMoving(); }, 20))
        << Game.Log.Lines();

    doors::Hud::SelectObject(fleet->MetaFleet());
    Game.Wait(0.5f);
    fleets->SetHasPendingEscort(true);
    EXPECT_TRUE(Game.RunUntil(
        [] { return GameRun::Texts().find("Tap the fleet that yours should escort.") != std::string::npos; }, 3))
        << "the menu must tell the player to choose a fleet: " << GameRun::Texts();
    doors::Hud::SelectObject(nullptr);

    MetaObjectController* foe = nullptr;
    view.ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
        if (object.GetContextMenuTag() == "Ivra" && object.Level.Get() <= 2 && !object.IsInBattle())
            foe = shown.Shown();
    });
    ASSERT_TRUE(foe);
    click(foe->Pos());
    EXPECT_TRUE(Game.RunUntil([&] { return fleet->MetaFleet() && fleet->MetaFleet()->Target() == foe; }, 10))
        << Game.Log.Lines();
}

// An open menu looks for free room on the screen now and then. It mustn't allocate memory in each frame.
TEST_F(MapMenuRun, AllocatesNoMemoryWhileItIsOpen) {
    for (const int map : {doors::Maps::HomeSector(), doors::Maps::HomePlanet()}) {
        GoTo(map);
        if (HasFatalFailure()) return;
        const auto count = [&] {  // counts allocations in a frame, and takes the smallest number of several frames
            constexpr int FRAMES = 15;
            Game.Wait(1);
            size_t least = 1000;
            for (int i = 0; i < FRAMES; ++i) {
                const size_t before = CountAllocations();
                Game.RunFrames(1);
                least = std::min(least, CountAllocations() - before);
            }
            return least;
        };
        const size_t closed = count();
        MetaObjectController* fleet = nullptr;
        MetaView::Current()->ForAllShown([&](MetaObject& shown, const MetaObjectController& object) {
            if (object.IsWarship()) fleet = shown.Shown();
        });
        ASSERT_TRUE(fleet);
        doors::Hud::SelectObject(fleet);
        EXPECT_LE(count(), closed) << map;
        EXPECT_TRUE(doors::Hud::IsCurrentContextTarget(*fleet));
        doors::Hud::SelectObject(nullptr);
    }
}

}  // namespace qd
