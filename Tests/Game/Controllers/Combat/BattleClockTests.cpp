#include "Platform/Base/Random.h"
#include "Tests/Game/Controllers/Combat/BattleTest.h"

namespace qd {
namespace {

// How the states of a battle of 20 seconds arrive. The server sends them five times a second. Some come late, some
// together, and some are lost.
struct Arrival {
    const char* Name;
    double Late;
    double Lost;
    double Stall;
    uint32_t Joins;
};

const Arrival ARRIVALS[] = {
    {"even", 0, 0, 0, 0},
    {"late", 0.15, 0, 0, 0},
    {"lost", 0.02, 0.1, 0, 0},
    {"stalled", 0.02, 0, 2.5, 0},
    {"joined late", 0.02, 0, 0, 100'000},
};

struct Listener : Disposable {
    void ResponseOnHealth(float health) { Heard.push_back(health); }

    std::vector<float> Heard;
};

}  // namespace

class BattleClockTest : public BattleTest {};

TEST_F(BattleClockTest, StaysRightAtAnyRateOfFramesAndStates) {
    for (const Arrival& arrival : ARRIVALS)
        for (const double rate : {30., 60., 144., 1000., 1500.}) {
            SCOPED_TRACE(fmt::format("{}, {} frames a second", arrival.Name, rate));
            Battle->Dispose();
            Battle = New<CombatController>(New<NullBattleComms>(), States, BattleStart{});
            while (States->NextBattleState()) {}
            Random random(5);
            std::vector<std::pair<double, uint32_t>> coming;  // the time at which each state arrives
            double last = 0;
            for (uint32_t number = 1; number <= 100; ++number) {
                double at = number * 0.2 + random.Unit() * arrival.Late;
                if (arrival.Stall > 0 && number > 40 && at < 8 + arrival.Stall) at = 8 + arrival.Stall;
                last = std::max(last, at);
                if (number == 1 || random.Unit() >= arrival.Lost) coming.emplace_back(last, number);
            }
            const Ref<Listener> listener = New<Listener>();
            std::vector<float> told;
            size_t next = 0;
            uint32_t shown = 0;
            double joined = -1, begins = -1;
            for (int frame = 0; frame < 21 * rate; ++frame) {
                const double now = frame / rate;
                for (; next < coming.size() && coming[next].first <= now; ++next) {
                    const uint32_t number = coming[next].second;
                    comms::BattleState& state = Tell(arrival.Joins + number * 200, number == 1);
                    state.battleTime = 100'000;
                    (number == 1 ? NewShip(state, PLAYER, 3) : Ship(state, PLAYER, 3)).entity.Make().health = 1
                        - static_cast<float>(number) / 1000;
                    if (number == 1) Player(state, PLAYER).joinCountdownTime = 5000;
                    else told.push_back(state.playerstates[0].fleetstate->shipstates[0].entity->health);
                }
                Frame(static_cast<float>(1 / rate));
                if (Battle->Ships().empty()) continue;
                if (begins < 0) {
                    begins = now;
                    Find(3)->Vitals.OnHealthUpdated.Add<&Listener::ResponseOnHealth>(&*listener);
                }
                const uint32_t time = Battle->Clock().ClientTime();
                EXPECT_GE(time, shown) << "the shown time goes back at " << now;
                EXPECT_LE(time, Battle->Clock().ServerTime() + BattleClock::LAG);
                shown = time;
                if (joined < 0 && !Battle->Participants().At(0)->JoinTime.IsRunning()) joined = now;
                if (HasFailure()) return;
            }
            EXPECT_NEAR(joined - begins, 5, 1 / rate + 0.002) << "the player must join after five seconds";
            if (!listener->Heard.empty() && listener->Heard.front() != told.front()) told.insert(told.begin(), 0.999f);
            EXPECT_EQ(listener->Heard,
                std::vector(
                    told.begin(), told.begin() + static_cast<long>(std::min(told.size(), listener->Heard.size()))));
            EXPECT_GE(listener->Heard.size() + 2, told.size()) << "at most two values may be left out";
        }
}

// A ship flies 150 units a second, while states arrive late or not at all. The player must see it fly smoothly and in
// the direction of its bow.
TEST_F(BattleClockTest, ShipsFlySmoothlyInTheDirectionOfTheirBow) {
    const auto place = [](double seconds) { return Vector2(std::cos(seconds * 0.5), std::sin(seconds * 0.5)) * 300.f; };
    for (const Arrival& arrival : ARRIVALS) {
        if (arrival.Stall > 0) continue;
        SCOPED_TRACE(arrival.Name);
        Battle->Dispose();
        Battle = New<CombatController>(New<NullBattleComms>(), States, BattleStart{});
        while (States->NextBattleState()) {}
        Random random(7);
        double due = 0.2, late = 0;
        uint32_t number = 1;
        Vector2 last;
        bool wasLost = false;  // two states in a row are never lost
        float slowest = 1e9f, fastest = 0, slide = 0;
        for (int frame = 0; frame < 60 * 30; ++frame) {
            for (const double now = frame / 60.; due + late <= now;
                due += 0.2, late = random.Unit() * arrival.Late, ++number) {
                wasLost = number > 1 && !wasLost && random.Unit() < arrival.Lost;
                if (wasLost) continue;
                comms::BattleState& state = Tell(arrival.Joins + number * 200, number == 1);
                state.battleTime = 100'000;
                comms::ShipState& ship = number == 1 ? NewShip(state, PLAYER, 3) : Ship(state, PLAYER, 3);
                ship.x = place(due).x, ship.y = place(due).y,
                ship.rotation = MathUtils::WrapAngle(static_cast<float>(due * 0.5) + MathUtils::PI / 2);
            }
            Frame(1 / 60.f);
            if (Battle->Ships().empty()) continue;
            const Vector2 position = Find(3)->Position(), step = (position - std::exchange(last, position)) * 60.f;
            if (frame < 60 * 3) continue;  // until the ship has begun to fly
            slowest = std::min(slowest, length(step));
            fastest = std::max(fastest, length(step));
            slide = std::max(slide,
                std::acos(std::clamp(dot(Normalized(step), Find(3)->Rotation()), -1.f, 1.f)) * MathUtils::TO_DEGREES);
        }
        EXPECT_GT(slowest, 60);
        EXPECT_LT(fastest, 260);
        EXPECT_LT(slide, 10);
    }
}

}  // namespace qd
