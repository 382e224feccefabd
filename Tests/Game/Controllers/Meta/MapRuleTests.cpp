/*
 * Checks the rules that decide by level whether a fleet may be attacked, and the search for a
 * fleet on this or another map. The level rules read their limits from the global context, so the
 * test fills that in step by step and compares the answers before and after. The locator reaches
 * the screen through global hooks, which are bound here to an imitation that only notes what it
 * was asked for. Answers of the server are dispatched by hand, and frames of chosen length stand
 * for the time between them.
 */
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/AttackRules.h"
#include "Game/Controllers/Meta/FleetLocator.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Tests/Game/Controllers/MapTest.h"

namespace qd {
namespace {

// Switches on this one feature and leaves the others off.
int OfDynamicLevels(int flag) { return flag == GameFeatureController::FLAG_DYNAMIC_LEVEL_GATING ? 1 : 0; }

int OfHome() { return 100; }

struct MapRuleTest : MapTest {
    // The hook is global and would outlive the test. Clearing it in the destructor also covers a
    // test that stops early.
    ~MapRuleTest() override { doors::RootView::FeatureState.Clear(); }
};

// Imitates a visible map with one fleet.
struct ShownMap : ZelObject, IShownMap {
    // `Map` must be set; callers that come through `Get` are sure of that.
    MetaController& ShownController() const override { return *Map; }

    void Follow(MetaObjectController*) override {}

    void OnNoFleetSelected() override {}

    // Notes the wanted type and claims to find only "Near", so "Far" stands for a fleet that isn't
    // on the map.
    bool FindTarget(const FleetQuery& target) override { return (Sought = target.Type) == "Near"; }

    void ShowOrder(const ProxyFleet&, Vector2) override {}

    Vector2 HomePos() const override { return {}; }

    void RequestMap(int mapId, Ref<Worker>) { Requested += ToText(mapId); }

    // Gives null until `Map` is set, which means that no map is shown.
    IShownMap* Get() { return Map ? this : nullptr; }

    // Returns the requested maps, a space and the last type sought, then clears both: "100 " is a
    // request alone, " Near" a search alone. Each check thus sees only what has happened since the
    // one before.
    std::string Take() { return std::exchange(Requested, {}) + " " + std::exchange(Sought, {}); }

    Ref<MetaController> Map;
    std::string Requested, Sought;
};

}  // namespace

TEST_F(MapRuleTest, LevelsDecideWhoMayBeAttacked) {
    using namespace AttackRules;
    using enum TargetLevel;
    EXPECT_EQ(CanFleetAttackFleet(20, 90, 100, false), OK) << "every attack must be allowed without rules about levels";

    const struct {
        const char* Key;
        // The first number is the largest allowed difference of levels, the second the level from
        // which differences no longer count. On a planet, 20 may attack 25 but not 26, and 30 may
        // attack 60 but 29 may not.
        const char *Threshold, *FreeForAll;
    } KEYS[] = {{"fleetVsFleetPlanet", "5", "30"}, {"fleetVsFleetSector", "8", "40"},
        {"fleetVsFleetDreadnought", "1", "90"}, {"fleetVsBase", "2", "50"}};

    for (const auto& row : KEYS) {
        Context::Root().SetItem(std::string("attackThresholds.") + row.Key, row.Threshold);
        Context::Root().SetItem(std::string("attackThresholds.") + row.Key + "FFA", row.FreeForAll);
    }

    const struct {
        int Attacker, Target, Map;
        bool HasDreadnought;
        TargetLevel Expected;
    } ROWS[] = {
        {20, 26, 101, false, TOO_HIGH},
        {20, 25, 101, false, OK},
        {20, 14, 101, false, TOO_LOW},
        {30, 60, 101, false, OK},
        {29, 60, 101, false, TOO_HIGH},
        {20, 28, 100, false, OK},
        {20, 22, 100, true, TOO_HIGH},
    };

    for (const auto& row : ROWS)
        EXPECT_EQ(CanFleetAttackFleet(row.Attacker, row.Target, row.Map, row.HasDreadnought), row.Expected)
            << row.Attacker << " " << row.Target;
    // Neither map alone would refuse this: 35 is past the planet's 30, and the difference of 6 is
    // within the sector's 8. The smaller difference of 5 and the higher level of 40 are combined.
    EXPECT_EQ(CanFleetEscortFleet(35, 41, false), TOO_HIGH) << "the stricter rule of both maps must count";
    EXPECT_EQ(CanFleetAttackBase(20, 23), TOO_HIGH);

    // From here on, the limits come from the attacker's own level, with separate values upwards
    // and downwards. Level 20 reaches from 18 to 24, although the sector's fixed difference of 8
    // would still allow 25.
    doors::RootView::FeatureState.SetFunction<&OfDynamicLevels>();
    Context::Root().SetItem("fleetlevels.20.attackThresholdUpper", 4);
    Context::Root().SetItem("fleetlevels.20.attackThreshold", 2);
    for (const auto& [target, expected] : {std::pair{24, OK}, {25, TOO_HIGH}, {18, OK}, {17, TOO_LOW}}) {
        EXPECT_EQ(CanFleetAttackFleet(20, target, 100, false), expected) << target;
        EXPECT_EQ(IsSafeFleetTarget(20, target), expected == OK) << target;
    }
    Follow(100);
    Tell("t,7,Ship");
    // Of the two IDs used here, 6000 counts as a person and 12 as a computer player.
    Object("7").SetPlayerId("6000");
    Object("7").Level.Set(25);
    EXPECT_EQ(LevelDiffContextState(20, Object("7"), false), "toohigh");
    Object("7").SetPlayerId("12");
    EXPECT_EQ(LevelDiffContextState(20, Object("7"), false), "normal")
        << "fleets of computer players must have no level limits";
    Define("Enemy", {{"tag", "Fleet"}});
    Tell("t,8,Enemy");
    Object("8").SetPlayerId("6000");
    Object("8").Level.Set(25);
    Object("8").Node().SetItem("thief", 1);
    EXPECT_EQ(LevelDiffContextState(20, Object("8"), false), "normal")
        << "a fleet with stolen cargo must have no level limits";
    // Writes the result to the global context, where menus read it, instead of returning it.
    UpdateLevelDiffContextState(nullptr, &Object("7"));
    EXPECT_EQ(Shown("[meta.contextMenu.levelDiffState] [meta.contextMenu.isAIFleet]"), "normal 1");
}

TEST_F(MapRuleTest, TheLocatorShowsTheMapOfTheWantedFleet) {
    const auto provider = New<GameServiceProvider>();
    const auto base = New<BaseGatewayConnection>(*provider);
    const auto screen = New<ShownMap>();
    doors::Maps::HomeSector.SetFunction<&OfHome>();
    // Bound before `Map` is set, so the hook yields null until the first map is followed.
    doors::Maps::Shown.Set<&ShownMap::Get>(screen.Get());
    doors::Views::RequestMetaView.Set<&ShownMap::RequestMap>(screen.Get());
    const auto locator = New<FleetLocator>(*Connections);
    Define("Near", {{"rank", 12}});
    Define("Far", {{"rank", 12}});
    screen->Map = &Follow(100);
    const auto seek = [&](const char* type) {
        locator->LocateMissionFleet({.SoughtBy = FleetQuery::By::MISSION, .Type = type, .Level = 12}, 0);
    };
    seek("Near");
    EXPECT_EQ(screen->Take(), " Near");
    // The fleet of a mission is sought in the home sector, 100. As 200 is shown, the locator must
    // ask for 100 first and put off the search.
    screen->Map = &Follow(200);
    seek("Far");
    EXPECT_EQ(screen->Take(), "100 ");
    screen->Map = &Follow(100);
    doors::Views::OnReady.Raise();
    EXPECT_EQ(screen->Take(), " Far") << "the fleet must be shown once its map is open";

    // The same request twice in a row, while the first is still unanswered.
    for (int hasty = 0; hasty < 2; ++hasty) locator->LocateMissionFleet(FleetQuery::OfType("Far", "elite"), 0);
    EXPECT_EQ(Shown("[hud.findingFleet]"), "1");
    const std::string question = "fttag elite Far", lines = Log.Lines();
    EXPECT_NE(lines.find(question), std::string::npos);
    // The first and the last place are the same only if the question was sent once.
    EXPECT_EQ(lines.find(question), lines.rfind(question)) << "a second tap must not ask the server again";
    // The answer names the sector 300, so that map must be requested and the fleet sought.
    Connections->Dispatch(Split("fttagf,300,Far", ','), 100);
    EXPECT_EQ(screen->Take(), "300 Far");
    locator->LocateMissionFleet(FleetQuery::OfType("Far"), 0);
    Wait(6);
    // Acknowledgements without an "ftf" line: the server has heard the question but names no
    // fleet.
    for (int i = 0; i < 2; ++i) base->NoteAck();
    Wait(100);  // so long a frame means that the device has slept
    EXPECT_EQ(Shown("[hud.findingFleet]"), "1") << "the search must go on until the server has answered";
    for (int i = 0; i < 3; ++i) Wait(1);
    EXPECT_EQ(Shown("[hud.findingFleet]"), "0") << "the search must end if the server finds no fleet";

    // Leaves a question open, which the next search replaces. The late answer with 300 must then
    // change nothing.
    locator->LocateMissionFleet(FleetQuery::OfType("Far"), 0);
    seek("Near");
    EXPECT_EQ(Shown("[hud.findingFleet]"), "0");
    Connections->Dispatch(Split("ftf,300,Far", ','), 100);
    EXPECT_EQ(screen->Take(), " Near") << "the fleet that the player looked for last must be shown";
    doors::Maps::HomeSector.Clear();
    locator->Dispose();
    provider->Dispose();
}

}  // namespace qd
