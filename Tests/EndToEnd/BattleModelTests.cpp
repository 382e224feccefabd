// Compares the client's state of a battle with the server's, for whole battles. States from the server are delayed or
// lost, as on a real connection.
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "LocalServer/Fights/Snapshots.h"
#include "Platform/Base/Random.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {
namespace {

// The quality of a connection: the least delay, the random delay that is added to it (both in seconds), and the share
// of states that are lost.
struct Way {
    const char* Name;
    double Delay, Late, Lost;
};

// The positions of a ship on the server, one for each step, and how far along them the client shows the ship.
struct Track {
    // Returns how far the ship is shown from its course on the server. Sets `At` to the step with the nearest position.
    float Follow(const Vector2& seen) {
        float nearest = 1e9f;
        // The search starts two steps before the last match, so that a ship which slips backwards
        // is still found there and lowers `At`. With `At` at 12.4 it covers the segments from 10
        // to 17. The maximum with 0 keeps the cast to an unsigned type valid near the start.
        const auto from = static_cast<size_t>(std::max(At - 2, 0.f));
        for (size_t i = from; i + 1 < Places.size() && i < from + 8; ++i) {
            const Vector2 way = Places[i + 1] - Places[i];
            // Projects the shown position onto the segment. While the ship stands still the
            // segment has no length, and the lower bound of the divisor then gives a part of 0
            // instead of a division by zero.
            const float part = std::clamp(dot(seen - Places[i], way) / std::max(dot(way, way), 1e-6f), 0.f, 1.f);
            // A later segment must be nearer by more than 0.01 to win. Without this margin `At`
            // could jump ahead among the equal positions of a ship that stands still.
            if (const float distance = length(Places[i] + way * part - seen); distance < nearest - 0.01f)
                nearest = distance, At = static_cast<float>(i) + part;
        }
        return nearest;
    }

    std::vector<Vector2> Places, Headings;
    float At = 0;
    // The position shown in the previous frame, from which the test derives the speed.
    Vector2 Last{0};
};

}  // namespace

class BattleModelTest : public BattleTest {
protected:
    BattleModelTest() {
        std::string problem;
        EXPECT_TRUE(Definitions.Load("Content/definitions", problem)) << problem;
    }

    battle::BattleDefinitions Definitions;
};

// Beams must be visible and audible while they fire, and only then.
TEST_F(BattleModelTest, BeamsAreShownOnlyWhileTheyFire) {
    for (const char* gun : {"LB_01:WEA_REB_HUL_SPE_01_01", "DC_01:WEA_REB_MOD_SPE_01_01"}) {
        SCOPED_TRACE(gun);
        Battle->Dispose();
        Battle = New<CombatController>(New<NullBattleComms>(), States, BattleStart{.BattleId = "5"});
        battle::Battle fight(Definitions, 3);
        // The letter before the mount's name picks the hull that carries the gun, so the first gun
        // yields "1*HullA,LB_01:WEA_REB_HUL_SPE_01_01".
        const std::string hull = gun[0] == 'D' ? "1*MOD_REB_DEF_01," : "1*HullA,";
        fight.Join({.Player = PLAYER, .Side = 1, .IsAiOn = false}, battle::ReadShips(hull + gun));
        fight.Join({.Player = 1, .IsAiOn = false}, battle::ReadShips("1*HullA"));
        battle::Ship &by = *fight.Ships[0], &target = *fight.Ships[1];
        // Enough health to outlast all bursts; both values are set so that the ship still counts
        // as undamaged.
        target.Full = target.Health = 1e6f;
        by.Weapons[0].Arcs.clear();
        for (const std::string& type : {by.Type, by.Parts[0].Type, target.Type})
            Context::Root().SetItem("objects." + type + ".type", type);
        server::Snapshots told(fight, 100, {});
        const Ref<FakeBattleStates> made = New<FakeBattleStates>();
        // Hands one state to the client and then runs ten frames of 0.02 seconds, which is the 0.2
        // seconds of one server step.
        const auto send = [&](auto write) {
            const Ref<comms::BattleState> state = made->Add();
            write(*state);
            made->NextBattleState();
            States->Put(state);
            for (int frame = 0; frame < 10; ++frame) Frame(0.02f);
        };
        send([&](comms::BattleState& state) { told.WriteWhole(state); });
        int bursts = 0, lit = 0;
        bool wasActive = false;
        // Looks the beam up on each call, because `BeamId` is read afresh from the server's
        // weapon. A beam that the client does not have counts as inactive.
        const auto isActive = [&] {
            const auto* beam = Battle->FindByServerIndex<CombatBeamWeaponController>(
                CombatBeamWeaponController::FIRST_ID + static_cast<uint32_t>(by.Weapons[0].BeamId));
            return beam && beam->Active();
        };
        constexpr int STEPS = 100;  // 20 seconds
        for (int step = 0; step < STEPS; ++step) {
            // Placed anew before each step, so that no movement in the fight can change the range.
            target.Place = by.Place + Vector2(150, 0);
            fight.Step();
            send([&](comms::BattleState& state) { told.WriteStep(state); });
            lit += isActive();
            // Counts a burst only when the beam was dark after the previous step. Dark, lit, lit,
            // dark, lit gives 2 bursts and 3 lit steps. The next line is still needed, since the
            // exchange is skipped while the beam is dark.
            bursts += isActive() && !std::exchange(wasActive, isActive());
            wasActive = isActive();
        }
        EXPECT_GE(bursts, 5);
        EXPECT_GE(lit, 2 * bursts) << "beams must stay visible for more than one step";
        EXPECT_LE(lit, STEPS * 2 / 3);
        target.Place = by.Place + Vector2(9000, 0);
        // Leaves the client one second to put the beam out.
        for (int step = 0; step < 5; ++step) {
            fight.Step();
            send([&](comms::BattleState& state) { told.WriteStep(state); });
        }
        EXPECT_FALSE(isActive()) << "the beam must stop when its target is out of range";
    }
}

TEST_F(BattleModelTest, MatchesTheServerOnGoodAndBadConnections) {
    constexpr double FRAME = 1 / 60.;
    for (const Way& way : {Way{"good", 0.02, 0.01, 0}, Way{"bad", 0.2, 0.1, 0.05}}) {
        SCOPED_TRACE(way.Name);
        Battle->Dispose();
        Battle = New<CombatController>(New<NullBattleComms>(), States, BattleStart{.BattleId = "5"});
        battle::Battle fight(Definitions, 3);
        fight.Join({.Player = PLAYER, .Name = "Ann"}, Definitions.ShipsOf("FLT_03"));
        fight.Join({.Player = 1, .Side = 1, .Template = "FLT_02"}, Definitions.ShipsOf("FLT_02"));
        for (const auto& ship : fight.Ships) Context::Root().SetItem("objects." + ship->Type + ".type", ship->Type);
        server::Snapshots told(fight, 100, {});
        // The fixed seed repeats the same delays and losses on every run.
        Random random(1);
        std::deque<std::pair<double, Ref<comms::BattleState>>> coming;
        const Ref<FakeBattleStates> made = New<FakeBattleStates>();
        double now = 0, next = 0.2, last = 0;
        const auto send = [&](auto write, bool mustCome) {
            const Ref<comms::BattleState> state = made->Add();
            write(*state);
            made->NextBattleState();
            // Arrival times never decrease, because delivery looks only at the front of the queue.
            // If a step and the report are both sent at 50.0 and draw arrivals of 50.29 and 50.21,
            // the report also arrives at 50.29.
            last = std::max(last, now + way.Delay + random.Unit() * way.Late);
            if (mustCome || random.Unit() >= way.Lost) coming.emplace_back(last, state);
        };
        send([&](comms::BattleState& state) { told.WriteWhole(state); }, true);

        std::map<int, Track> tracks;
        float beside = 0, back = 0, faster = 0, turned = 0;  // the largest errors of all ships
        int afterwards = 0;
        // The limit of 240 seconds ends a battle that the client never finishes; the check of its
        // state after the loop then fails.
        for (; Battle->CurrentState() != CombatState::End && now < 240; now += FRAME) {
            for (; next <= now; next += 0.2) {
                fight.Step();
                for (const auto& ship : fight.Ships) {
                    Track& track = tracks[ship->Id];
                    track.Places.push_back(ship->Place);
                    track.Headings.push_back(ship->Heading);
                }
                send([&](comms::BattleState& state) { told.WriteStep(state); }, false);
                // The report follows with the tenth step after the end, counting the step that
                // ended the fight. The counter passes 10 once, so the report is sent once, and it
                // cannot be lost.
                if (fight.HasEnded() && ++afterwards == 10)
                    send([&](comms::BattleState& state) { told.WriteReport(state, ""); }, true);
            }
            for (; !coming.empty() && coming.front().first <= now; coming.pop_front())
                States->Put(coming.front().second);
            Frame(static_cast<float>(FRAME));
            for (const auto& ship : Battle->Ships()) {
                Track& track = tracks[static_cast<int>(ship->ServerIndex())];
                // Must come before the skip below, or the first measured frame would include all
                // movement since the start.
                const Vector2 step = ship->Position() - std::exchange(track.Last, ship->Position());
                // Ten steps also guarantee the six headings that are read below; with fewer, the
                // unsigned subtraction would wrap.
                if (track.Places.size() < 10 || fight.HasEnded() || ship->Vitals.IsDead()) continue;
                const float before = track.At;
                beside = std::max(beside, track.Follow(ship->Position()));
                back = std::max(back, before - track.At);
                const auto at = static_cast<size_t>(track.At);
                float top = 20;
                // Takes the fastest server step from three before to three after the shown one,
                // times 5 to get a speed per second. If the longest is 5, `top` is 25, and a frame
                // that moves the ship by 0.5, or 30 per second, gives 1.2. The floor of 20 keeps
                // slow ships from producing huge ratios.
                for (size_t i = at - std::min<size_t>(at, 3); i + 1 < track.Places.size() && i < at + 4; ++i)
                    top = std::max(top, length(track.Places[i + 1] - track.Places[i]) * 5);
                faster = std::max(faster, length(step) / static_cast<float>(FRAME) / top);
                float off = 180;
                // The client shows the past, so a match with any of the last six headings will do.
                for (size_t i = track.Headings.size() - 6; i < track.Headings.size(); ++i)
                    off = std::min(off, std::abs(MathUtils::VectorAngle(ship->Rotation(), track.Headings[i])));
                turned = std::max(turned, off);
            }
        }
        EXPECT_LT(beside, 8) << "a ship strays from the path that the server has sent";
        EXPECT_LT(back, 0.05f) << "a ship moves backwards on its path, by steps";
        EXPECT_LT(faster, 1.4f) << "a ship moves too fast";
        EXPECT_LT(turned, 10) << "a ship has a heading that the server has not sent, by degrees";
        EXPECT_EQ(Battle->CurrentState(), CombatState::End);
        EXPECT_FALSE(Battle->BattleLog().empty());
        EXPECT_GT(Battle->Ships().size(), 3u);
        for (const auto& ship : fight.Ships) {
            const CombatShipController* seen = Find(static_cast<uint32_t>(ship->Id));
            // Stops the test here, as the checks below dereference the pointer.
            ASSERT_TRUE(seen) << ship->Type;
            // The client holds health as a share of the full value, the server as an amount.
            EXPECT_NEAR(seen->Vitals.Health(), ship->Health / ship->Full, 0.001f) << ship->Type;
            EXPECT_EQ(seen->Vitals.IsDead(), ship->Health <= 0);
            // Compares with the server's latest place, which the client trails, so the tolerance
            // is far wider than the one for straying from the path. Ships that are no longer alive
            // are exempt.
            EXPECT_TRUE(!ship->IsAlive || length(seen->Position() - ship->Place) < 100) << ship->Type;
        }
    }
}

}  // namespace qd
