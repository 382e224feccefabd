// What orders are worth: the same ships on both sides, and only the first fleet gets some. `BATTLES=400` gives exact
// figures for the table in the battles' README.
#include "LocalServer/Battle/Battle.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace qd::battle {
namespace {

// A player: looks every half second, and orders all ships at once.
struct Player {
    Battle& In;
    int Target = 0;
    bool HasTapped = false;
    std::set<int> Called = {};

    template <class Use> void ForOwn(Use use) {
        for (size_t i = 0; i < In.Ships.size(); ++i)
            if (In.Ships[i]->IsAlive && In.Ships[i]->Fleet == 0) use(*In.Ships[i]);
    }

    Vector2 Middle(size_t side) const {
        Vector2 sum{};
        float count = 0;
        for (const auto& ship : In.Ships)
            if (ship->IsAlive && ship->Side == side) sum += ship->Place, ++count;
        return count > 0 ? sum / count : sum;
    }

    void Attack(auto weigh) {
        const Ship* target = In.Find(Target);
        if (target && target->IsAlive) return;
        float least = std::numeric_limits<float>::max();
        for (const auto& ship : In.Ships)
            if (ship->IsAlive && ship->Side == 1 && weigh(*ship) < least) {
                least = weigh(*ship);
                Target = ship->Id;
            }
        ForOwn([&](Ship& ship) { (void)In.Give(0, ship.Id, {.Does = Order::What::ATTACK}, Target); });
    }

    void TapOnce(const Vector2& place) {
        if (HasTapped || In.Time() < 2) return;
        HasTapped = true;
        const Vector2 way = place - Middle(0);  // they keep their formation
        ForOwn([&](Ship& ship) { (void)In.Give(0, ship.Id, {.Does = Order::What::MOVE, .To = ship.Place + way}); });
    }
};

void TapBeside(Player& player) { player.TapOnce(player.Middle(0) + Vector2(-60, 60)); }

void TapInTheMiddle(Player& player) { player.TapOnce((player.Middle(0) + player.Middle(1)) / 2.f); }

void AttackTheNearest(Player& player) {
    const Vector2 own = player.Middle(0);
    player.Attack([&](const Ship& ship) { return glm::length(ship.Place - own); });
}

void AttackTheWeakest(Player& player) {
    player.Attack([](const Ship& ship) { return (ship.Health + ship.Shield) / (ship.Dps + 5); });
}

void CallBackTheDamaged(Player& player) {
    const Vector2 own = player.Middle(0), enemy = player.Middle(1);
    const Vector2 away = (own - enemy) / std::max(glm::length(own - enemy), 1.f);
    player.ForOwn([&](Ship& ship) {
        const float left = ship.Health / ship.Full;
        if (left < 0.3f && !player.Called.contains(ship.Id)) {
            player.Called.insert(ship.Id);
            (void)player.In.Give(0, ship.Id, {.Does = Order::What::MOVE, .To = own + away * 700.f});
        } else if (left > 0.55f && player.Called.erase(ship.Id)) {
            (void)player.In.Give(0, ship.Id, {});
        }
    });
}

double Odds(const Armoury& armoury, std::string_view fleet, void (*command)(Player&), int count) {
    double wins = 0;
    for (int seed = 1000; seed < 1000 + count; ++seed) {
        Battle battle(armoury, static_cast<uint64_t>(seed));
        battle.Join({.Player = 1001}, armoury.ShipsOf(fleet));
        battle.Join({.Player = 1, .Side = 1}, armoury.ShipsOf(fleet));
        Player player{battle};
        for (int step = 0; !battle.HasEnded(); ++step) {
            if (command && step % 3 == 0) command(player);
            battle.Step();
        }
        wins += battle.Winner() < 0 ? 0.5 : battle.Winner() == 0;
    }
    return 100 * wins / count;
}

}  // namespace

// No order makes a fleet much worse than none, and each good one is worth giving.
TEST(Orders, AreWorthGiving) {
    const struct {
        const char* Name;
        void (*Command)(Player&);
        double AtLeast;  // beside no orders, on average
    } ROWS[] = {
        {"a tap beside the ships", TapBeside, -10},
        {"a tap in the middle of the battle", TapInTheMiddle, -10},
        {"attack the nearest", AttackTheNearest, 10},
        {"attack who is weakest for the harm he does", AttackTheWeakest, 10},
        {"call back who is nearly lost", CallBackTheDamaged, 8},
    };
    const char* wanted = std::getenv("BATTLES");
    const int count = wanted ? std::atoi(wanted) : 40;
    Armoury armoury;
    std::string problem;
    ASSERT_TRUE(armoury.Load("Content/definitions", problem)) << problem;
    constexpr std::string_view FLEETS[] = {"FLT_02", "FLT_05", "FLT_08", "FLT_12", "FLT_21"};
    std::vector<double> none;
    for (const std::string_view fleet : FLEETS) none.push_back(Odds(armoury, fleet, nullptr, count));
    for (const auto& row : ROWS) {
        double sum = 0;
        std::string told;
        for (size_t i = 0; i < std::size(FLEETS); ++i) {
            const double odds = Odds(armoury, FLEETS[i], row.Command, count);
            sum += odds - none[i];
            told += fmt::format(" {:.0f} ({:.0f})", odds, none[i]);
        }
        if (wanted) fmt::print("{}:{}\n", row.Name, told);
        EXPECT_GE(sum / double(std::size(FLEETS)), row.AtLeast) << row.Name << ":" << told;
    }
}

}  // namespace qd::battle
