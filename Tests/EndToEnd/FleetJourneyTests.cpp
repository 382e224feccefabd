// Plays the journey of one fleet, nearly always by tapping what is on the screen. The fleet's card must show what the
// fleet is doing.
#include "Game/Controllers/Meta/FleetQuery.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Label.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {
namespace {

constexpr int HOME = 101, SECTOR = 100, OTHER_PLANET = 102;

struct FleetJourney : testing::Test {
    void SetUp() override {
        ASSERT_EQ(Game.Run(), "live") << Game.Log.Lines();
        Screen::SetSize(1280, 800);
        ASSERT_TRUE(Game.RunUntil([] {
            return !doors::Hud::IsLoadingScreenActive() && doors::Maps::HomePlanet() == HOME;
        })) << Game.Log.Lines();
        Fleet = doors::RootView::Fleets()->GetFleetFromBaseId(Id::FIRST_FLEET);
        ASSERT_TRUE(Fleet);
    }

    // ---- What is on the screen ----

    static std::string Card() {
        const SceneObject* state = InterfaceStage::Find("000000060/State");
        return state ? state->Get<Label>()->ProcessedText() : "";
    }

    static bool IsOnWay() { return Card() == "On its way" || Card().ends_with(" to go"); }

    void ExpectCard(std::string_view text) {
        EXPECT_TRUE(Game.RunUntil([&] { return Card() == text; })) << text << ", but it says " << Card() << "\n"
                                                                   << Game.Log.Lines();
    }

    void AwaitMap(int map) {
        const auto isReady = [] {
            return MetaView::Current() && MetaView::Current()->IsReady() && !doors::Hud::IsLoadingScreenActive();
        };
        ASSERT_TRUE(Game.RunUntil([&] { return doors::Views::CurrentMapId() == map && isReady(); }))
            << map << "\n"
            << Game.Log.Lines();
        AwaitCamera();
    }

    // Waits until the camera has stopped, since a tap would hit something else before.
    void AwaitCamera() {
        constexpr int FRAMES = 10;
        int still = 0;
        const auto isAtRest = [&] {
            return (still = MetaView::Current()->GetScrollCamera()->IsLerping() ? 0 : still + 1) > FRAMES;
        };
        EXPECT_TRUE(Game.RunUntil(isAtRest));
    }

    static size_t CountOn(int id) {
        const Ref<MetaController> map = doors::Maps::Find(id);
        if (!map) return 0;
        const auto all = map->FindAllObjectsOf<MetaFleetController>();
        return static_cast<size_t>(std::ranges::count_if(
            all, [](const auto& one) { return one->IsOwnedByLocalPlayer() && one->FleetId() == Start::FIRST_FLEET; }));
    }

    // Checks that the fleet is in exactly one place: on the server, on the client's maps and in its card. `map` is 0
    // for a fleet at home.
    void ExpectOnceOn(int map) {
        const auto isThere = [&] {
            size_t out = 0;
            Game.Server->Change([&](server::ServerOptions&, server::World& world) {
                out = world.Players().front()->Base.Voyages.size();
            });
            for (const int id : {HOME, SECTOR, OTHER_PLANET})
                if (CountOn(id) != (id == map ? 1U : 0U)) return false;
            return out == (map ? 1U : 0U) && Fleet->MapID() == map && (Fleet->MetaFleet() != nullptr) == (map != 0);
        };
        EXPECT_TRUE(Game.RunUntil(isThere))
            << map << ", but it is on " << Fleet->MapID() << "; home " << CountOn(HOME) << ", sector "
            << CountOn(SECTOR) << ", other planet " << CountOn(OTHER_PLANET) << "\n"
            << Game.Log.Lines();
        EXPECT_EQ(doors::RootView::Fleets()->ProxyFleets().size(), 3U);
        const SceneObject* cards = InterfaceStage::Find("MapTabs");
        EXPECT_TRUE(cards && cards->Children().size() == 3);
    }

    // ---- The player's actions ----

    void TapCard() { Game.TapPart("000000060"); }

    void LaunchInto(int map, std::string_view button) {
        TapCard();
        ExpectCard("Ready");
        Game.PressMenu("Launch");
        if (map == SECTOR) {
            ExpectCard("In space");
            TapCard();
            Game.PressMenu("Leave_Planet");
            Arrive();
        }
        Game.TapPart(button);
        AwaitMap(map);
        ExpectCard("In space");
        ExpectOnceOn(map);
    }

    // Taps an object until its menu is open. The object may be moving.
    void Choose(const MetaObjectController& object) {
        MetaView& view = *MetaView::Current();
        for (int tries = 0; tries < 10 && !doors::Hud::IsCurrentContextTarget(object); ++tries) {
            const ControlledEntity* entity = view.GetEntityFromController(object);
            ASSERT_TRUE(Game.RunUntil([&] {
                return (entity = view.GetEntityFromController(object)) && entity->HasDisplay();
            })) << object.Id();
            view.GetScrollCamera()->StopLerp();
            view.GetScrollCamera()->JumpTo(entity->Pos());
            Game.RunFrames(3);
            Game.Tap(view.OnScreen(*entity)->Center());
            Game.RunUntil([&] { return doors::Hud::IsCurrentContextTarget(object); }, 1);
        }
        ASSERT_TRUE(doors::Hud::IsCurrentContextTarget(object)) << object.Id() << "\n" << Game.Log.Lines();
    }

    // Ends the fleet's flight at once, also if it consists of several parts.
    void Arrive() {
        EXPECT_TRUE(Game.RunUntil(IsOnWay)) << Card() << "\n" << Game.Log.Lines();
        const auto setShort = [&](bool isShort) {
            Game.Server->Change([&](server::ServerOptions& options, server::World& world) {
                options.AreFlightsInstant = isShort;
                if (isShort)
                    for (server::Voyage& voyage : world.Players().front()->Base.Voyages) voyage.Course.End = 0;
            });
            Network::Run([&] { Game.Server->RunDueWork(); });
        };
        setShort(true);
        Game.RunUntil([] { return !IsOnWay(); });
        setShort(false);
    }

    GameRun Game;
    Ref<ProxyFleet> Fleet;
};

}  // namespace

TEST_F(FleetJourney, LeadsThroughTheSectorToAnotherPlanet) {
    LaunchInto(HOME, "Planet");
    if (HasFailure()) return;

    const Vector2 before = Fleet->MetaFleet()->Pos();
    EXPECT_TRUE(FleetOrder::Move({1500, 160}, HOME).GiveTo(*Fleet));
    Arrive();
    ExpectCard("In space");
    ExpectOnceOn(HOME);
    if (HasFailure()) return;
    EXPECT_TRUE(Game.RunUntil([&] { return distance(Fleet->MetaFleet()->Pos(), before) > 10; }, 1));

    TapCard();
    Game.PressMenu("Leave_Planet");
    Arrive();
    ExpectCard("Kessar Reach");
    ExpectOnceOn(SECTOR);
    if (HasFailure()) return;

    Game.TapPart("Sector");
    AwaitMap(SECTOR);
    const auto isOther = [](const SectorPlanetController& planet) { return planet.PlanetId() == OTHER_PLANET; };
    const auto* planet = MetaView::Current()->ShownController().FindObj<SectorPlanetController>(isOther);
    ASSERT_TRUE(planet);
    Choose(*planet);
    Game.PressMenu("View_Planet");
    AwaitMap(OTHER_PLANET);
    EXPECT_TRUE(FleetOrder::Warp({1100, 105}, OTHER_PLANET).GiveTo(*Fleet));
    Arrive();
    ExpectCard("In space");
    ExpectOnceOn(OTHER_PLANET);
}

// Planets move round their star with the clock. At each hour, the whole sector must be visible when it opens, nothing
// may cover a planet, and the fleet must be able to fly there.
TEST_F(FleetJourney, PlanetsCanBeReachedAtEachHour) {
    LaunchInto(SECTOR, "Sector");
    if (HasFailure()) return;
    constexpr int HOURS = 24, FLIGHTS = 4;
    constexpr int64_t HOUR = 3'600'000, STEP = (16 * 24 + 1) * HOUR;  // the tested hours are spread over a whole year
    constexpr std::pair<int, int> SIZES[] = {{1024, 768}, {1280, 800}, {1600, 900}, {1920, 1080}};
    const int64_t first = Clock::UnixMilliseconds();
    Game.Server->Change(&GameRun::NoLatency);  // the test only moves the client's clock, not the server's
    Game.Speed = 8;
    for (int hour = 0; hour < HOURS; ++hour) {
        const auto [width, height] = SIZES[hour % std::size(SIZES)];
        const int64_t date = first + hour * STEP;
        const std::string when = fmt::format("{} hours later at {} x {}", hour * STEP / HOUR, width, height);
        Screen::SetSize(width, height);
        Game.Time.SetDate(date);
        std::string lines;
        std::vector<SectorPlanetController*> planets;
        MetaView& view = *MetaView::Current();
        for (const auto& planet : view.ShownController().FindAllObjectsOf<SectorPlanetController>()) {
            planets.push_back(planet.Get());
            lines += fmt::format(
                "a,{},{}\n", planet->Id(), Game.Server->GetPlan().PlanetOf(planet->PlanetId()).AngleAt(date));
        }
        ASSERT_GT(planets.size(), 2U);
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendMapLines(SECTOR, lines); });
        const Vector2 before = planets.front()->Pos();
        EXPECT_TRUE(hour == 0 || Game.RunUntil([&] { return distance(planets.front()->Pos(), before) > 1; }));
        view.GetScrollCamera()->ClearFollowTarget();
        view.Arrive();
        AwaitCamera();
        for (const SectorPlanetController* planet : planets) {
            const MetaObject* shown = dynamic_cast<const MetaObject*>(view.GetEntityFromController(*planet));
            ASSERT_TRUE(shown);
            const Vector2 pixel = view.OnScreen(*shown)->Center();
            EXPECT_TRUE(Rect(0, 0, width, height).Contains(pixel)) << when << ", " << planet->Id() << " isn't seen";
            const HitArea* above = HitArea::FindAt(WidgetHelper::WidgetScreenSpaceToWorld({pixel, 0}));
            EXPECT_FALSE(above) << when << ", " << planet->Id() << " lies under " << above->Object().Name();
            const MetaObject* touched = view.FindTouched(pixel);
            EXPECT_EQ(touched, shown) << when << ", a tap on " << planet->Id() << " means "
                                      << (touched ? touched->Id : "nothing");
        }
        if (hour % (HOURS / FLIGHTS) != 0) continue;
        const SectorPlanetController& goal = *planets[static_cast<size_t>(hour / (HOURS / FLIGHTS)) % planets.size()];
        Choose(goal);
        Game.PressMenu("Enter");
        Arrive();
        ExpectCard(MapNames::Of(goal.PlanetId()));
        ExpectOnceOn(goal.PlanetId());
        if (HasFailure()) return;
    }
}

// The player is asked whether a fleet should attack. That fleet must go, even if another one is chosen before the
// answer. If the enemy has gone, the player must read that.
TEST_F(FleetJourney, ConfirmedAttackUsesTheFleetThatWasAskedAbout) {
    Game.TapPart("Planet");
    AwaitMap(HOME);
    const auto tell = [&](const char* lines) {
        Game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendMapLines(HOME, lines); });
    };
    const auto enemy = [] { return MetaView::Current()->ShownController().FindObj<MetaFleetController>("101:77"); };
    const auto ask = [&] {
        tell(
            "t,101:77,FleetIVRA03\nac,101:77,1,77,0,101,FLT_01\nan,101:77,none,11,Nest mother,11,0:0,0,\n"
            "av,101:77,1,0,0,0,1\ni,101:77,1040,120,0\nend,101:77\n");
        ASSERT_TRUE(Game.RunUntil(enemy)) << Game.Log.Lines();
        doors::RootView::Fleets()->SelectFleet(Id::FIRST_FLEET);
        Choose(*enemy());
        Game.PressMenu("Attack");
        ASSERT_TRUE(Game.RunUntil([&] { return Game.Look() == "atkv"; })) << Game.Look();
    };
    ask();
    tell("r,101:77,destroyed\n");
    ASSERT_TRUE(Game.RunUntil([&] { return !enemy(); }));
    Game.Press("yes");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Look() == "away"; })) << Game.Look();
    Game.Press("ok");
    ask();
    doors::RootView::Fleets()->SelectFleet(Id::SECOND_FLEET);
    Game.Press("yes");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("ry lf,60,a,101:77"); }))
        << Game.Log.Lines();
}

// A mission's button "Go" chooses a fleet and an enemy near it. The flight must take as long as the menu has shown.
TEST_F(FleetJourney, FlightToAnEnemyTakesTheTimeShown) {
    FleetManager& fleets = *doors::RootView::Fleets();
    Game.TapPart("Planet");
    AwaitMap(HOME);
    const FleetQuery scout{.SoughtBy = FleetQuery::By::MISSION, .Type = "_", .Level = 1};
    const auto all = fleets.ProxyFleets();
    const auto weakest = std::ranges::min_element(all, {}, [](const auto& fleet) { return fleet->Force().Strength(); });
    ASSERT_NE(*weakest, Fleet);
    fleets.SelectFleet((*weakest)->Id());
    ASSERT_TRUE(Game.RunUntil([&] { return MetaView::Current()->FindTarget(scout); }));
    EXPECT_EQ(fleets.CurrentSelectedFleet(), Fleet);
    AwaitCamera();
    const auto told = [] { return Context::Root().GetValueOrElse("contextMenu.flightTime", 0.f); };
    ASSERT_TRUE(Game.RunUntil([&] { return told() > 0; }));
    const float offered = told();
    Game.PressMenu("Attack");
    const double begin = Clock::Seconds();
    const auto left = [&] { return Fleet->MetaFleet() ? Fleet->MetaFleet()->RemainingTime() : 0.f; };
    ASSERT_TRUE(Game.RunUntil([&] { return left() > 0; })) << Game.Log.Lines();
    EXPECT_NEAR(left(), offered, 2);
    ASSERT_TRUE(Game.RunUntil([&] { return Fleet->FleetInCombat(); }, offered + 10)) << Game.Log.Lines();
    EXPECT_NEAR(Clock::Seconds() - begin, offered, 2);
}

// While a fleet is on its way to an enemy, the same attack mustn't be offered again, no matter how late the server
// answers.
TEST_F(FleetJourney, AttackUnderWayIsNotOfferedAgain) {
    Game.Server->Change([](server::ServerOptions& options, server::World&) { options.Latency = 1; });
    Game.TapPart("Planet");
    AwaitMap(HOME);
    doors::RootView::Fleets()->SelectFleet(Id::FIRST_FLEET);
    const FleetQuery scout{.SoughtBy = FleetQuery::By::MISSION, .Type = "_", .Level = 1};
    ASSERT_TRUE(Game.RunUntil([&] { return MetaView::Current()->FindTarget(scout); }));
    Game.PressMenu("Attack");
    // seconds: before the server answers, before the fleet appears on the map, and later
    for (const double seconds : {0.2, 1.5, 2.5}) {
        Game.Wait(seconds);
        ASSERT_TRUE(MetaView::Current()) << seconds;
        ASSERT_TRUE(MetaView::Current()->FindTarget(scout)) << seconds;
        EXPECT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Vanguard is already on its way."); }, 2))
            << seconds << GameRun::Texts();
    }
}

// Another player fights an enemy that is too strong for one. The map shows this, and the player's fleet can go and
// help.
TEST_F(FleetJourney, FleetCanHelpAnotherPlayer) {
    Game.TapPart("Planet");
    AwaitMap(HOME);
    Game.Server->ForPlayers([](server::GatewaySession& session) {
        session.SendMapLines(HOME,
            "t,101:77,FleetIVRA03\nac,101:77,1,77,0,101,FLT_09\nan,101:77,none,11,Nest mother,11,0:0,0,\nav,101:77,1,0,0,0,1\ni,101:77,1040,120,0\nend,101:77\n"
            "t,101:78,FleetPlayerA\nac,101:78,2001,78,0,101,p\nan,101:78,Lamp,5,Ilse Varga,5,0:0,0,\nav,101:78,1,0,0,0,1\ni,101:78,1046,120,0\nend,101:78\n"
            "bj,101:77,900,900|x,60,0,0,0,0\nbj,101:78,900,900|x,60,0,0,0,1\n");
    });
    const auto enemy = [] { return MetaView::Current()->ShownController().FindObj<MetaFleetController>("101:77"); };
    ASSERT_TRUE(Game.RunUntil([&] { return enemy() && enemy()->IsInCoopBattle(); })) << Game.Log.Lines();
    doors::RootView::Fleets()->SelectFleet(Id::FIRST_FLEET);
    Choose(*enemy());
    ASSERT_TRUE(Game.RunUntil([] { return InterfaceStage::FindText("Room for 1 more"); })) << GameRun::Texts();
    Game.RunFrames(30);
    Game.Picture("assist");
    Game.TapText("Assist");
    EXPECT_TRUE(Game.RunUntil([&] { return Game.Server->GetTranscript().Has("ry lf,60,as,101:78"); }))
        << Game.Log.Lines();
}

}  // namespace qd
