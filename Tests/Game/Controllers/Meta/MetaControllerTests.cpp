/*
 * Checks a map's controller as a whole: which objects, battles and warps it holds after a series
 * of messages, when its data counts as complete, and when the client follows or leaves a map. The
 * broadest test sends random messages both to the real map and to a small model and compares the
 * two after each one. The others follow a single matter with fixed messages, among them the way
 * around a planet, the search for reachable sectors and the nearest fleet. Two plain tests at the
 * end check the table of colours and the list of gate kinds.
 */
#include "Game/Controllers/Meta/HomeAndReachableMaps.h"
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Data/GateKinds.h"
#include "Tests/Game/Controllers/MapTest.h"
#include <random>
#include <set>

namespace qd {
namespace {

struct MetaControllerTest : MapTest {};

// The message "w,ID,OTHER" lets the object ID wait for the object OTHER. If OTHER is 9, the first object that has
// waited for it disposes it.
struct Waiter : MetaObjectController {
    // Reads the third token without a check, so a "w" line must be complete. Other messages go to
    // the base class.
    bool Dispatch(Tokens line) override {
        if (line[0] != "w") return MetaObjectController::Dispatch(line);
        Controller()->AddObjectDependencyPending(line[2], *this);
        return true;
    }

    // Called when an object that this one waits for has been created. `Met` keeps the IDs in the
    // order of the calls, such as "3 9 ".
    void ProcessPendingDependency(MetaObjectController& object) override {
        Met += object.Id() + " ";
        // Disposes the new object while the map is still telling those who wait for it, so the map
        // must cope with a loss in the middle of that loop.
        if (object.Id() == "9") object.Dispose();
    }

    std::string Met;
};

// A simple model of a map, which gets the same messages and must have the same state.
struct Model {
    struct Thing {
        // The battle the object is in, or empty, and the text that `Waiter::Met` must have.
        std::string Battle, Met;
    };

    std::map<std::string, Thing> Things;
    // The IDs in the order of creation, which the real map must keep in its list too.
    std::vector<std::string> Order;
    // for each object, those that wait for it, in order
    std::map<std::string, std::vector<std::string>> Battles, Waiting;

    // Takes the object out of its battle. A battle without members must not stay in the map, as
    // its mere presence means that it exists. The object's own `Battle` is left to the caller.
    void Leave(const std::string& id) {
        for (auto& [name, members] : Battles) std::erase(members, id);
        std::erase_if(Battles, [](const auto& battle) { return battle.second.empty(); });
    }

    // Also works for an unknown ID. The object stops waiting for others, but those who wait for it
    // stay in the list, so they are told if it is created again.
    void Remove(const std::string& id) {
        Leave(id);
        for (auto& [other, waiting] : Waiting) std::erase(waiting, id);
        Things.erase(id);
        std::erase(Order, id);
    }

    // Returns the same word as the real map: "taken", "left" for an unknown object or "bad" for a
    // clash of names.
    std::string Tell(const std::vector<std::string>& line) {
        const std::string& code = line[0];
        // A new size starts the map afresh, so objects, battles and waiting lists all go.
        if (code == "s") return *this = {}, "taken";
        const std::string& id = line[1];
        if (code == "t") {
            // Objects and battles share one set of names, because both have their node under
            // "instances.meta.100". Nothing is changed in this case, not even an old object.
            if (Battles.contains(id)) return "bad";
            // An object with the same ID is replaced: it leaves its battle, loses what it has met
            // and moves to the end of the order. If it waited for itself, that ends here too.
            Remove(id);
            Order.push_back(id);
            Things[id];
            // The list is emptied before the loop, so each object is told once for each time it
            // has asked.
            for (const std::string& other : std::exchange(Waiting[id], {})) {
                Things[other].Met += id + " ";
                if (id == "9") return Remove(id), "taken";  // the object has gone, so the others don't wait any longer
            }
            return "taken";
        }
        if (!Things.contains(id)) return "left";
        if (code == "r") return Remove(id), "taken";
        if (code == "w") {
            // Waiting for an object that already exists has no effect at once. It is told only
            // when that object is created anew.
            std::vector<std::string>& waiting = Waiting[line[2]];
            // Asking twice for the same object counts once.
            if (!std::ranges::count(waiting, id)) waiting.push_back(id);
            return "taken";
        }
        // The battle named in the line plays no part: the object leaves the one it is in, even if
        // that has another name.
        if (code == "br") {
            Leave(id);  // the others go on fighting
            Things[id].Battle.clear();
            return "taken";
        }
        const std::string& battle = line[2];  // the message "ba"
        // A new battle can't take the name of an object, so "ba,3,3" is refused. For a battle that
        // exists, the check isn't needed, since no object can have been created under its name.
        if (!Battles.contains(battle) && Things.contains(battle)) return "bad";
        // Joining the same battle again keeps the object's place among the members; joining
        // another one takes it out of the old battle first.
        if (!Battles.contains(battle) || std::ranges::count(Battles[battle], id) == 0) {
            Leave(id);
            Battles[battle].push_back(id);
        }
        Things[id].Battle = battle;
        return "taken";
    }
};

// Turns a list into one text, so that two lists can be compared, order included, and are readable
// in a failure.
static std::string Joined(const auto& texts) {
    std::string all;
    for (const auto& text : texts) all += text + " ";
    return all;
}

}  // namespace

TEST_F(MetaControllerTest, KeepsItsObjectsRightAfterRandomMessages) {
    std::mt19937 random(3);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int run = 0; run < 60; ++run) {
        MetaController& map = Follow(100);
        // Makes the type name "Waiter" in a "t" line create the class above.
        map.Register<Waiter>("Waiter");
        Model model;
        for (int step = 0; step < 120; ++step) {
            // Objects have the IDs 0 to 9, while the other name goes up to 11. So 10 and 11 are
            // never objects: a battle can always take these names, and whoever waits for them
            // waits in vain.
            const std::string id = ToText(any(10)), other = ToText(any(12));
            // Creating and waiting are listed twice to make them twice as likely as the other
            // messages.
            const std::vector<std::string> LINES[] = {{"t", id, "Waiter"}, {"t", id, "Waiter"}, {"r", id},
                {"w", id, other}, {"w", id, other}, {"ba", id, other}, {"ba", id, "b1"}, {"br", id, "b1", "won"},
                {"s", "1000"}};
            // Row 8 clears the map and comes only about once in 40 steps, which gives objects and
            // battles time to build up.
            const std::vector<std::string>& line = LINES[any(40) == 0 ? 8 : any(8)];
            std::string text;
            for (const std::string& token : line) text += (text.empty() ? "" : ",") + token;
            ASSERT_EQ(Tell(text), model.Tell(line)) << text;
            std::vector<std::string> ids;
            for (const auto& object : map.AllObjects()) {
                ids.push_back(object->Id());
                // The lookup adds an empty entry for an ID that the model doesn't know. The
                // comparison with `Order` below still finds such an object.
                ASSERT_EQ(dynamic_cast<Waiter&>(*object).Met, model.Things[object->Id()].Met) << text;
                ASSERT_EQ(dynamic_cast<Waiter&>(*object).BattleId(), model.Things[object->Id()].Battle) << text;
            }
            ASSERT_EQ(Joined(ids), Joined(model.Order)) << text;
            // Looks only at the name just used and at "b1", the one battle name that is not a
            // number.
            for (const std::string& name : {other, std::string("b1")}) {
                // Null if there is no such battle; an empty list of members never stands for one.
                const MapBattles::Participants* participants = map.Battles().GetBattleParticipants(name);
                std::vector<std::string> members;
                if (participants)
                    for (const auto& member : *participants) members.push_back(member->Id());
                ASSERT_EQ(Joined(members), model.Battles.contains(name) ? Joined(model.Battles[name]) : "") << text;
                const std::string node = "instances.meta.100." + name;
                // The node must exist exactly as long as an object or a battle has this name, so
                // one left behind fails as well.
                ASSERT_EQ(Context::Root().Exists(node) != nullptr, participants || model.Things.contains(name)) << text;
                if (participants) {
                    ASSERT_EQ(Shown("[" + node + ".numParticipants]"), ToText(members.size())) << text;
                }
            }
        }
        StopFollowing();
        ASSERT_FALSE(Context::Root().Exists("instances.meta.100"));
        // Lets the scheduler drop what was disposed with the map before it is asked for leftovers.
        Scheduler::Inst().Update();
        ASSERT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "");
    }
}

// If a map was requested twice, it is complete when the second answer has come, or after 15 seconds. Each request has
// its own 15 seconds.
TEST_F(MetaControllerTest, IsCompleteOnceTheLastAnswerArrivesOrTimesOut) {
    Ref<MetaConnectionHandle> fleet = Connections->ConnectMeta(100, MetaConnectionType::Fleet),
                              view = Connections->ConnectMeta(100, MetaConnectionType::Spectator);
    // Plays one full answer of the server, from the size to the end, and tells whether the map
    // then counts as complete.
    const auto hear = [&] {
        for (const char* line : {"s,1000", "eof"}) Connections->Dispatch(Split(line, ','), 100);
        return fleet->Controller()->InitialDataLoaded();
    };
    // Two connections have made two requests, so the first answer isn't enough.
    EXPECT_FALSE(hear());
    EXPECT_TRUE(hear());
    Wait(14.5);
    SafeDispose(view);  // asks for the map again, without its view
    // 16.5 seconds after the first requests but only 2 after the latest, so an old time limit must
    // not complete the new request.
    Wait(2);
    EXPECT_FALSE(fleet->Controller()->InitialDataLoaded())
        << "the map must not be complete before its new data has come";
    view = Connections->ConnectMeta(100, MetaConnectionType::Spectator);
    // Two requests are open again, from the disposal and from the new view, and only one is
    // answered here.
    EXPECT_FALSE(hear());
    Wait(17);
    EXPECT_TRUE(fleet->Controller()->InitialDataLoaded())
        << "the map must be complete after a while, even if an answer is missing";
    SafeDispose(fleet), SafeDispose(view);
}

TEST_F(MetaControllerTest, ReadsItsSizeBeforeAnyObject) {
    const auto handle = Connections->ConnectMeta(101, MetaConnectionType::Spectator);
    MetaController& planet = *handle->Controller();
    // The map has no size yet, so the object is ignored instead of being created without a valid
    // position.
    EXPECT_EQ(Tell("t,7,Rock", 101), "left");
    EXPECT_EQ(Tell("s,wide,500", 101), "bad");
    EXPECT_EQ(Tell("s,1000,500,Rock;FF0000;50;Star01;00FF00", 101), "taken");
    EXPECT_EQ(dynamic_cast<PlanetController&>(planet).PlanetBackground()->StarType, "Star01");
    // The bounds run downwards from 0 to -500, unlike the positions in the geometry, which run
    // from 0 to 500.
    EXPECT_EQ(planet.Bounds(), Rect(0, -500, 1000, 500));
    EXPECT_TRUE(planet.Geometry().Contains({990, 450})) << "a planet's positions must run from 0 to its height";
    // From 990 over the edge at 1000 to 20 is 10 + 20 = 30; the way back is negative.
    EXPECT_FLOAT_EQ(planet.Geometry().ShortestWayX(990, 20), 30) << "the shorter way around the planet must be found";
    EXPECT_FLOAT_EQ(planet.Geometry().ShortestWayX(20, 990), -30);
    // The map 100 is a sector, which has edges, so only the direct way counts: 20 - 990 = -970.
    EXPECT_FLOAT_EQ(MapGeometry(100, {1000, 1000}).ShortestWayX(990, 20), -970);
    EXPECT_FLOAT_EQ(MapGeometry(101, {}).ShortestWayX(990, 20), -970)
        << "there must be no way around a map of unknown size";
}

TEST_F(MetaControllerTest, CreatesASimilarObjectForAnUnknownType) {
    Define("FleetIRSEC03", {{"tag", "Fleet"}});
    MetaController& map = Follow(100);
    // The type "NewFleet" isn't defined, but the fourth token leads to the known fleet type, so
    // the object becomes a fleet. The next line has no such hint.
    Tell("t,7,NewFleet,irsecfleet");
    Tell("t,8,NewRock");
    EXPECT_TRUE(map.FindObj<MetaFleetController>("7"));
    EXPECT_FALSE(map.FindObj<MetaFleetController>("8"));
    EXPECT_EQ(Log.Reports().find("Missing type info"), Log.Reports().rfind("Missing type info"))
        << "an unknown type must be reported only once";
}

// ---- Connections ----

TEST_F(MetaControllerTest, IsFollowedOnlyWhileSomebodyNeedsIt) {
    using enum MetaConnectionType;
    const auto connect = [&](MetaConnectionType type) { return Connections->ConnectMeta(100, type); };
    auto fleet = connect(Fleet);
    // `TakeOrders` returns what was sent to the server since the last call, so each check covers
    // only the steps just before it.
    EXPECT_EQ(TakeOrders(), "[100] f 100\n");
    // Two viewers need just one order, as the map is already followed with a view after the first.
    auto first = connect(Spectator), second = connect(Spectator);
    EXPECT_EQ(TakeOrders(), "[100] n 100\n");
    Tell("s,1000");
    Tell("t,7,Rock");
    first->Dispose();
    // The second call must have no effect. If it counted, the map would lose its view while
    // `second` still needs it.
    first->Dispose();
    EXPECT_EQ(TakeOrders(), "");
    // The last viewer has gone but the fleet remains, so the map is asked for again in the lesser
    // form and not left.
    second->Dispose();
    EXPECT_EQ(TakeOrders(), "[100] f 100\n");
    EXPECT_EQ(Connections->Find(100)->FindObj("7"), nullptr)
        << "the old objects must go, since the server sends all of them again";
    fleet = nullptr;  // released without `Dispose`
    // Without `Dispose`, the connection is given up only at the end of the frame.
    EndFrame();
    EXPECT_EQ(TakeOrders(), "[100] x\n");
    EXPECT_EQ(Connections->Find(100), nullptr);

    const auto old = connect(Fleet);
    Connections->DisconnectAllMetaMaps();
    EXPECT_TRUE(old->IsDisposed());
    const auto fresh = connect(Fleet);
    // A late call on the old handle must not close the new connection to the same map.
    old->Dispose();
    EXPECT_FALSE(fresh->IsDisposed());
}

TEST_F(MetaControllerTest, KnowsWhichMapsThePlayerCanReach) {
    const auto maps = New<HomeAndReachableMaps>(*Connections);
    const auto hear = [&](std::string_view line, int mapId) { Connections->Dispatch(Split(line, ','), mapId); };
    // The planet 103 lies in the sector 100, which is therefore the first to be asked.
    maps->SetHomePlanet(103, 10, 20, 1000, 500, "Rock;blue");
    EXPECT_EQ(TakeOrders(), "[100] f 100\n");
    hear("g,1,x,y,200", 100);
    // A second gate to the same sector must not lead to a second visit.
    hear("g,2,x,y,200", 100);
    hear("g,3,x,y,300", 200);  // this message belongs to another sector
    hear("pli,101,102", 100);
    // Once the home sector is complete, it is left and the sector behind its gates is asked in
    // turn.
    hear("eof", 100);
    EXPECT_EQ(TakeOrders(), "[100] x\n[200] f 200\n");
    hear("pli,301", 300);  // the client hasn't asked for this
    // The word that isn't a number is skipped and the rest of the list still counts. This list is
    // enough to leave the neighbouring sector; no "eof" is needed.
    hear("pli,201,many,202", 200);
    EXPECT_EQ(TakeOrders(), "[200] x\n");
    EXPECT_EQ(maps->AllowedWarpLocations(), std::vector{200});
    EXPECT_EQ(maps->ValidPlanets(), (std::vector{101, 102, 201, 202}));
    EXPECT_TRUE(maps->IsValidMetaMapId(202));
    // The planet's ID is still 103, so what was found around it is kept.
    maps->SetHomePlanet(103, 30, 40, 0, 0, "");  // the base has moved to another planet
    EXPECT_TRUE(maps->IsValidMetaMapId(202));
    // The planet 203 lies in another sector, so the list of reachable maps starts again.
    maps->SetHomePlanet(203, 30, 40, 0, 0, "");
    EXPECT_FALSE(maps->IsValidMetaMapId(202));
    maps->Dispose();
}

// ---- Objects ----

TEST_F(MetaControllerTest, KnowsTheParticipantsOfBattles) {
    Define("Raider", {{"tag", "Fleet"}, {"maxAssistingPlayers", 3}});
    MetaController& map = Follow(100);
    for (const char* line : {"t,7,Raider", "ac,7,1,4,x,0,raid", "t,8,Ship", "t,9,Ship"}) Tell(line);
    // Points to the type's definition, through which the fleet's template offers
    // `maxAssistingPlayers`.
    Object("7").Node().SetItem("fleetTemplate", ">/objects.Raider");
    Object("8").SetPlayerId("6000");
    Object("9").SetPlayerId("5000");
    // The first number after "server" decides the state: 0 means the battle has started for fleet
    // 8, 12.5 that it is still starting for fleet 9. The last token makes 8 the leader.
    for (const char* line : {"ba,7,b", "bj,8,b,server,0,0,x,x,1", "bj,9,b,server,12.5,0,x,x,0"})
        EXPECT_EQ(Tell(line), "taken") << line;
    EXPECT_EQ(
        Shown(
            "[instances.meta.100.8.battle.state] [instances.meta.100.9.battle.state] [instances.meta.100.b.numParticipants] "
            "[instances.meta.100.b.totalSlotsAvailable] [instances.meta.100.b.playerFleet.playerId] [instances.meta.100.b.coopLeader.playerId]"),
        "started starting 3 5 5000 6000");
    EXPECT_TRUE(map.Battles().IsCoopBattle("b"));
    EXPECT_EQ(map.Battles().GetCoopLeader("b")->Id(), "8");
    // The fleet 9 is found although 8 joined before it.
    EXPECT_EQ(map.Battles().GetFirstPlayerBattleObject(&Object("7"))->Id(), "9");
    // Removing an object from the map must take it out of its battle too, without a "br" line.
    Tell("r,9");
    EXPECT_EQ(Shown("[instances.meta.100.b.numParticipants]"), "2");
    Tell("br,8,b,won");
    EXPECT_TRUE(map.Battles().Has("b")) << "the battle must go on for the others";
    Tell("br,7,b,won");
    EXPECT_FALSE(map.Battles().Has("b"));
    EXPECT_EQ(Object("8").ActivityState(), "idle");
}

TEST_F(MetaControllerTest, FindsTheNearestTarget) {
    MetaController& map = Follow(101);

    // Seen from the base at x = 20, the fleets are 30, 80 and 20 away, the first one over the
    // planet's edge.
    const struct {
        const char* Id;
        int X;
        const char* Template;
        const char* Tags;
    } FLEETS[] = {{"1", 990, "raid", "ore"}, {"2", 100, "raid", "ore;elite"}, {"3", 40, "trade", ""}};

    Tell("t,5,Base", 101);
    Object("5", 101).SetPos({20, 0});
    for (const auto& row : FLEETS) {
        Define("Ship", {{"tag", "Fleet"}});
        Tell("t," + std::string(row.Id) + ",Ship", 101);
        Tell("ac," + std::string(row.Id) + ",1,1,x,0," + row.Template + ",x," + row.Tags, 101);
        auto& fleet = Object<MetaFleetController>(row.Id, 101);
        fleet.SetPos({row.X, 0});
        map.Fleets().AddIvraFleet(fleet);
    }
    const MetaObjectController* home = &Object("5", 101);
    // No template is called "_", and the nearest fleet of all is returned.
    EXPECT_EQ(map.Fleets().FindClosestFleetToObject(home, 0, "_")->Id(), "3");
    EXPECT_EQ(map.Fleets().FindClosestFleetTemplate(home, 0, "raid")->Id(), "1")
        << "the shorter way around the planet must count";
    // A fleet must have both tags, which only 2 does. With tags given, the template "trade"
    // doesn't decide, as 2 is a "raid".
    const std::string_view tags[] = {"elite", "ore"};
    EXPECT_EQ(map.Fleets().FindClosestFleetTemplate(home, 0, "trade", tags)->Id(), "2");
    Tell("t,1,Ship", 101);  // replaces an object with the same id
    // The old fleet must leave the list when it is replaced. The new one hasn't been added, so two
    // remain.
    EXPECT_EQ(map.Fleets().IvraFleetList().size(), 2u);
}

TEST_F(MetaControllerTest, ShowsAWarpUntilItIsOver) {
    MetaController& map = Follow(100);
    EXPECT_EQ(Tell("wi,10,20,8/5000/1/x/0/x/x/none/0/103,0.25,8000,x"), "taken");
    // The reference keeps the warp alive after the map has dropped it, so its state can still be
    // read below.
    const Ref<MetaWarpController> warp = map.Warps().All().begin()->second;
    EXPECT_EQ(warp->MetaFleetId() + " " + warp->WarpURL().WarpURL, "8 warpin_normal");
    EXPECT_FLOAT_EQ(warp->Progress(), 0.25f);
    // A quarter of the 8 seconds is over at the start, so 6 remain: after 5 the warp must still be
    // there, after 7 it must be gone.
    Wait(5);
    EXPECT_FALSE(warp->IsDisposed());
    Wait(2);
    EXPECT_TRUE(warp->IsDisposed());
    EXPECT_TRUE(map.Warps().All().empty());
    EXPECT_EQ(Tell("wi,10,20,8,0,0,x"), "taken") << "a warp of an unknown player must be accepted";
    StopFollowing();
}

// ---- Colours of friends and enemies ----

TEST(Stance, DependsOnTheRelationAndWhereItIsShown) {
    using enum Stance;
    constexpr auto ANNOUNCED = PlayerRelations::CivilWar::ANNOUNCED, STARTED = PlayerRelations::CivilWar::STARTED;
    using A = AllianceStance;

    // How the player's base, fleet, label, escort, planet and jump must be coloured.
    const struct {
        const char* Who;
        // Members that a row leaves out keep their defaults, so a row names only what differs from
        // a stranger.
        OwnerRelations Facts;
        // Must be in the order of `StanceUse`, because the loop below turns the index into that
        // type. In the civil war, an announced start lowers AT_WAR to ALERT in four places, but
        // the label and the planet still show the plain relation.
        std::array<Stance, 6> Expected;
    } ROWS[] = {
        // clang-format off
        {"own", {.IsOwn = true, .IsAllied = true}, {OWN, OWN, OWN, OWN, OWN, OWN}},
        {"ally", {.IsAllied = true, .IsFoe = true, .CivilWar = STARTED}, {ALLIED, WAR, ALLIED, ALLIED, ALLIED, ALLIED}},
        {"friendly, but an enemy in the war", {.Relation = A::FRIENDLY, .CivilWar = STARTED}, {FRIENDLY, FRIENDLY, FRIENDLY, FRIENDLY, FRIENDLY, FRIENDLY}},
        {"an enemy once the announced war begins", {.Relation = A::AT_WAR, .CivilWar = ANNOUNCED}, {ALERT, ALERT, WAR, ALERT, WAR, ALERT}},
        {"on alert, and an enemy in the war", {.Relation = A::ON_ALERT, .CivilWar = STARTED}, {WAR, WAR, ALERT, WAR, ALERT, WAR}},
        {"a friend from an alliance at war", {.IsFriend = true, .Relation = A::AT_WAR}, {WAR, WAR, WAR, WAR, WAR, FRIENDLY}},
        {"a friend from a neutral alliance", {.IsFriend = true, .IsFoe = true, .Relation = A::NEUTRAL}, {FRIENDLY, FRIENDLY, FRIENDLY, NONE, NONE, FRIENDLY}},
        {"foe", {.IsFoe = true}, {WAR, WAR, WAR, WAR, NONE, WAR}},
        {"stranger", {}, {NONE, NONE, NONE, NONE, NONE, NONE}},
        // clang-format on
    };

    for (const auto& row : ROWS)
        for (size_t place = 0; place < 6; ++place)
            EXPECT_EQ(StanceOf(row.Facts, static_cast<StanceUse>(place)), row.Expected[place])
                << row.Who << " at place " << place;
}

TEST(GateKinds, HaveUniqueTags) {
    // Must be changed together with the list whenever a kind is added or removed.
    EXPECT_EQ(GateKinds().size(), 60u);
    std::set<std::string_view> tags;
    // `insert` reports false for a tag that is already in the set, so the failure names the
    // duplicate.
    for (const GateKind& kind : GateKinds()) EXPECT_TRUE(tags.insert(kind.Tag).second) << kind.Tag;
    EXPECT_EQ(FindGateKind("UnknownSpaceSpaceRift")->Look, "UnknownSpaceRift");
    // An unknown tag gives null, so callers must check the result before they use it.
    EXPECT_EQ(FindGateKind("Asteroid"), nullptr);
}

}  // namespace qd
