// Measures how much orders help in a battle. The ships are the same on both sides, and only the first fleet gets
// orders. With `BATTLES=400`, the results are exact enough for the table in the battles' README.
#include "Tests/LocalServer/Battle/Orders.h"
#include <gtest/gtest.h>

namespace qd::battle {
namespace {

double Odds(const BattleDefinitions& battleDefinitions, std::string_view fleet, void (*command)(Player&), int count) {
    double wins = 0;
    for (int seed = 1000; seed < 1000 + count; ++seed) {
        Battle battle(battleDefinitions, static_cast<uint64_t>(seed));
        battle.Join({.Player = 1001}, battleDefinitions.ShipsOf(fleet));
        battle.Join({.Player = 1, .Side = 1}, battleDefinitions.ShipsOf(fleet));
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

TEST(BattleOrders, GoodOrdersHelpAndNoneDoesMuchHarm) {
    const struct {
        const char* Name;
        void (*Command)(Player&);
        double AtLeast;  // how many percent more battles the fleet must win than without orders
    } ROWS[] = {
        {"a tap beside the ships", TapBeside, -10},
        {"a tap in the middle of the battle", TapInTheMiddle, -10},
        {"attack the nearest enemy", AttackTheNearest, 10},
        {"attack the enemy with the least health for its damage", AttackTheWeakest, 10},
        {"call back ships that are nearly destroyed", CallBackTheDamaged, 8},
    };
    const int count = BattlesToFight(40);
    BattleDefinitions battleDefinitions;
    std::string problem;
    ASSERT_TRUE(battleDefinitions.Load("Content/definitions", problem)) << problem;
    constexpr std::string_view FLEETS[] = {"FLT_02", "FLT_05", "FLT_08", "FLT_12", "FLT_21"};
    std::vector<double> none;
    for (const std::string_view fleet : FLEETS) none.push_back(Odds(battleDefinitions, fleet, nullptr, count));
    for (const auto& row : ROWS) {
        double sum = 0;
        std::string told;
        for (size_t i = 0; i < std::size(FLEETS); ++i) {
            const double odds = Odds(battleDefinitions, FLEETS[i], row.Command, count);
            sum += odds - none[i];
            told += fmt::format(" {:.0f} ({:.0f})", odds, none[i]);
        }
        TellOfBattles("{}:{}", row.Name, told);
        EXPECT_GE(sum / double(std::size(FLEETS)), row.AtLeast) << row.Name << ":" << told;
    }
}

}  // namespace qd::battle
