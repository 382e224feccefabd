/*
 * Runs whole battles and checks what comes out of them: win rates of fleets, the effect of
 * formations, commanders and walls, repeatability, and how orders are obeyed or refused. A test
 * builds a battle from the loaded definitions and a seed, lets fleets join, may give orders, steps
 * the battle and then reads the winner, the ships or the report. The order of joining matters,
 * because the ship numbers and fleet indexes that the tests write out follow from it. The expected
 * win rates depend on the definitions, so a change of balance there can move them.
 */
#include "LocalServer/Battle/Battle.h"
#include "LocalServer/Battle/Outcome.h"
#include "Platform/Base/Text.h"
#include <gtest/gtest.h>

namespace qd::battle {
namespace {

// GoogleTest makes a new object of this type for each test, so the definitions are read again
// every time and no test sees what another has changed.
struct BattleTest : testing::Test {
    BattleTest() {
        std::string problem;
        // Assertions that abort can't be used in a constructor, so a failed load is recorded with
        // its reason and the test body still runs. The path is relative, so the tests depend on
        // the working directory.
        EXPECT_TRUE(Known.Load("Content/definitions", problem)) << problem;
    }

    // Gives orders to a fleet every two seconds, as a good player would. All ships attack the enemy that can be
    // destroyed soon and does the most damage.
    static void Command(Battle& battle, size_t fleet, int& target) {
        // Damage per remaining hit point. The 5 gives unarmed ships a value too, so weak ones can
        // still be chosen: a ship with a Dps of 20 and 100 points left is worth 0.25, an unarmed
        // one with 10 points left 0.5.
        const auto worth = [](const Ship& ship) { return (ship.Dps + 5) / (ship.Health + ship.Shield); };
        // The search starts from the last target, which is 0 before the first call. Ship numbers
        // begin with 1, so nothing is found then.
        const Ship* best = battle.Find(target);
        if (best && !best->IsAlive) best = nullptr;
        // A rival must be worth more than 1.5 times the current choice, so the fleet doesn't
        // switch between targets that are nearly equal. Against 0.2, a ship worth 0.28 is passed
        // over and one worth 0.31 is taken. At the end, no living enemy is worth more than 1.5
        // times the chosen one.
        for (const auto& ship : battle.Ships)
            if (ship->IsAlive && ship->Fleet != fleet && (!best || worth(*ship) > 1.5f * worth(*best)))
                best = ship.get();
        if (!best) return;
        target = best->Id;
        for (const auto& ship : battle.Ships) {
            if (ship->IsAlive && ship->Fleet == fleet) {
                // GiveOrder returns null when it accepts an order, and the reason as text when it
                // doesn't.
                EXPECT_EQ(battle.GiveOrder(fleet, ship->Id, {.Does = Order::What::ATTACK}, target), nullptr);
            }
        }
    }

    // Returns how often the first fleet wins, in percent. Each fleet begins on either side half of the time.
    double Odds(std::string_view a, std::string_view b, int count, bool isLed) {
        double wins = 0;
        for (int seed = 0; seed < count; ++seed) {
            Battle battle(Known, static_cast<uint64_t>(seed));
            // With an even seed, fleet a joins first on side 0, with an odd one second on side 1.
            // The number therefore serves both as the fleet index for Command and as the side that
            // Winner reports. An even count is needed for a fair split between the sides.
            const size_t first = seed % 2;
            battle.Join({.Player = 1001}, ReadShips(first ? b : a));
            battle.Join({.Player = 1, .Side = 1}, ReadShips(first ? a : b));
            // The target is declared here so that it lasts for one battle and starts at 0 in the
            // next.
            for (int step = 0, target = 0; !battle.HasEnded(); ++step) {
                // Only fleet a gets these orders, the first of them before the first step.
                if (isLed && step % 10 == 0) Command(battle, first, target);
                battle.Step();
            }
            EXPECT_LE(battle.Time(), Battle::SECONDS + 1);
            // A negative winner means a draw and counts as half a win: 50 wins and 20 draws in 100
            // battles give 60 percent.
            wins += battle.Winner() < 0 ? 0.5 : battle.Winner() == static_cast<int>(first);
        }
        return 100 * wins / count;
    }

    std::string Told(const Battle& battle) {
        // The format writes enough digits to tell two different floats apart, so even a difference
        // in the last bit of a position or of the health changes the text.
        std::string told;
        for (const auto& ship : battle.Ships)
            told += fmt::format("{} {} {} {}\n", ship->Id, ship->Place.x, ship->Place.y, ship->Health);
        return told;
    }

    BattleDefinitions Known;
};

// A fleet is written as a count, a star and a hull, followed by pairs of slot and part. These two
// differ only in the parts in the LB slots, so a battle between them compares just those.
const std::string_view LANCES =
                           "6*HullA,LB_01:WEA_REB_HUL_SPE_01_01,LB_02:WEA_REB_HUL_SPE_01_01,AM_01:ARM_REB_HUL_MET_01",
                       GUNS =
                           "6*HullA,LB_01:WEA_REB_HUL_GRA_01_01,LB_02:WEA_REB_HUL_GRA_01_01,AM_01:ARM_REB_HUL_MET_01";

}  // namespace

// Fights 1,200 battles. Each row has fleets with one group of parts, whose price must fit their strength: beams,
// shields, rockets, frost and jumps, squadrons, drones, and broadsides.
TEST_F(BattleTest, FleetsOfEqualPriceWinAsOftenAsIntended) {
    // Wins is the percentage for the first fleet when nobody gives orders, WinsLed the one when
    // Command leads it. The second fleet never gets orders here.
    const struct {
        std::string_view First, Second;
        double Wins, WinsLed;
    } ROWS[] = {
        {LANCES, GUNS, 60, 85},
        {"6*HUL_IVR_COR_MET_01,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,HI_01:SHI_REB_HUL_SPE_01_01",
            "6*HUL_REB_LBR_MET_01,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,AM_01:ARM_REB_HUL_MET_01", 77,
            88},
        {"5*HUL_REB_DES_MET_01,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,HB_01:WEA_REB_HUL_PYR_02_01,AM_01:ARM_REB_HUL_MET_02,"
         "SP_01:TAC_REB_HUL_SPD_01",
            "4*HUL_REB_CRU_MET_01,LB_01:WEA_REB_HUL_GRA_01_01,LB_02:WEA_REB_HUL_GRA_01_01,LB_03:WEA_REB_HUL_GRA_01_01,HB_01:WEA_REB_HUL_PYR_01_01,"
            "AM_01:ARM_REB_HUL_MET_02,HI_01:SHI_REB_HUL_GRA_20_01",
            26, 51},
        {"4*HUL_UMB_CRU_MET_01,HB_01:WEA_REB_HUL_SPE_06_01,LB_01:WEA_REB_HUL_SPE_08_01,LB_02:WEA_REB_HUL_SPE_02_01,LB_03:WEA_REB_HUL_SPE_02_01,"
         "AM_01:ARM_REB_HUL_MET_03,AM_02:ARM_REB_HUL_MET_03,SP_01:TAC_REB_HUL_REP_01",
            "5*HUL_REB_DES_JAV_01,HB_01:WEA_REB_HUL_GRA_03_01,LB_01:WEA_REB_HUL_GRA_02_01,LB_02:WEA_REB_HUL_GRA_02_01,LB_03:WEA_REB_HUL_GRA_02_01,"
            "LB_04:WEA_REB_HUL_GRA_02_01,AM_01:ARM_REB_HUL_MET_03,AM_02:ARM_REB_HUL_MET_03,SP_01:TAC_REB_HUL_REP_01",
            39, 81},
        {"5*HUL_REB_CAR_MET_01,LB_01:WEA_REB_HUL_GRA_02_01,HB_01:WEA_REB_HUL_PYR_01_01,HA_01:WEA_REB_HUL_ALI_02_01,HA_02:WEA_REB_HUL_ALI_02_01,"
         "AM_01:ARM_REB_HUL_MET_03,AM_02:ARM_REB_HUL_MET_03,HI_01:SHI_REB_HUL_SPE_02_01",
            "6*HUL_REB_BAT_MET_01,HB_01:WEA_REB_HUL_PYR_03_01,HB_02:WEA_REB_HUL_PYR_03_01,HB_03:WEA_REB_HUL_PYR_03_01,HB_04:WEA_REB_HUL_PYR_03_01,"
            "LB_01:WEA_REB_HUL_GRA_01_01,AM_01:ARM_REB_HUL_MET_01,HI_01:SHI_REB_HUL_GRA_20_01",
            66, 75},
        {"4*HUL_UMB_BAT_MET_01,HB_01:WEA_REB_HUL_SPE_06_01,LB_01:WEA_REB_HUL_SPE_05_01,LB_02:WEA_REB_HUL_SPE_05_01,AM_01:ARM_REB_HUL_MET_03,"
         "HI_01:SHI_REB_HUL_SPE_02_01,SP_01:TAC_REB_HUL_DRN_01",
            "5*HUL_REB_BAT_MET_01,HB_01:WEA_REB_HUL_PYR_20_01,HB_02:WEA_REB_HUL_SPE_03_01,HB_03:WEA_REB_HUL_SPE_20_01,HB_04:WEA_REB_HUL_PYR_20_01,"
            "LB_01:WEA_SUB_STRIKE,AM_01:ARM_REB_HUL_MET_03,HI_01:SHI_REB_HUL_SPE_02_01,SP_01:TAC_REB_HUL_LST_01",
            85, 93},
    };

    // The seeds are 0 to 99 in each series, so unchanged code and definitions give the same rates
    // again. The tolerance is for changes that merely make the battles run differently: an
    // expected 60 accepts 45 to 75.
    constexpr int COUNT = 100;
    constexpr double CHANCE = 15;  // three times the usual difference between two series of a hundred battles
    for (const auto& row : ROWS) {
        EXPECT_NEAR(Odds(row.First, row.Second, COUNT, false), row.Wins, CHANCE) << row.First;
        EXPECT_NEAR(Odds(row.First, row.Second, COUNT, true), row.WinsLed, CHANCE) << row.First << ", with orders";
    }
}

// Compares fleets in a formation, or with a commander, with the same ships in a line. A formation must help fleets with
// different ships, and mustn't harm others.
TEST_F(BattleTest, FormationsAndCommandersHelp) {
    using enum Fleet::Formation;
    constexpr std::string_view
        BASTIONS =
            "2*HUL_REB_BAT_MET_01,HB_01:WEA_REB_HUL_SPE_03_01,HB_02:WEA_REB_HUL_SPE_03_01,AM_01:ARM_REB_HUL_MET_03,HI_01:SHI_REB_HUL_SPE_02_01",
        PIKES = "4*HUL_REB_LBR_MET_01,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,AM_01:ARM_REB_HUL_MET_01";

    // Both sides get the same ships, those of Ships and More together, so 50 would mean that the
    // formation or commander has no effect. A row varies either the formation or the commander,
    // never both, so a failure points to one of them.
    const struct {
        std::string_view Ships, More;
        Fleet::Formation Flies;
        // The full name is needed because the fixture has a function called Command, which hides
        // the type inside the tests.
        qd::battle::Command LedBy;
        double Wins;
    } ROWS[] = {
        {BASTIONS, PIKES, WEDGE, {}, 70},
        {BASTIONS, PIKES, COLUMN, {}, 81},
        {GUNS, "", WEDGE, {}, 47},
        {GUNS, "", COLUMN, {}, 50},
        {GUNS, "", LINE, {.Damage = 0.1f}, 67},
        {GUNS, "", LINE, {.Armor = 0.1f}, 77},
        {GUNS, "", LINE, {.Speed = 0.08f}, 53},
        {PIKES, "", LINE, {.Range = 0.1f}, 55},
    };

    constexpr int COUNT = 200;
    constexpr double CHANCE = 11;  // three times the usual difference between two series of this length
    for (const auto& row : ROWS) {
        std::vector<Design> ships = ReadShips(row.Ships);
        if (!row.More.empty()) std::ranges::copy(ReadShips(row.More), std::back_inserter(ships));
        // A copy, since the opponent must keep the same ships without the commander.
        std::vector<Design> led = ships;
        for (Design& ship : led) ship.LedBy = row.LedBy;
        double wins = 0;
        for (size_t seed = 0; seed < COUNT; ++seed) {
            Battle battle(Known, seed);
            // The side with the advantage alternates, so over 200 seeds it has either side 100
            // times.
            const size_t own = seed % 2;
            for (const size_t side : {0, 1})
                battle.Join(
                    {.Player = 1, .Side = side, .Flies = side == own ? row.Flies : LINE}, side == own ? led : ships);
            while (!battle.HasEnded()) battle.Step();
            wins += battle.Winner() < 0 ? 0.5 : battle.Winner() == static_cast<int>(own);
        }
        // The difference of the addresses is the index of the row, which works only because row is
        // a reference into the array and not a copy. With 162 wins in 200 battles, the rate is 81.
        EXPECT_NEAR(100 * wins / COUNT, row.Wins, CHANCE) << &row - ROWS;
    }
}

TEST_F(BattleTest, WedgesKeepTheOrderThatThePlayerHasChosen) {
    Battle battle(Known, 1);
    std::vector<Design> ships;
    for (const char* hull : {"HullA", "HUL_REB_LBR_MET_01", "HUL_REB_BAT_MET_01"})
        ships.push_back(ReadShips(hull).front());
    // No step follows, so this checks where Join places the ships.
    battle.Join({.Player = 1001, .Flies = Fleet::Formation::WEDGE}, ships);
    const auto away = [&](size_t one, size_t other) {
        return glm::distance(battle.Ships[one]->Place, battle.Ships[other]->Place);
    };
    // The longest side of a triangle lies opposite its widest corner. If ships 1 and 2 are the
    // farthest apart, ship 0 is the corner between them, although its hull differs from theirs.
    EXPECT_GT(away(1, 2), std::max(away(0, 1), away(0, 2))) << "the weak first one isn't between the others";

    for (uint64_t seed = 0; seed < 50; ++seed) {
        Battle another(Known, seed);
        // The sizes run from 2 to 6 ships, with ten seeds for each.
        another.Join({.Player = 1001, .Flies = Fleet::Formation::WEDGE},
            ReadShips(fmt::format("{}*HUL_REB_LBR_MET_01", 2 + seed % 5)));
        const Ship& first = *another.Ships[0];
        // The product is negative for a ship that is ahead of the first one, as seen along its
        // heading. It is 0 for the first ship itself and for one exactly abreast, so 0 must pass.
        for (const auto& ship : another.Ships)
            EXPECT_GE(glm::dot(first.Heading, first.Place - ship->Place), 0) << "another one leads with seed " << seed;
    }
}

TEST_F(BattleTest, SameSeedAndOrdersGiveTheSameBattle) {
    // Returns the final state of a battle in which ship 1 is ordered to move just before the given
    // step. The step must come early enough that the ship is still there to accept the order.
    const auto fight = [&](uint64_t seed, int orderAt) {
        Battle battle(Known, seed);
        battle.Join({.Player = 1001}, ReadShips(LANCES));
        battle.Join({.Player = 1, .Side = 1}, ReadShips(GUNS));
        for (int step = 0; !battle.HasEnded(); ++step) {
            if (step == orderAt) {
                EXPECT_EQ(battle.GiveOrder(0, 1, {.Does = Order::What::MOVE, .To = {0, 700}}), nullptr);
            }
            battle.Step();
        }
        return Told(battle);
    };
    // The first comparison repeats everything, the second changes only the seed and the third only
    // the moment of the order. Without the last two, a battle that ignored its seed or its orders
    // would pass.
    const std::string told = fight(3, 5);
    EXPECT_EQ(told, fight(3, 5));
    EXPECT_NE(told, fight(4, 5));
    EXPECT_NE(told, fight(3, 9));
}

TEST_F(BattleTest, HitsOnSquadronsAreRecorded) {
    Battle battle(Known, 1);
    battle.Join({.Player = 1001}, ReadShips("2*HUL_REB_CAR_MET_01,HA_01:WEA_REB_HUL_ALI_02_01"));
    battle.Join({.Player = 1, .Side = 1}, ReadShips(GUNS));
    int hits = 0;
    // The loop body looks at the shots before the next step is made. One that has hit but names no
    // target ship is counted as a hit on a squadron.
    for (; !battle.HasEnded(); battle.Step())
        for (const Shot& shot : battle.Landed) hits += !shot.Target && shot.Hit != 0;
    EXPECT_GT(hits, 0);
}

// For each row, an order and the reason for which it is refused.
TEST_F(BattleTest, RefusesImpossibleOrdersWithAReason) {
    using What = Order::What;
    // The building joins first here, so fleet 0 is the enemy on side 1 and the player's ships
    // belong to fleet 1.
    Battle battle(Known, 1);
    // the ship with the number 1
    battle.Join({.Player = 1, .Side = 1}, ReadShips("1*MOD_REB_DEF_01,DC_01:WEA_REB_MOD_GRA_01_01"));
    // The ships with the numbers 2 and 3.
    battle.Join(
        {.Player = 1001}, ReadShips("2*HUL_REB_LBR_MET_02,LB_01:WEA_REB_HUL_GRA_01_01,SP_01:TAC_REB_HUL_REP_01"));
    battle.Step();
    const char* const GONE = "it isn't there";
    const char* const NO_ENEMY = "there is no such enemy";
    const char* const NOT_READY = "it isn't ready";

    // The calls run while the table is being filled, from top to bottom, as braces guarantee. The
    // rows build on each other: the second use of foam is refused because the first has succeeded,
    // so they can't be reordered freely. A ship of another fleet gets the same answer as a number
    // that doesn't exist.
    const struct {
        const char* Name;
        const char* Answer;
        const char* Expected;
    } ROWS[] = {
        {"move", battle.GiveOrder(1, 2, {.Does = What::MOVE, .To = {0, 100}}), nullptr},
        {"attack", battle.GiveOrder(1, 2, {.Does = What::ATTACK}, 1), nullptr},
        {"attack, twice", battle.GiveOrder(1, 2, {.Does = What::ATTACK}, 1), nullptr},
        {"a friend", battle.GiveOrder(1, 2, {.Does = What::ATTACK}, 3), NO_ENEMY},
        {"nobody", battle.GiveOrder(1, 2, {.Does = What::ATTACK}, 99), NO_ENEMY},
        {"somebody else's ship", battle.GiveOrder(0, 2, {.Does = What::TURN}), GONE},
        {"an unknown ship", battle.GiveOrder(1, 77, {.Does = What::TURN}), GONE},
        {"a building", battle.GiveOrder(0, 1, {.Does = What::MOVE}), "it can't move"},
        {"one target for its guns", battle.Aim(1, 2, 1), nullptr},
        {"none any more", battle.Aim(1, 2, 0), nullptr},
        {"its own", battle.Aim(1, 2, 2), NO_ENEMY},
        {"foam", battle.UseFoam(1, 2, "SP_01"), nullptr},
        {"foam, twice", battle.UseFoam(1, 2, "SP_01"), NOT_READY},
        {"foam from a gun", battle.UseFoam(1, 3, "LB_01"), "it can't do that"},
    };

    // This compares the texts and not the pointers, and null matches only null.
    for (const auto& row : ROWS) EXPECT_STREQ(row.Answer, row.Expected) << row.Name;
    // Ship 2 had accepted an order to attack before the calls to Aim, so aiming at nobody must
    // have removed more than the target of its guns.
    EXPECT_EQ(battle.Find(2)->Ordered.Does, What::NONE) << "who is to aim at nobody doesn't go after them, either";
    for (const What last : {What::NONE, What::ATTACK}) {
        // Sets a target for the guns first, so that the check below shows that the order has
        // cleared it.
        EXPECT_STREQ(battle.Aim(1, 2, 1), nullptr);
        EXPECT_STREQ(battle.GiveOrder(1, 2, {.Does = last}, 1), nullptr);
        EXPECT_FALSE(battle.Find(2)->Primary) << "its guns follow the last order";
    }
    EXPECT_STREQ(battle.GiveOrder(1, 2, {.Does = What::MOVE, .To = {0, 100}}), nullptr);
    EXPECT_STREQ(battle.GiveOrder(1, 2, {.Does = What::NONE}), nullptr);
    // No step has run since the stop, so GiveOrder itself must have cleared the target.
    EXPECT_FALSE(battle.Find(2)->Target) << "and have none after a stop, also on the way elsewhere";
    while (!battle.HasEnded()) battle.Step();
    EXPECT_STREQ(battle.GiveOrder(1, 2, {.Does = What::TURN}), GONE) << "too late";
}

TEST_F(BattleTest, ShipsFlyToTheOrderedPosition) {
    Battle battle(Known, 1);
    // The AI is off in both fleets, so only the orders below can move a ship. This fleet gets the
    // numbers 1 to 3.
    battle.Join({.Player = 1001, .IsAiOn = false}, ReadShips("3*HullA"));
    battle.Join({.Player = 1, .Side = 1, .IsAiOn = false}, ReadShips("1*HullA"));
    const Vector2 still = battle.Find(3)->Place;
    EXPECT_EQ(
        battle.GiveOrder(0, 1, {.Does = Order::What::MOVE, .To = {-200, -300}, .HasHeading = true, .Heading = {0, 1}}),
        nullptr);
    // This point lies far outside the battlefield, and a ship that crosses the edge counts as
    // escaped. Find must still return it afterwards.
    EXPECT_EQ(battle.GiveOrder(0, 2, {.Does = Order::What::MOVE, .To = {-9000, 0}}), nullptr);
    for (int step = 0; step < 100; ++step) battle.Step();
    EXPECT_LT(glm::length(battle.Find(1)->Place - Vector2(-200, -300)), 20);
    EXPECT_LT(glm::length(battle.Find(1)->Velocity), 1) << "and stays there";
    // For a heading of length 1, this allows about 8 degrees off the ordered direction.
    EXPECT_GT(battle.Find(1)->Heading.y, 0.99f);
    EXPECT_TRUE(battle.Find(2)->HasEscaped) << "over the circle";
    EXPECT_LT(glm::length(battle.Find(3)->Place - still), 1) << "nobody steers it";
}

TEST_F(BattleTest, ShipsStopFleeingWhenThePlayerTakesCommand) {
    Battle battle(Known, 1);
    battle.Join({.Player = 1001}, ReadShips("1*HullA"));
    battle.Join({.Player = 1, .Side = 1}, ReadShips("5*HullA"));
    Ship& ship = *battle.Find(1);
    // A fifth of its full health is low enough to make the AI flee from five enemies.
    ship.Health = ship.Full * 0.2f;
    for (int step = 0; step < 10; ++step) battle.Step();
    // Stops the test here if the ship isn't fleeing, since the last check would then pass without
    // proving anything.
    ASSERT_TRUE(ship.IsFleeing);
    battle.Fleets[0].IsAiOn = false;
    for (int step = 0; step < 10; ++step) battle.Step();
    EXPECT_FALSE(ship.IsFleeing);
}

TEST_F(BattleTest, ShipsWithAnOrderDoNotFlee) {
    Battle battle(Known, 1);
    battle.Join({.Player = 1001}, ReadShips("1*HullA"));
    battle.Join({.Player = 1, .Side = 1}, ReadShips("5*HullA"));
    Ship& ship = *battle.Find(1);
    ship.Health = ship.Full * 0.2f;
    // The setup is that of the test before, where the same ship flees within ten steps. The order
    // is the only difference.
    EXPECT_EQ(battle.GiveOrder(0, 1, {.Does = Order::What::ATTACK}, 2), nullptr);
    for (int step = 0; step < 10; ++step) battle.Step();
    EXPECT_FALSE(ship.IsFleeing);
}

// A base must win against fleets that cost up to 0.7 times as much as its weapons. It must lose against fleets that
// cost 1.4 times as much.
TEST_F(BattleTest, BasesLoseOnlyToStrongerFleets) {
    // Returns the share of battles that the attackers win, from 0 to 1. A draw counts for the
    // base, unlike in Odds.
    const auto storm = [&](std::string_view attackers) {
        double wins = 0;
        for (uint64_t seed = 0; seed < 30; ++seed) {
            Battle battle(Known, seed);
            std::vector<Design> base;
            const auto build = [&](std::string_view building, float x, float y) {
                base.push_back(ReadShips(building).front()), base.back().Place = {x, y};
            };
            build("MOD_REB_POP_01,HI_01:SHI_REB_MOD_SPE_01_01,AM_01:ARM_REB_MOD_MET_01", 0, 0);
            // Puts four turrets on the corners of a square, each about 320 from the centre (226
            // times the root of 2).
            for (const float x : {-226.f, 226.f})
                for (const float y : {-226.f, 226.f})
                    build("MOD_REB_DEF_01,DC_01:WEA_REB_MOD_GRA_01_01,AM_01:ARM_REB_MOD_MET_01", x, y);
            build("OreMineA", 500, 0), build("RadsMineA", 0, 500), build("StorageA", -500, 0),
                build("ShipFactoryA", 0, -500);
            // The base joins first but on side 1, and Winner reports sides, so 0 means the
            // attackers even though they are the second fleet.
            battle.Join({.Player = 1001, .Side = 1}, base);
            battle.Join({.Player = 1}, ReadShips(attackers));
            while (!battle.HasEnded()) battle.Step();
            wins += battle.Winner() == 0;
            // The attackers must win exactly in those battles where a single entry of the stars is
            // 3, so the two results can't contradict each other.
            EXPECT_EQ(battle.Winner() == 0, std::ranges::count(battle.Stars(), 3) == 1)
                << "nothing that shoots is left";
        }
        // The divisor must match the number of seeds above. The limits below then mean at most 5
        // wins for the weak fleet and at least 25 for the strong one.
        return wins / 30;
    };
    EXPECT_LT(
        storm("3*HUL_REB_LBR_MET_01,LB_01:WEA_REB_HUL_GRA_01_01,LB_02:WEA_REB_HUL_GRA_01_01,AM_01:ARM_REB_HUL_MET_01"),
        0.2);
    EXPECT_GT(
        storm("6*HUL_REB_LBR_MET_02,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,AM_01:ARM_REB_HUL_MET_02"),
        0.8);
}

// Attacking ships must keep a distance from each other, so that the player can see each of them.
TEST_F(BattleTest, ShipsThatAttackABaseKeepTheirDistance) {
    double sum = 0;
    int count = 0;
    for (uint64_t seed = 1; seed <= 5; ++seed) {
        Battle battle(Known, seed);
        battle.Join({.Player = 1001, .Side = 1}, ReadShips("1*MOD_REB_DEF_01,DC_01:WEA_REB_MOD_GRA_01_01"));
        battle.Join({.Player = 1}, ReadShips("10*HUL_REB_CRU_MET_01,LB_01:WEA_REB_HUL_GRA_01_01"));
        // Keeps the only building alive for the whole time, so that the attackers stay around it.
        battle.Find(1)->Health = 1e9f;
        while (battle.Time() < 40) {
            battle.Step();
            // The first 20 seconds are left out, so the approach doesn't count.
            if (battle.Time() < 20) continue;
            // Skips the building, which joined first. For each attacker the distance to its
            // nearest neighbour is taken, and the average runs over attackers, steps and seeds.
            for (const auto& one : std::span(battle.Ships).subspan(1)) {
                float nearest = 1e9f;
                for (const auto& other : std::span(battle.Ships).subspan(1))
                    if (one != other) nearest = std::min(nearest, glm::distance(one->Place, other->Place));
                sum += nearest, ++count;
            }
        }
    }
    EXPECT_GT(sum / count, 115);  // without this rule, the distance would be 95
}

// Two turrets in a row hold a wall between them, and buildings behind it are destroyed later. When one of the turrets
// is gone, the wall disappears.
TEST_F(BattleTest, WallsProtectBuildingsBehindThem) {
    // Returns the health that the storage loses in 100 steps, not a time. The parameter is the
    // column of the second turret: 0 puts it in line with the first, so a wall stands at x = 0,
    // and 1 moves it out of line, so there is none.
    const auto lasts = [&](int secondAt) {
        Battle battle(Known, 1);
        std::vector<Design> base;
        const auto build = [&](std::string_view building, int x, int y) {
            base.push_back(ReadShips(building).front());
            // One grid cell is 100 units wide, so the storage in cell (1, 0) stands at (100, 0).
            base.back().GridPlace = {x, y}, base.back().Place = Vector2(x, y) * 100.f;
        };
        build("StorageA", 1, 0), build("MOD_REB_DEF_02", 0, -3), build("MOD_REB_DEF_02", secondAt, 3);
        build("MOD_REB_DEF_01,DC_01:WEA_REB_MOD_GRA_01_01", 19, 19);  // a base without any gun would lose at once
        battle.Join({.Player = 1001, .Side = 1}, base);
        battle.Join({.Player = 1}, ReadShips("1*HullA,LB_01:WEA_REB_HUL_SPE_01_01"));
        EXPECT_EQ(battle.Walls.size(), secondAt == 0 ? 1u : 0u);
        const int ship = battle.Ships.back()->Id;
        EXPECT_EQ(battle.GiveOrder(1, ship, {.Does = Order::What::ATTACK}, 1), nullptr);
        // Puts the ship on the other side of the wall from the storage, and the tiny speed keeps
        // it there. Otherwise it could fly around the wall and shoot freely.
        battle.Find(ship)->Place = {-40, 0};
        battle.Find(ship)->Speed = 0.001f;
        for (int step = 0; step < 100; ++step) battle.Step();
        return battle.Find(1)->Full - battle.Find(1)->Health;
    };
    const float behind = lasts(0), open = lasts(1);
    // If nothing had been hit, both losses would be 0 and the comparison below would pass. That
    // one expects the wall to halve the damage: 300 behind it for 600 in the open.
    EXPECT_GT(behind, 0);
    EXPECT_NEAR(behind * 2, open, 1);
}

TEST_F(BattleTest, FleetsThatJoinLaterCanTurnTheBattle) {
    Battle battle(Known, 1);
    battle.Join({.Player = 1001}, ReadShips("1*HullA,LB_01:WEA_REB_HUL_GRA_01_01"));
    battle.Join({.Player = 1, .Side = 1}, ReadShips("3*HullA,LB_01:WEA_REB_HUL_GRA_01_01"));
    // Join returns the index of the new fleet. It takes the default side 0, like the first fleet,
    // and its ships get the numbers 5 to 8.
    const size_t help = battle.Join({.Player = 1002, .ComesAt = 5},
        ReadShips("4*HUL_REB_CRU_MET_01,LB_01:WEA_REB_HUL_GRA_01_01,LB_02:WEA_REB_HUL_GRA_01_01"));
    const Vector2 place = battle.Find(5)->Place;
    while (battle.Time() < 4.7) battle.Step();
    EXPECT_EQ(battle.Find(5)->Place, place);
    EXPECT_EQ(battle.Find(5)->Fleet, help);
    while (!battle.HasEnded()) battle.Step();
    EXPECT_EQ(battle.Winner(), 0);
}

// Ships and buildings name their paint in different slots, SK_01 and MS_01, but the report must
// give both under the same key. No step is needed, as the designs are known after joining.
TEST_F(BattleTest, ReportsContainTheShipsPaint) {
    Battle battle(Known, 1);
    battle.Join({.Player = 1001}, ReadShips("1*HullA,LB_01:WEA_REB_HUL_SPE_01_01,SK_01:SKN_REB_HUL_RED_01"));
    battle.Join({.Player = 1, .Side = 1}, ReadShips("1*MOD_REB_DEF_01,MS_01:SKN_REB_MOD_RED_01"));
    const std::string report = WriteReport(battle, "");
    for (const char* paint : {R"("s":"SKN_REB_HUL_RED_01")", R"("s":"SKN_REB_MOD_RED_01")"})
        EXPECT_NE(report.find(paint), std::string::npos) << report;
}

}  // namespace qd::battle
