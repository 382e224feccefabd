/*
 * Feeds map objects the text lines that a server would send and checks what they then show, where
 * they are and which events they raise. A table holds a set of correct lines for each kind of
 * object, and a helper turns one entry into a live object: it follows the map, defines a type,
 * announces the object and passes the lines on. The tests then let time pass in frames, send
 * further lines or broken ones, and read the results from the object's node, its menu state or a
 * counter bound to an event. Objects mostly share the ID 7, so tests that run through many of them
 * leave the map after each one.
 */
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Meta/HomeAndReachableMaps.h"
#include "Game/Controllers/Meta/MapObjects.h"
#include "Game/Controllers/Meta/MiningOutpostController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Meta/SectorOrbitController.h"
#include "Game/Controllers/Meta/SectorWarpGateController.h"
#include "Tests/Game/Controllers/MapTest.h"
#include <random>
#include <set>

namespace qd {
namespace {

struct MapObjectTest : MapTest {
    // A kind of object, with all messages that the server sends for it.
    struct Kind {
        // Goes into the type's definition as its "tag". It is unique only together with the map,
        // since "BlackMarket" occurs on both.
        std::string_view Tag;
        int Map;
        // Must not be empty, and the second token of the first line must be the object's ID,
        // because `Add` reads it from there.
        std::vector<std::string_view> Lines;
    };

    // The views point to string literals, so they stay valid after the returned vector has gone.
    static std::vector<Kind> Kinds() {
        return {
            // clang-format off
            {"Star", 100, {"p,7,5,6,FF0000"}},
            {"Comet", 100, {"o,7,500,500,1,100,0.5,36000", "a,7,90"}},
            {"BaseSpawner", 100, {"ac,7,5,6"}},
            {"BlackMarket", 100, {"bm,7,5,6,0,5000,5000"}},
            {"Rift", 100, {"act,7,none:2000:raid:5;x:3000:raid:5", "o,7,500,500,100,36000", "a,7,90"}},
            {"Planet", 100, {"o,7,500,500,100,36000,103,blue", "a,7,90", "n,7,x,6000,Ann,12,300,7:AB,gold", "vs,7,5"}},
            {"WarpGate", 100, {"g,7,5.5,6,200,200,true,[i0] gate,300", "sdn,7,gate", "lnk,7,1,2", "act,7,none:2000:raid:5"}},
            // clang-format on
            {"MiningOutpost", 100,
                {"ac,7,x,x,30,raid", "st,7,1,0.5,60", "ow,7,7:AB:Wolves,2:0.5:60:4,8:CD:Foxes,1:0:0:4,0.5,60",
                    "ss,7,100,0.5,60,50", "mn,7,x,5000"}},
            // clang-format off
            {"MetaMapEscalation", 100, {"ac,7,s,c", "ph,7,meta_escalation_rage_phase,1,60000,15000,10,5,1,4,2", "phc,7,idle,1,-1"}},
            {"Base", 101, {"ac,101:7,5,6,6000", "av,101:7,12,0,Ann,gold,2", "aa,101:7,7:AB", "hl,101:7,0.4,60000", "pvp,101:7,60,30000"}},
            {"Asteroid", 101, {"ac,7,5,x", "av,7,1,3,x,5,6", "p,7,5,6"}},
            {"Artifact", 101, {"av,7,5000", "p,7,5,6"}},
            {"Complex", 101, {"av,7,5000", "act,7,none:2000:raid:5"}},
            {"BlackMarket", 101, {"bm,7,990,6,10,5000,6000"}},
            // clang-format on
        };
    }

    MetaObjectController& Add(const Kind& kind, bool withLines = true) {
        // Drops the message code but keeps the rest of the line; the ID is cut off at the next
        // comma below. "ac,101:7,5,6,6000" becomes "101:7,5,6,6000" and then "101:7".
        const std::string_view id = kind.Lines[0].substr(kind.Lines[0].find(',') + 1);
        Follow(kind.Map);
        // The "t" line names a type, not a tag, so a type such as "Star01" with the tag "Star"
        // must be defined before the object is announced.
        Define(std::string(kind.Tag) + "01", {{"tag", kind.Tag}});
        Tell("t," + std::string(id.substr(0, id.find(','))) + "," + std::string(kind.Tag) + "01", kind.Map);
        for (const std::string_view line : kind.Lines)
            if (withLines) {
                // A refused line fails the test but doesn't stop it, so the remaining lines are
                // still sent.
                EXPECT_EQ(Tell(line, kind.Map), "taken") << line;
            }
        return Object(id.substr(0, id.find(',')), kind.Map);
    }

    // Both the tag and the map must match. An unknown pair throws, so a misspelt tag can't pass
    // unnoticed.
    MetaObjectController& Add(std::string_view tag, int map = 100, bool withLines = true) {
        for (const Kind& kind : Kinds())
            if (kind.Tag == tag && kind.Map == map) return Add(kind, withLines);
        throw std::logic_error("no such kind");
    }
};

// Derives from `Disposable` and is created with `New`, like the other listeners here that are
// bound to events.
struct Counter : Disposable {
    void Count() { ++Times; }

    int Times = 0;
};

}  // namespace

TEST_F(MapObjectTest, ObjectsShowTheValuesFromTheServer) {
    const struct {
        std::string_view Tag;
        int Map;
        // `Shows` is a text with items in brackets, which the object's node fills in. Times arrive
        // in milliseconds and are shown in seconds: the base's health of 0.4 with 60000 for a full
        // repair leaves 0.6 * 60 = 36.
        std::string_view Shows, Expected, State;
        // The comet's distance of 75 fits an ellipse seen from its focus: with the size 100, the
        // eccentricity 0.5 and the angle 90, it is 100 * (1 - 0.25) / (1 + 0.5 * 0) = 75. The
        // ellipse itself is turned by 1 radian.
        Vector2 Pos;
    } ROWS[] = {
        {"Star", 100, "[starTitle]", "Star", "yellow", {5, 6}},
        {"Comet", 100, "", "", "normal", Vector2(500 + std::cos(1 + M_PI_2) * 75, 500 + std::sin(1 + M_PI_2) * 75)},
        {"BaseSpawner", 100, "", "", "normal", {5, 6}},
        {"BlackMarket", 100, "[hasDockedPlayerFleet] [timer.duration]", "0 5", "normal", {5, 6}},
        {"Rift", 100, "[numToSpawn] [isSpawning] [nextSpawn.0.activityId]", "2 1 none", "normal", {500, 600}},
        {"Planet", 100, "[name] [ownerLevel] [ownerAlliance] [mapId]", "[AB] Ann 12 AB 103", "normal", {500, 600}},
        {"WarpGate", 100, "[mapId][staticMapId] [mapIdDisplay]", "200 ", "unpopulated", {5.5, 6}},
        {"MiningOutpost", 100,
            "[currentState] [currentAllianceInfo.name] [previousSolarShardInfo.multiplier] [solarShardValue] [monitoring] [battle.state]",
            "1 Wolves 1 100 1 none", "notinalliance", {}},
        {"MetaMapEscalation", 100, "[phase] [rage] [hasPhaseTimer] [timer.cur]", "Rage 5 1 0.25", "normal", {}},
        {"Base", 101, "[name] [baseGuardCount] [health.cur] [health.rem]", "[AB] Ann 2 0.4 36", "normal", {5, 6}},
        {"Asteroid", 101, "[level] [spawnlevel] [highRange]", "5 3 6", "normal", {5, 6}},
        {"Artifact", 101, "[timer.rem]", "5", "normal", {5, 6}},
        {"Complex", 101, "[timer.rem]", "5", "normal", {}},
    };

    Context::Root().SetItem("s.generic_star_title", "Star");
    for (const auto& row : ROWS) {
        const MetaObjectController& object = Add(row.Tag, row.Map);
        EXPECT_EQ(object.Node().Process(row.Shows), row.Expected) << row.Tag;
        EXPECT_EQ(object.GetCurrentContextMenuState(), row.State) << row.Tag;
        // Compares by distance, because positions on an orbit come from sines and cosines and are
        // not exact.
        EXPECT_LT(glm::length(object.Pos() - row.Pos), 0.01) << row.Tag << ToText(object.Pos());
        // Ends the life of `object`, so that the next row starts on a new map.
        StopFollowing();
    }
}

TEST_F(MapObjectTest, ABaseOfAVeryDifferentLevelHasItsOwnMenu) {
    const MetaObjectController& base = Add("Base", 101);
    for (const auto& [difference, menu] :
        {std::pair("toohigh", "levelgate"), {"toolow", "levelgate"}, {"normal", "normal"}}) {
        // The object gets no new message between the rounds, so the menu state must be worked out
        // from this shared item at each call.
        Context::Root().SetItem("meta.contextMenu.levelDiffState", difference);
        EXPECT_EQ(base.GetCurrentContextMenuState(), menu) << difference;
    }
}

// In each message, each part is left out, replaced by a word, or replaced by a huge number. Afterwards, no position may
// be infinite.
TEST_F(MapObjectTest, ObjectsSurviveBrokenServerLines) {
    for (const Kind& kind : Kinds())
        for (const std::string_view line : kind.Lines) {
            const std::vector<std::string_view> tokens = Split(line, ',');
            // Starts at 2, because without the right code and ID the line would not reach the
            // object at all.
            for (size_t broken = 2; broken < tokens.size(); ++broken)
                for (const std::string_view with : {"", "x", "nan", "99999999999999", "1e38", "-1", "::::", ";;;;"}) {
                    // The object first gets its correct lines, so the broken one arrives as a
                    // change to a complete state.
                    MetaObjectController& object = Add(kind);
                    std::string text = JoinTokens(Tokens(tokens).first(broken));
                    // An empty replacement cuts the line off here. With `broken` = 3,
                    // "p,7,5,6,FF0000" becomes "p,7,5", while "x" makes it "p,7,5,x,FF0000".
                    if (!with.empty()) (text += ",") += with;
                    if (!with.empty())
                        for (size_t i = broken + 1; i < tokens.size(); ++i) (text += ",") += tokens[i];
                    // The answer isn't checked, since a broken line may be either taken or
                    // refused.
                    Tell(text, kind.Map);
                    // Lets movements and timers run on the values just read, as a bad speed or
                    // duration shows only after some time.
                    Wait(3);
                    ASSERT_TRUE(std::isfinite(object.Pos().x) && std::isfinite(object.Pos().y)) << text;
                    StopFollowing();
                }
        }
    // Runs one more frame, in which no time passes, before the scheduler is asked whether anything
    // is left of the objects.
    Wait(0);
    EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "");
}

// ---- Fleets that come out of rifts ----

TEST_F(MapObjectTest, ARiftAnnouncesEachFleetOnce) {
    // The fixed seed makes each failure repeatable.
    std::mt19937 random(5);
    // Returns 0 to `count` - 1. The plain remainder gives the same numbers with each standard
    // library, which `std::uniform_int_distribution` doesn't promise.
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int run = 0; run < 100; ++run) {
        auto& rift = dynamic_cast<MetaSpawnerController&>(Add("Rift", 100, false));
        const auto spawned = New<Counter>(), ended = New<Counter>();
        rift.OnSpawn.Add<&Counter::Count>(spawned.Get());
        rift.OnSpawnEnd.Add<&Counter::Count>(ended.Get());

        struct Fleet {
            int Activity;
            // Seconds from the start of the run until the fleet comes out.
            double Time;
        };

        std::vector<Fleet> fleets;
        // Makes one to six fleets, due between 0.5 and 19.5 seconds. The half second keeps them
        // away from the whole seconds at which lines are sent. Two fleets may be equal in both
        // values and must still count as two.
        for (int i = any(6) + 1; i > 0; --i) fleets.push_back({any(3), any(20) + 0.5});
        // The wait stands in the loop's header so that `continue` doesn't skip it. 35 seconds
        // leave time for the rift to close after the last fleet.
        for (int now = 0; now < 35; ++now, Wait(1)) {
            // The first line is always sent, later ones in about one second out of four.
            if (now > 0 && any(4) > 0) continue;
            std::string line = "act,7,";  // the server sends all later changes again
            // Lists the fleets still to come with their remaining time: at `now` = 3, a fleet due
            // at 7.5 is sent with 4500. Once all are out, the list is empty and the line must
            // still be taken.
            for (const Fleet& fleet : fleets)
                if (fleet.Time > now)
                    line += "a" + ToText(fleet.Activity) + ":" + ToText((fleet.Time - now) * 1000) + ":raid:5;";
            ASSERT_EQ(Tell(line), "taken");
            const auto coming = std::ranges::count_if(fleets, [&](const Fleet& fleet) { return fleet.Time > now; });
            // After the last fleet, the rift must go on spawning until it has raised `OnSpawnEnd`.
            ASSERT_EQ(rift.Node().GetValueOrElse("isSpawning", 0), coming > 0 || ended->Times == 0) << now;
        }
        EXPECT_EQ(spawned->Times, static_cast<int>(fleets.size()));
        EXPECT_EQ(ended->Times, 1);
        EXPECT_EQ(rift.Node().Process("[isSpawning] [numToSpawn]"), "0 0");
        StopFollowing();
    }
}

TEST_F(MapObjectTest, ARiftStaysOpenForAWhile) {
    const MetaObjectController& rift = Add("Rift");
    // The two fleets are due after 2 and 3 seconds, so both are out by now, but the rift must not
    // have closed yet.
    for (int i = 0; i < 4; ++i) Wait(1);
    EXPECT_EQ(rift.Node().Process("[numToSpawn] [isSpawning]"), "0 1");
    Wait(10);
    EXPECT_EQ(rift.Node().Process("[isSpawning]"), "0");
}

// ---- Moving objects ----

TEST_F(MapObjectTest, OrbitsAreIndependentOfTheFrameRate) {
    const MetaObjectController &comet = Add("Comet"), &planet = Add("Planet"), &market = Add("BlackMarket", 101);

    struct Listener : Disposable {
        void Note(Vector2 pos) {
            ++Times;
            Last = pos;
        }

        int Times = 0;
        Vector2 Last{};
    };

    const auto listener = New<Listener>();
    const_cast<MetaObjectController&>(planet).OnPosChanged.Add<&Listener::Note>(listener.Get());
    // The uneven frames add up to exactly one second. At 36000 ms a turn, the planet moves from 90
    // to 100 degrees.
    for (const double frame : {0.004, 0.5, 0.016, 0.48}) Wait(frame);
    EXPECT_NEAR(dynamic_cast<const SectorOrbitController&>(planet).OrbitAngle(), 100, 0.01)
        << "the planet must move by ten degrees a second";
    // One event for each frame, however short it is.
    EXPECT_EQ(listener->Times, 4);
    EXPECT_EQ(listener->Last, planet.Pos());
    // The market starts at x = 990 and moves by 10 in this second, which takes it to the edge,
    // where x begins again at 0.
    EXPECT_NEAR(market.Pos().x, 0, 0.01) << "the market must move around its planet";
    EXPECT_TRUE(comet.IsMoving());
}

// ---- Gates, planets, outposts ----

TEST_F(MapObjectTest, GatesOpenOnceThePlayerKnowsThem) {
    const auto maps = New<HomeAndReachableMaps>(*Connections);
    maps->SetHomePlanet(103, 10, 20, 1000, 500, "Rock;blue");
    const auto& gate = dynamic_cast<SectorWarpGateController&>(Add("WarpGate"));
    EXPECT_TRUE(gate.IsLocked());
    // from now on, the gate is known to the player
    Connections->Dispatch(Split("g,7,5,6,200,200,false,gate,300", ','), 100);
    EXPECT_EQ(gate.DestId(), 200);
    EXPECT_EQ(gate.GetCurrentContextMenuState(), "normal_wait");
    EXPECT_EQ(gate.Node().Process("[mapId] [mapIdDisplay]"), "200 200");
    const auto& planet = dynamic_cast<SectorPlanetController&>(Add("Planet"));
    // The planet's "o" line names the map 103, which was set as the home planet above.
    EXPECT_TRUE(planet.IsPlayerPlanet());
    maps->Dispose();
}

TEST_F(MapObjectTest, AnOutpostYieldsOnlyForItsOwners) {
    // The player belongs to the Foxes, who are the previous owners in the table's "ow" line; the
    // Wolves hold the outpost.
    Relations->SetAllianceId("8");
    auto& outpost = dynamic_cast<MiningOutpostController&>(Add("MiningOutpost"));
    const auto expired = New<Counter>(), banked = New<Counter>();
    outpost.OnMiningOutpostRecatureExpired.Add<&Counter::Count>(expired.Get());
    outpost.OnMiningOutpostBanked.Add<&Counter::Count>(banked.Get());
    EXPECT_EQ(outpost.GetCurrentContextMenuState(), "enemyall");
    // The timer stands at 0.5 of 60 seconds, so it runs out after 30. The event must come once and
    // not again in the frames after that.
    for (int i = 0; i < 35; ++i) Wait(1);
    EXPECT_EQ(expired->Times, 1);
    EXPECT_EQ(outpost.GetCurrentContextMenuState(), "enemycollapsing");
    Tell("st,7,2,0,0");
    Tell("ow,7,8:CD:Foxes,2:0.5:60:4,7:AB:Wolves,1:0:0:4,1,60");
    EXPECT_EQ(outpost.GetCurrentContextMenuState(), "alliance");
    Tell("ss,7,100,0.5,60,50");
    // The value falls from 100 to 0 while the player's alliance owns the outpost, which counts as
    // banked.
    Tell("ss,7,0,0,60,50");
    EXPECT_EQ(banked->Times, 1);
    Tell("ow,7,0::,1:0:0:0,8:CD:Foxes,1:0:0:4,1,60");
    EXPECT_EQ(outpost.GetCurrentContextMenuState(), "unowned");
    // Longer than a full period of 60 seconds, so a countdown that went on after the loss would
    // show up here.
    for (int i = 0; i < 70; ++i) Wait(1);
    EXPECT_EQ(banked->Times, 1) << "an outpost must yield nothing for those who have lost it";
}

TEST_F(MapObjectTest, ANewMemberSeesWhenTheAlliancesOutpostsYield) {
    auto& outpost = dynamic_cast<MiningOutpostController&>(Add("MiningOutpost"));
    // The alliance is set only after the object has got its lines, so the outpost must react to
    // the change without a new message.
    Relations->SetAllianceId("7");
    Wait(1);
    // Half of 60 seconds less the one that has passed leaves about 29. The default of 0 makes the
    // test fail if the item is missing.
    EXPECT_GT(outpost.Node().GetValueOrElse("solarShardCountdown.rem", 0.f), 20);
}

}  // namespace qd
