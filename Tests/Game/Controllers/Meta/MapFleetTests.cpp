/*
 * Feeds server messages as plain text lines to a followed map and checks what its fleet
 * controllers then report: position, rotation, activity, target, names, colours and signals.
 * Fixture tests call Follow(100) first, create fleets with Add, send further lines with Tell and
 * let time pass with Wait. Results are read from the controller or through the text placeholders
 * that the interface uses. FleetMotion and FleetKind are tested directly, without a map. Two tests
 * draw random input from fixed seeds, so a failure can be repeated.
 */
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/FleetKind.h"
#include "Game/Controllers/Meta/MetaFleetController.h"
#include "Game/Controllers/Meta/MetaMarketController.h"
#include "Game/Controllers/Meta/Stance.h"
#include "Game/Doors/RootView.h"
#include "Tests/Game/Controllers/MapTest.h"
#include <random>

namespace qd {
namespace {

// Registers the one fleet type and the one raid that the messages below refer to. The two label
// texts are templates: with "[s0] [i0]", a level 12 fleet of owner 1 is shown as its faction name
// followed by 12.
struct MapFleetTest : MapTest {
    MapFleetTest() {
        Define("FleetIVRA03", {{"tag", "Fleet"}});
        Define("raid", {{"iconType", "FleetIVRA03"}, {"missionKey", "CARGO:3"}});
        Context::Root().SetItem("s.cargo_fleet_label", "[s0] cargo [i0]");
        Context::Root().SetItem("s.meta_fleet_label", "[s0] [i0]");
    }

    // Adds a fleet, with everything that the server sends for a new one.
    MetaFleetController& Add(std::string_view id, std::string_view owner,
        std::string_view names = "Wolf,12,Ann,30,7:AB,1,", int mapId = 100) {
        // The name line "an" goes out before the owner line "ac", so each test that uses Add also
        // covers a name that arrives while the owner is still unknown. Owner 5000 is the local
        // player, and owner 1 makes an IVRA fleet. The "end" line must come last, because
        // readiness is judged when it arrives.
        const std::string fleet(id);
        Tell("t," + fleet + ",FleetIVRA03", mapId);
        Tell("an," + fleet + "," + std::string(names), mapId);
        Tell("ac," + fleet + "," + std::string(owner) + ",2,x,103,raid", mapId);
        Tell("av," + fleet + ",1,0,100,5,1", mapId);
        Tell("end," + fleet, mapId);
        return Object<MetaFleetController>(id, mapId);
    }

    // Reads a value the way a text on screen would, by having a placeholder replaced. The path is
    // fixed to map 100, so fleets on another map can't be read with it.
    std::string Of(std::string_view id, std::string_view key) const {
        return Shown("[instances.meta.100." + std::string(id) + "." + std::string(key) + "]");
    }
};

}  // namespace

// ---- Motion ----

TEST(FleetMotion, IsSmoothAndOnTimeForRandomFlights) {
    std::mt19937 random(3);
    const auto any = [&](double most) { return std::uniform_real_distribution(0.0, most)(random); };
    for (int run = 0; run < 200; ++run) {
        // Odd runs use a map that is twice as wide as it is high, so a mix-up of the two axes
        // shows. Start and target stay within 1000 by 500 and thus fit both maps.
        const MapGeometry geometry = run % 2 ? MapGeometry(101, {1000, 500}) : MapGeometry(100, {1000, 1000});
        FleetMotion motion;
        double now = any(1e6);
        Vector2 place(any(1000), any(500));
        motion.PlaceAt(place);
        for (int flight = 0; flight < 10; ++flight) {
            const Vector2 to(any(1000), any(500));
            // About a quarter of the flights take no time at all. Their speed is set to 0 to avoid
            // a division by zero, and the fleet must be at its target at once.
            const double seconds = any(4) < 1 ? 0 : any(20);
            const Vector2 way = geometry.ShortestWay(place, to);
            const double speed = seconds > 0 ? glm::length(way) / seconds : 0;
            // the server reports a position that is slightly ahead
            const Vector2 late = way * static_cast<float>(any(std::min(0.3, 0.5 / std::max(seconds, 1e-3))));
            // The lead is at most 0.3 of the way and at most half a second of flight. A flight of
            // 10 s gets up to 0.05 of its way, one of 1 s up to 0.3. The lower limit of 1e-3 keeps
            // the division valid for flights without duration.
            motion.Fly(geometry, place + late, to, 0, seconds, now);
            const double end = now + seconds;
            Vector2 before = motion.PosAt(now);
            // A timed flight must begin where the fleet was last shown, not at the reported
            // position ahead of it. A flight of 0 seconds is exempt, since it moves the fleet
            // straight to its target.
            if (seconds > 0) {
                EXPECT_LT(glm::length(geometry.ShortestWay(place, before)), 0.01);
            }
            float facing = motion.FacingAt(now);
            while (now < end) {
                const double step = std::min(any(0.2) + 0.001, end - now);
                // The extra 1e-9 lets the loop finish when rounding leaves the sum just below the
                // end, and the outer minimum keeps the time from passing it.
                now = std::min(now + step + 1e-9, end);
                const Vector2 at = motion.PosAt(now);
                ASSERT_TRUE(std::isfinite(at.x) && std::isfinite(at.y));
                // The fleet may go faster than its average speed while it makes up the difference
                // to the reported position, but at most 2.5 times as fast. At speed 40 and a step
                // of 0.1 s the limit is (100 + 0.1) * 0.1 + 0.01 = 10.02.
                EXPECT_LE(glm::length(geometry.ShortestWay(before, at)), (speed * 2.5 + 0.1) * step + 0.01)
                    << "the fleet must take the shorter way, without a jump";
                // The remainder folds the difference into -180 to 180 degrees. A turn from 350 to
                // 10 gives -340, which becomes 20, so crossing north doesn't count as a huge turn.
                EXPECT_LE(std::abs(std::remainder(motion.FacingAt(now) - facing, 360.f)),
                    FleetMotion::TURN_SPEED * step + 0.01);
                before = at;
                facing = motion.FacingAt(now);
            }
            EXPECT_LT(glm::length(geometry.ShortestWay(motion.PosAt(now), to)), 0.01)
                << "the fleet must arrive on time";
            EXPECT_TRUE(motion.IsOver(now));
            place = motion.PosAt(now);
            // On the second map the position must also lie within the borders after a flight that
            // crossed an edge, not merely be equivalent to the target.
            if (run % 2) {
                EXPECT_TRUE(geometry.Contains(place));
            }
            if (any(2) < 1) {
                // The server may report a stop slightly beyond the target. The shown position must
                // not jump at that moment, but must reach the reported place within a second.
                // After a flight without duration the tolerance of 1e9 switches the first check
                // off.
                motion.Arrive(to + late, now);
                EXPECT_LT(glm::length(geometry.ShortestWay(motion.PosAt(now), place)),
                    std::max(0.01, speed > 0 ? 0.01 : 1e9));
                // The target plus the lead can lie past the edge of the map, so it is wrapped
                // before it serves as the start of the next flight.
                place = geometry.Wrapped(to + late);
                now += 1;
                EXPECT_LT(glm::length(geometry.ShortestWay(motion.PosAt(now), place)), 0.01);
            }
        }
    }
}

TEST_F(MapFleetTest, FliesTurnsAndStops) {
    Follow(100);
    MetaFleetController& fleet = Add("7", "5000");
    Tell("i,7,0,0,90");
    EXPECT_EQ(fleet.DisplayRotation(), 90) << "a new fleet must have its direction at once";
    // The first direction was taken over at once, while this second one starts a turn. The line
    // after it lacks the direction, so it must be refused as a whole and leave the position at
    // 0,0.
    Tell("p,7,0,0,350");
    EXPECT_EQ(Tell("p,7,5,5"), "bad");
    EXPECT_EQ(fleet.Pos(), Vector2(0, 0));
    EXPECT_EQ(fleet.ActivityState(), "idle");
    // Half of the way from 0 to 100 is already flown, so the fleet starts at 50. The whole way
    // takes 10000 ms, which makes 10 units a second: after 3.01 s it is at about 80.
    Tell("m,7,0,0,100,0,0.5,10000,12");
    EXPECT_EQ(fleet.Pos(), Vector2(50, 0));
    Wait(0.01);
    // The heading goes from 350 up to 360, which is 0. A turn the long way round would already be
    // below 350 here.
    EXPECT_GT(fleet.DisplayRotation(), 350) << "the fleet must turn the shorter way, past 360 degrees";
    Wait(3);
    EXPECT_NEAR(fleet.Pos().x, 80, 0.2);
    EXPECT_FLOAT_EQ(fleet.DisplayRotation(), 0);
    EXPECT_TRUE(fleet.IsMoving());
    // At this speed the last 20 units take about 2 s, so a remaining time above 8 can't be derived
    // from the position.
    EXPECT_GT(fleet.RemainingTime(), 8);
    Tell("ba,7,b");
    Wait(5);
    EXPECT_NEAR(fleet.Pos().x, 80, 0.2) << "the fleet must stop where the battle began";
    // -1 stands for no running time. A fleet with only its type known shows the same value in its
    // timer.
    EXPECT_EQ(fleet.RemainingTime(), -1);
    Tell("bc,7,b");
    Tell("wo,7,200,0,4000,5,x,0,0");
    EXPECT_EQ(Of("7", "activity.type") + Of("7", "warpDest"), "warp200");
    // The warp lasts 4000 ms. Its destination must still be known after 2 s and be back to 0 after
    // 5 s.
    Wait(2);
    EXPECT_EQ(fleet.WarpDest.Get(), 200);
    Wait(2);
    Wait(1);
    EXPECT_EQ(fleet.WarpDest.Get(), 0);
    Tell("rw,7,0.5,4000");
    EXPECT_TRUE(fleet.IsRecallLock());
    Tell("rw,7,0,4000");
    EXPECT_FALSE(fleet.IsRecallLock());

    const MetaFleetController& wreck = Add("8", "1");
    Tell("i,8,0,0,90");
    // The first value is the health, and 0 turns the fleet into a wreck. It then turns by 5
    // degrees a second without any message: 90 becomes 100 after 2 s.
    Tell("av,8,0,0,100,5,1");
    Wait(2);
    EXPECT_FLOAT_EQ(wreck.DisplayRotation(), 100) << "a wreck must drift";
}

// ---- Kinds of fleets ----

TEST(FleetKind, FollowsFromOwnerTypeAndLevel) {
    // The rows sit on the borders between cases. Owner 1000 is an enemy player, while 999 with an
    // IRSEC type is not. Level 45 is still an ordinary fleet and 46 an elite one. The first row
    // shows that being the player's own fleet counts before the type.
    const struct {
        FleetKind::Facts Fleet;
        const char *Type, *Menu;
    } ROWS[] = {
        // clang-format off
        {{.IsOwn = true, .Owner = 5000, .Type = "FleetIRSEC03"}, "PlayerFleet", "PlayerFleet"}, {{.Owner = 1000}, "EnemyFleet", "EnemyFleet"},
        {{.Owner = 999, .Type = "FleetIRSEC03"}, "IRSECFleet", "Ivra"}, {{.IsStatic = true, .Type = "FleetAlienBase01"}, "AlienFleet", "StaticPositionFleet"},
        {{.Level = 45, .Type = "FleetEvent01"}, "IvraProspector", "Ivra"}, {{.Level = 46, .Type = "FleetEvent01"}, "IvraProspectorElite", "Ivra"},
        {{.Level = 29, .Type = "x"}, "PlanetIvra", "Ivra"}, {{.Level = 45}, "SectorIvra", "Ivra"}, {{.Level = 46}, "IvraElite", "Ivra"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        EXPECT_EQ(FleetKind::TypeOf(row.Fleet), row.Type) << row.Fleet.Type << row.Fleet.Level;
        EXPECT_EQ(FleetKind::MenuOf(row.Fleet), row.Menu) << row.Fleet.Type << row.Fleet.Level;
    }
}

TEST(FleetKind, ChoosesTheMenuForTheFleetsState) {
    using Is = FleetKind::MenuFacts;
    // Builds a wreck as seen by player 5, who is in alliance 7 unless the row says otherwise. The
    // rows then vary who destroyed it and whether its cargo can still be taken.
    const auto wreck = [](std::string_view destroyer, std::string_view alliance, std::string_view ours = "7",
                           bool canBeRobbed = true, bool isShared = false) {
        return Is{.IsDestroyed = true,
            .IsOwnedByNobody = true,
            .CanBeRobbed = canBeRobbed,
            .IsShared = isShared,
            .Player = "5",
            .PlayerAlliance = ours,
            .Destroyer = destroyer,
            .DestroyerAlliance = alliance};
    };

    // Several facts can hold at once, and the rows fix which one wins. A battle comes before a
    // forced return and before destruction. Alliance "0" means none, so two players who both have
    // "0" are not allies and the wreck counts as destroyed by another. A wreck that can't be
    // robbed, or whose cargo is shared, is plain "destroyed" even for the player who destroyed it.
    const struct {
        Is Fleet;
        const char* State;
    } ROWS[] = {
        // clang-format off
        {{.IsInBattle = true, .IsForcedToReturn = true}, "battle"}, {{.IsInBattle = true, .IsInCoopBattle = true, .IsDestroyed = true}, "coopbattle"},
        {wreck("6", "7"), "destroyed"}, {wreck("5", "7"), "destroyedByPlayer"}, {wreck("6", "8"), "destroyedByOther"},
        {wreck("6", "0", "0"), "destroyedByOther"},
        {wreck("5", "7", "7", false), "destroyed"}, {wreck("5", "7", "7", true, true), "destroyed"},
        {{.IsForcedToReturn = true, .IsOwn = true}, "forcedRecallFlag"}, {{.IsThief = true, .IsOwn = true, .IsOnSector = true}, "normal_sector"},
        {{.IsThief = true}, "thief"}, {{.IsThief = true, .IsOwnedByNobody = true}, "normal"},
        {{.IsGuarding = true, .IsOwnedByNobody = true, .Type = "PlanetIvra"}, "guarding"},
        {{.IsGuarding = true, .Type = "SectorIvra"}, "normal"},
        // clang-format on
    };

    for (const auto& row : ROWS) EXPECT_EQ(FleetKind::MenuStateOf(row.Fleet), row.State);
}

TEST_F(MapFleetTest, ShowsTheNameOfItsOwner) {
    MetaController& map = Follow(100);
    // The player's own fleet shows the first field of its name line, "Wolf". A fleet of another
    // player shows the third field instead, with the alliance tag in front of it.
    Add("7", "5000");
    Add("8", "6000", "x,12,[player][player],30,7:[s0],1,");
    Add("9", "1", "none,12,IVRA,1,0:0,1,");
    EXPECT_EQ(Of("7", "player") + Of("7", "isLocalPlayer"), "Wolf (12)1")
        << "a player's name must be shown even if it came before the owner";
    EXPECT_EQ(Of("8", "player"), "[[s0]] [player][player] (12)")
        << "codes in a player's name must not be replaced by texts";
    EXPECT_EQ(Of("9", "player"), Shown("[/s.ivra] 12"));
    // Of the three fleets so far, the one with owner 1 is the only one that belongs in this list.
    EXPECT_EQ(map.Fleets().IvraFleetList().size(), 1u);
    // The raid named in the owner line now has a theme name, which replaces the whole label, level
    // included. The descriptor still comes from the first name field: "Ore" gives "_ivra_ore".
    Context::Root().SetItem("objects.raid.theme.name", "Raiders");
    Add("10", "1", "Ore,12,IVRA,1,0:0,1,");
    EXPECT_EQ(Of("10", "player"), "Raiders");
    EXPECT_EQ(Object<MetaFleetController>("10").FleetDescriptorURL(), "_ivra_ore");
    Tell("av,7,0.5,99,100,5,1");
    EXPECT_EQ(Of("7", "cargo.percent") + " " + Of("7", "health.cur"), "0 0.5");
}

// Answers the question whether a sector is in civil war. It writes to the result for sector 200
// alone and leaves it untouched for others, so their rows keep the value of the caller.
struct WarWithSector : Disposable {
    void Tell(int sector, PlayerRelations::CivilWar& known) {
        if (sector == 200) known = PlayerRelations::CivilWar::STARTED;
    }
};

TEST_F(MapFleetTest, ItsColourShowsTheRelationToItsOwner) {
    Follow(100);
    Relations->SetAllianceId("7");
    Relations->SetRelation("8", AllianceStance::AT_WAR);
    Relations->SetRelation("9", AllianceStance::FRIENDLY);
    Relations->SetFriend("6001", true);
    Relations->SetFoe("6002", true);
    const auto war = New<WarWithSector>();
    Relations->OnCivilWarAsked.Add<&WarWithSector::Tell>(war.Get());

    // The local player is in alliance 7. Planet 103 lies in sector 100 and planet 203 in sector
    // 200, where the civil war makes an unallied stranger hostile; a friendly alliance still
    // counts as friendly there. A personal friend changes the colour for warps alone: 6001 of the
    // hostile alliance 8 is WAR as a fleet but FRIENDLY in a warp.
    const struct {
        const char *Owner, *Alliance;
        int Planet;
        Stance Base, Fleet, Warp;
    } ROWS[] = {
        // clang-format off
        {"5000", "7", 103, Stance::OWN, Stance::OWN, Stance::OWN}, {"6000", "7", 103, Stance::ALLIED, Stance::NONE, Stance::ALLIED},
        {"6000", "8", 103, Stance::WAR, Stance::WAR, Stance::WAR}, {"6001", "8", 103, Stance::WAR, Stance::WAR, Stance::FRIENDLY},
        {"6000", "9", 203, Stance::FRIENDLY, Stance::FRIENDLY, Stance::FRIENDLY}, {"6000", "0", 203, Stance::WAR, Stance::WAR, Stance::WAR},
        {"6001", "0", 203, Stance::WAR, Stance::WAR, Stance::FRIENDLY}, {"6002", "0", 103, Stance::WAR, Stance::WAR, Stance::WAR},
        {"6000", "0", 103, Stance::NONE, Stance::NONE, Stance::NONE}, {"1", "0", 103, Stance::NONE, Stance::NONE, Stance::NONE},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        const std::string owner = row.Owner, alliance = row.Alliance,
                          what = owner + " of " + alliance + " at " + ToText(row.Planet);
        // The same fleet is described anew for each row. Here the owner comes before the names,
        // the reverse of the order in Add, so both orders are covered.
        for (const std::string& line : {std::string("t,7,FleetIVRA03"),
                 "ac,7," + owner + ",2,x," + ToText(row.Planet) + ",p", "an,7,Wolf,12,Ann,30," + alliance + ":AB,1,"})
            Tell(line);
        const MetaObjectController& fleet = Object("7");
        EXPECT_EQ(StanceOf(fleet), row.Base) << what;
        EXPECT_EQ(StanceOf(fleet, StanceUse::FLEET), row.Fleet) << what;
        EXPECT_EQ(StanceOf(fleet, StanceUse::WARP), row.Warp) << what;
    }
}

// Switches on the cargo thief feature and no other. It is a free function because it is bound as a
// template argument, where a lambda with captures would not do.
static int StateWithThieves(int flag) { return flag == GameFeatureController::FLAG_CARGO_THIEF ? 1 : 0; }

TEST_F(MapFleetTest, AWrecksColourShowsWhoseCargoItHas) {
    Follow(100);
    Relations->SetFriend("6001", true);
    doors::RootView::FeatureState.SetFunction<&StateWithThieves>();
    // The destroyer is written as player, then alliance id, tag and name. His alliance decides
    // first: the own one is ALLIED, one at war is WAR. With a neutral alliance a personal friend
    // is FRIENDLY and a stranger NONE. A destroyer without an alliance counts as WAR if the player
    // has one.
    const struct {
        const char *Alliance, *Destroyer;
        Stance Cargo;
    } ROWS[] = {{"7", "5000,7:AB:Wolves", Stance::ALLIED}, {"0", "5000,0::", Stance::NONE},
        {"7", "6000,7:AB:Wolves", Stance::ALLIED}, {"7", "6000,8:CD:Foxes", Stance::WAR},
        {"7", "6000,9:EF:Owls", Stance::NONE}, {"7", "6001,9:EF:Owls", Stance::FRIENDLY},
        {"7", "6000,0::", Stance::WAR}};
    for (const auto& row : ROWS) {
        Relations->SetAllianceId(row.Alliance);
        // Set again after the alliance in each round, so that no row depends on whether a change
        // of alliance keeps older relations.
        Relations->SetRelation("8", AllianceStance::AT_WAR);
        const MetaFleetController& wreck = Add("7", "1");
        Tell(fmt::format("k,7,{},0", row.Destroyer));
        EXPECT_EQ(StanceOfCargo(wreck), row.Cargo) << row.Destroyer;
        Tell(fmt::format("k,7,{},1", row.Destroyer));  // the cargo was shared with others
        EXPECT_EQ(StanceOfCargo(wreck), Stance::NONE) << row.Destroyer;
    }
    // The feature state is static and outlives the test, so it must be reset here or later tests
    // would run with the thief feature on. The checks above are EXPECT, which lets a failing test
    // still get to this line.
    doors::RootView::FeatureState.Clear();
}

TEST_F(MapFleetTest, IsReadyOnceItsDataIsComplete) {
    MetaController& map = Follow(100);

    struct Listener : Disposable {
        void Count() { ++Ready; }

        int Ready = 0;
    };

    const auto listener = New<Listener>();
    map.OnFleetControllerReady.Add<&Listener::Count>(listener.Get());
    Tell("t,7,FleetIVRA03");
    // Before its data arrives, the fleet must show usable defaults: an empty type, -1 for the
    // timer and 0 for the destination, which join to "-10".
    EXPECT_EQ(Of("7", "fleetType") + Of("7", "timer.rem") + Of("7", "warpDest"), "-10");
    // An end line without an owner line before it must not report the fleet as ready.
    Tell("end,7");
    EXPECT_EQ(listener->Ready, 0);
    Tell("ac,7,1,2,x,103,raid,patrol/raid,ore");
    Tell("end,7");
    EXPECT_EQ(listener->Ready, 1);
    EXPECT_EQ(Of("7", "homeSector") + Of("7", "isInHomeSector"), "1001");
    EXPECT_TRUE(Object<MetaFleetController>("7").IsPeakFleet());
}

// ---- Relations to other fleets ----

// Sends random messages. The activity, the target and the dock of each fleet must be those that the server has sent
// last.
TEST_F(MapFleetTest, KeepsTheLatestStateAfterRandomMessages) {
    // What the server last said about a fleet. Awaited holds the id of a target that isn't on the
    // map yet; it moves to Target once that fleet appears. At most one of the two is set.
    struct Model {
        std::string Activity = "idle", Target, Awaited, Market;
    };

    std::mt19937 random(11);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    MetaController& map = Follow(100);
    Define("Market", {{"tag", "BlackMarket"}});
    std::map<std::string, Model> fleets;
    // Fleets that hunt the removed one lose their target for good. It does not go back to Awaited,
    // so a new fleet with the same id is not hunted again.
    const auto forget = [&](const std::string& id) {
        for (auto& [name, fleet] : fleets)
            if (fleet.Target == id) fleet.Target.clear();
        fleets.erase(id);
    };
    Tell("t,100:1,Market");
    for (int step = 0; step < 3000; ++step) {
        // Fleets have the ids 2 to 6, but targets go from 2 to 8. Targets 7 and 8 never appear, so
        // hunts for them stay open, and a fleet can also be told to hunt itself.
        const std::string id = ToText(any(5) + 2), other = ToText(any(7) + 2);
        const int what = any(10);
        // An id that is already in use can be announced again. This must act like a removal
        // followed by a new fleet, with every state back at its default.
        if (what == 0 || !fleets.contains(id)) {
            forget(id);
            Add(id, any(2) ? "5000" : "6000");
            fleets[id] = {};
            for (auto& [name, fleet] : fleets)
                if (fleet.Awaited == id) fleet.Target = std::exchange(fleet.Awaited, {});
        } else if (what == 1) {
            forget(id);
            Tell("r," + id);
        } else {
            Model& fleet = fleets[id];
            const bool isKnown = fleets.contains(other);

            const struct {
                std::string Line, Activity;
            } LINES[] = {{"m," + id + ",0,0,50,50,0,5000,0", "move"},
                {"mi," + id + "," + other + ",1,0,0,50,50,0,5000,0", "move"}, {"i," + id + ",3,4,90", "idle"},
                {"wo," + id + ",200,0,5000,0,x,0,0", "warp"}, {"ba," + id + ",b" + id, "battle"},
                {"br," + id + ",b" + id + ",won", "idle"}, {"bm," + id + ",1,x", ""}, {"bm," + id + ",0,", ""}};

            // The values 2 to 9 select the eight lines in order. Moving, hunting, idling and the
            // end of a battle drop the old target, while a warp, the start of a battle and docking
            // keep it. An empty activity means that the line doesn't change it.
            const auto& [line, activity] = LINES[what - 2];
            EXPECT_EQ(Tell(line), "taken") << line;
            if (!activity.empty()) fleet.Activity = activity;
            if (what <= 4 || what == 7) fleet.Target = fleet.Awaited = "";
            if (what == 3) (isKnown ? fleet.Target : fleet.Awaited) = other;
            if (what >= 8) fleet.Market = what == 8 ? "100:1" : "";
        }
        // The model has no clock. A fleet whose flight or warp time has run out must therefore
        // keep its activity until the next message.
        if (any(4) == 0) Wait(0.3 * any(10));
        for (const auto& [name, expected] : fleets) {
            const auto& fleet = Object<MetaFleetController>(name);
            ASSERT_EQ(fleet.ActivityState(), expected.Activity) << step;
            ASSERT_EQ(fleet.Target() ? fleet.Target()->Id() : "", expected.Target) << step;
            ASSERT_EQ(fleet.GetAttachedBlackedMarket() ? "100:1" : "", expected.Market) << step;
        }
        // Several own fleets can be docked at once, and the test accepts whichever the market
        // names. It must name one exactly when there is one, and that fleet must really be docked
        // there.
        const MetaFleetController* docked = Object<MetaMarketController>("100:1").AttachedPlayerFleet();
        const bool isAnyDocked = std::ranges::any_of(fleets, [&](const auto& fleet) {
            return fleet.second.Market == "100:1" && Object<MetaFleetController>(fleet.first).IsOwnedByLocalPlayer();
        });
        ASSERT_EQ(docked != nullptr, isAnyDocked) << step;
        if (docked) {
            ASSERT_EQ(fleets.at(docked->Id()).Market, "100:1") << step;
        }
    }
    EXPECT_EQ(map.Fleets().IvraFleetList().size(), 0u);
    // Once the map is no longer followed and the scheduler has run, no counted instance may be
    // left. A controller still held by a target or a dock would show up here.
    StopFollowing();
    Wait(0);
    EXPECT_EQ(Scheduler::Inst().DebugGetInstanceCounts(), "");
}

// The label of a fleet shows which fleet it hunts. When the hunt ends, the label must change.
TEST_F(MapFleetTest, LosesItsTargetWhenAHuntEnds) {
    struct Label : Disposable {
        // Reads the target at the moment of the signal. The target must thus be cleared before the
        // last of the two signals goes out, or the label would keep showing the hunt.
        void Write() { Hunts = Fleet->Target(); }

        Ref<MetaFleetController> Fleet;
        bool Hunts = false;
    };

    Follow(100);
    Add("8", "5000");
    MetaFleetController& fleet = Add("7", "5001");
    const auto label = New<Label>();
    label->Fleet = &fleet;
    fleet.OnTarget.Add<&Label::Write>(label.Get());
    fleet.OnActivityStateChanged.Add<&Label::Write>(label.Get());
    Tell("mi,7,8,1,0,0,50,50,0,5000,0");
    EXPECT_TRUE(label->Hunts);
    Tell("i,7,1,1,0");
    EXPECT_FALSE(label->Hunts);
}

TEST_F(MapFleetTest, ReportsWhetherItIsAttacking) {
    struct Listener : Disposable {
        void Note(PeaceState state, float delay) {
            Told += (state == PeaceState::Combat ? "fight " : "peace ") + ToText(delay) + "; ";
        }

        std::string Told;
    };

    Follow(100);
    Define("Rock", {});
    Add("8", "1");
    Add("9", "5000");
    Tell("t,10,Rock");
    MetaFleetController& fleet = Add("7", "5000");
    const auto listener = New<Listener>();
    fleet.OnPeaceStateChange.Add<&Listener::Note>(listener.Get());
    const auto aim = [&](std::string_view target) { Tell("mi,7," + std::string(target) + ",1,0,0,50,50,0,5000,0"); };

    // A row without a comma is an id to aim at, the others are whole messages. Aiming reports
    // peace first and then a fight if the target is hostile: fleet 8 is, while the own fleet 9,
    // the rock 10 and the unknown 11 are not. Stopping after an approach reports peace with a
    // delay of 2, a second stop one with 0. Fleet 11 appears after the hunt was dropped, so
    // nothing is reported.
    const struct {
        const char *Line, *Told;
    } ROWS[] = {{"8", "peace 0; fight 0; "}, {"i,7,0,0,0", "peace 2; "}, {"8", "peace 0; fight 0; "},
        {"m,7,0,0,50,50,0,5000,0", "peace 0; "}, {"9", "peace 0; "}, {"10", "peace 0; "}, {"i,7,0,0,0", "peace 2; "},
        {"i,7,0,0,0", "peace 0; "}, {"11", "peace 0; "}, {"m,7,0,0,50,50,0,5000,0", "peace 0; "},
        {"t,11,FleetIVRA03", ""}};

    for (const auto& row : ROWS) {
        listener->Told.clear();
        if (std::string_view(row.Line).find(',') == std::string_view::npos) aim(row.Line);
        else Tell(row.Line);
        EXPECT_EQ(listener->Told, row.Told) << row.Line;
    }
    EXPECT_EQ(Of("7", "battle.state"), "none") << "an old target that is reported late must not count";
    Tell("ea,8,1;2;3;5000,3");
    ASSERT_TRUE(Connections->Find(100)->Fleets().GetEscorts("5000:2"));
    // The group of escorts needs more parts than the two given here, so the line is refused.
    EXPECT_EQ(Tell("ea,8,1;2,3"), "bad");
    // Discards the orders collected so far, so that the comparison below sees just the two
    // requests. Each order line holds the map, the fleet and the command.
    TakeOrders();
    fleet.RequestShareCargo();
    fleet.RequestLeaveBlackMarket();
    EXPECT_EQ(TakeOrders(), "[100] c 7 shl,1\n[100] c 7 lbm\n");
}

}  // namespace qd
