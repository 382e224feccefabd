// Tests what battles change on the server: who can fight, and what the fleets bring home.
#include "LocalServer/Base/Hunt.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "Platform/Base/Json.h"
#include "Tests/LocalServer/Battle/Orders.h"
#include "Tests/LocalServer/FightTest.h"
#include <set>

namespace qd {

TEST_F(FightTests, FleetsAttackOnlyValidEnemies) {
    const struct {
        const char* Name;
        const char* Line;
        const char* Refused;
    } ROWS[] = {
        {"nobody", "c 60 fight,FLT_99", ",ad,type\n"},
        {"no enemy", "c 60 fight,HullA", ",ad,type\n"},
        {"an unknown fleet", "c 999 fight,FLT_01", ",ad,gone\n"},
        {"damaged", "c 62 fight,FLT_01", ",ad,empty\n"},
        {"good", "c 60 fight,FLT_01", nullptr},
        {"twice", "c 60 fight,FLT_01", ",ad,out\n"},
        {"another one", "c 61 fight,FLT_01", nullptr},
        {"its ships stay in it", "c 31 e,60,0,57", ",ad,out\n"},
        {"a report that isn't there", "c 60 g,1", ",ad,unknown\n"},
    };

    for (const auto& row : ROWS) {
        const std::string said = Say(row.Line);
        EXPECT_EQ(said.find(row.Refused ? row.Refused : ",state,customcombat\n") != said.npos, true)
            << row.Name << ": " << said;
    }
    EXPECT_EQ(mBase->Fights.size(), 2u);
    const int ore = server::NumberIn(mBase->Find("Ore")->Values, "max");
    mBase->Find("Ore")->Values[0].second = ore;
    const std::string told = FightOut();
    for (const char* part : {"lg,501,Ore,", ",health,", ",bxr,", "v,-1,sba\n"})
        EXPECT_NE(told.find(part), told.npos) << part << "\n" << told;
    EXPECT_GT(Has("Ore"), ore) << "though the storage is full";
    EXPECT_TRUE(server::IsAtHome(*mBase->Find(Start::FIRST_FLEET)));
    EXPECT_TRUE(server::IsAtHome(*mBase->Find(Start::SECOND_FLEET)));

    const std::string id = ToText(mBase->Reports.front().first), answer = Say("c " + id + " g,7"),
                      beginning = "v," + id + ",blr,7,0,";
    ASSERT_TRUE(answer.starts_with(beginning)) << answer;
    Json report;
    ASSERT_TRUE(ParseJson(answer.substr(beginning.size()), report));
    EXPECT_EQ(report["players"][0]["outcome"], 1);
    EXPECT_EQ(report["players"][1]["templateId"], "FLT_01");
}

TEST_F(FightTests, CommandersHelpMoreWithTheirPreferredShips) {
    Say("c 81 af,60");
    const auto reach = [&] {
        const server::BaseChange base(*mBase, mDefinitions);
        battle::Battle battle(mBattleDefinitions, 1);
        server::Prepare(base, {.Fleet = Start::FIRST_FLEET, .Enemy = "FLT_01"}, {}, battle, mPlayer->Id);
        return battle.Ships.front()->Weapons.front().Far;
    };
    const float alone = reach();
    mBase->Objects.push_back({.Id = 950, .Type = "HullA"});
    mBase->Find(Start::FIRST_FLEET)->Fitted.push_back(950);
    EXPECT_NEAR(reach() / alone, 1.05f, 0.001f) << "two frigates";
}

TEST_F(FightTests, CommandersGiveTheBonusThatTheirTextsName) {
    for (const auto& [level, percent] : {std::pair(2, 0.), {3, 2.}, {5, 2.}, {6, 5.}, {9, 5.}, {10, 8.}})
        EXPECT_EQ(mDefinitions.Find("CMB_SPEED")->PercentAt(level), percent) << level;
}

TEST_F(FightTests, ACommandersNewLevelIsAnnounced) {
    Say("c 81 af,60");
    mBase->Find(81)->Values = {{"level", 1}, {"xp", int64_t{190}}, {"fleetid", 60}};
    Say("c 60 fight,FLT_01");
    const std::string told = FightOut();
    EXPECT_NE(told.find(",2,|,81,fclu\n"), told.npos) << told;
}

TEST_F(FightTests, LostBattlesLeaveDamagedShipsThatCanBeRepaired) {
    ASSERT_EQ(Say("c 61 fight,FLT_08").find(",ad,"), std::string::npos);
    const int ore = Has("Ore");
    FightOut();
    EXPECT_EQ(StateOf(Start::SECOND_FLEET), "damaged");
    EXPECT_EQ(server::HealthOf(*mBase->Find(Start::SECOND_SHIP)), 0);
    EXPECT_EQ(Has("Ore"), ore);
    EXPECT_NE(Say("c 61 fight,FLT_01").find(",ad,empty\n"), std::string::npos);
    const std::string repair = Say("c 31 f,61,0");
    EXPECT_NE(repair.find("repairfleet"), repair.npos) << repair;
    Wait(600);
    EXPECT_EQ(server::HealthOf(*mBase->Find(Start::SECOND_SHIP)), 1) << "none is gone for ever";
}

// Each row has a fleet that a player can have by the time when computer players of a certain strength appear. It says
// how often that fleet must win against their bases without orders, and how often with good orders.
// `BATTLES=200 ./test ComputerPlayersBases` prints the results.
TEST_F(FightTests, ComputerPlayersBasesAreAsStrongAsIntended) {
    const std::string
        lance = "HullA,LB_01:WEA_REB_HUL_GRA_01_01,AM_01:ARM_REB_HUL_MET_01",
        pike = "HUL_REB_LBR_MET_01,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,AM_01:ARM_REB_HUL_MET_01",
        halberd =
            "HUL_REB_CRU_MET_01,LB_01:WEA_REB_HUL_GRA_01_02,LB_02:WEA_REB_HUL_GRA_01_02,LB_03:WEA_REB_HUL_GRA_01_02,HB_01:WEA_REB_HUL_PYR_01_01,AM_01:ARM_REB_HUL_MET_02",
        javelin =
            "HUL_REB_DES_JAV_01,LB_01:WEA_REB_HUL_GRA_02_01,LB_02:WEA_REB_HUL_GRA_02_01,LB_03:WEA_REB_HUL_GRA_02_01,LB_04:WEA_REB_HUL_GRA_02_01,HB_01:WEA_REB_HUL_SPE_03_01,AM_01:ARM_REB_HUL_MET_03,AM_02:ARM_REB_HUL_MET_03,SP_01:TAC_REB_HUL_REP_01",
        bastion =
            "HUL_REB_BAT_MET_01,HB_01:WEA_REB_HUL_SPE_03_01,HB_02:WEA_REB_HUL_SPE_03_01,HB_03:WEA_REB_HUL_SPE_03_01,HB_04:WEA_REB_HUL_SPE_03_01,LB_01:WEA_REB_HUL_GRA_02_01,LB_02:WEA_REB_HUL_GRA_02_01,LB_03:WEA_REB_HUL_GRA_02_01,LB_04:WEA_REB_HUL_GRA_02_01,AM_01:ARM_REB_HUL_MET_03,AM_02:ARM_REB_HUL_MET_03,HI_01:SHI_REB_HUL_SPE_02_01,SP_01:TAC_REB_HUL_REP_01";

    const struct {
        const char* Enemy;
        int Count;
        const std::string& Ship;
        double Least, Most, LedWell;
    } ROWS[] = {
        {"BASE_1", 1, lance, 0, 0.4, 0},
        {"BASE_1", 2, lance, 0.8, 1, 0.9},
        {"BASE_2", 2, lance, 0.1, 0.6, 0.7},
        {"BASE_2", 3, lance, 0.8, 1, 0.9},
        {"BASE_3", 3, pike, 0, 0.3, 0},
        {"BASE_3", 3, halberd, 0.5, 0.95, 0.8},
        {"BASE_3", 4, halberd, 0.8, 1, 0.9},
        {"BASE_4", 6, halberd, 0, 0.3, 0},
        {"BASE_4", 4, javelin, 0.8, 1, 0.9},
        {"FLT_14", 6, halberd, 0, 0.3, 0},
        {"FLT_14", 4, javelin, 0.8, 1, 0.9},
        {"BASE_5", 3, javelin, 0, 0.3, 0},
        {"BASE_5", 5, bastion, 0.8, 1, 0.9},
        {"BASE_6", 4, bastion, 0, 0.3, 0},
        {"BASE_6", 5, bastion, 0.4, 0.9, 0.4},
        {"BASE_6", 6, bastion, 0.8, 1, 0.8},
    };

    const server::BaseChange base(*mBase, mDefinitions);
    const int count = battle::BattlesToFight(20);
    const auto odds = [&](const char* enemy, const std::string& ships, void (*command)(battle::Player&)) {
        double wins = 0;
        for (int seed = 0; seed < count; ++seed) {
            battle::Battle battle(mBattleDefinitions, static_cast<uint64_t>(seed));
            battle.Join({.Player = mPlayer->Id}, battle::ReadShips(ships));
            server::PrepareEnemy(base, {.Fleet = Start::FIRST_FLEET, .Enemy = enemy, .CaptainName = "Ann"}, battle);
            battle::Player player{battle};
            for (int step = 0; !battle.HasEnded(); ++step) {
                if (command && step % 3 == 0) command(player);
                battle.Step();
            }
            wins += battle.Winner() == 0;
        }
        return wins / count;
    };
    for (const auto& row : ROWS) {
        const std::string ships = fmt::format("{}*{}", row.Count, row.Ship);
        const double alone = odds(row.Enemy, ships, nullptr), led = odds(row.Enemy, ships, battle::LeadWell);
        const std::string told = fmt::format("{} against {} {}: {:.0f} %, led well {:.0f} %", row.Enemy, row.Count,
            mDefinitions.Find(row.Ship.substr(0, row.Ship.find(',')))->Name, 100 * alone, 100 * led);
        battle::TellOfBattles("{}", told);
        EXPECT_GE(alone, row.Least) << told;
        EXPECT_LE(alone, row.Most) << told;
        EXPECT_GE(led, row.LedWell) << told;
    }
    EXPECT_GE(odds("BASE_6", "5*" + bastion, battle::AttackTheNearest), 0.55) << "as often as without orders";
}

TEST_F(FightTests, HalfRepairedFleetsDefendTheBase) {
    server::BaseObject& ship = *mBase->Find(Start::FIRST_SHIP);
    server::BaseChange(*mBase, mDefinitions).Set(ship, "health", 0.2f);
    Say("c 31 f," + ToText(Start::FIRST_FLEET));
    server::BaseObject& yard = *mBase->Find(Start::REPAIR_YARD);
    ASSERT_EQ(yard.Work.Tag, "repairfleet");
    yard.Work.End -= std::llround(yard.Work.Seconds * 500);
    server::BaseChange begun(*mBase, mDefinitions);
    server::CallDefenders(begun);
    EXPECT_EQ(StateOf(Start::FIRST_FLEET), "customcombat");
    EXPECT_NEAR(server::HealthOf(ship), 0.6f, 0.1f);
    EXPECT_TRUE(yard.Work.Tag.empty());
}

// Ships are repaired one after another. If the repair of two equal ships is stopped after half of the time, the first
// one must be repaired, and the other one must be as before.
TEST_F(FightTests, CancelledRepairsKeepWhatIsRepaired) {
    server::BaseObject &first = *mBase->Find(Start::FIRST_SHIP), &other = *mBase->Find(Start::SECOND_SHIP);
    ASSERT_EQ(first.Type, other.Type);
    Say("c 31 e,60,1," + ToText(other.Id));
    for (server::BaseObject* ship : {&first, &other})
        server::BaseChange(*mBase, mDefinitions).Set(*ship, "health", 0.2f);
    Say("c 31 f," + ToText(Start::FIRST_FLEET));
    server::BaseObject& yard = *mBase->Find(Start::REPAIR_YARD);
    ASSERT_EQ(yard.Work.Tag, "repairfleet");
    yard.Work.End -= std::llround(yard.Work.Seconds * 500);
    const std::string told = Say("c 31 c,repairfleet");
    EXPECT_NE(told.find("ac,31,repairfleet\n"), told.npos) << told;
    EXPECT_NEAR(server::HealthOf(first), 1, 0.05f);
    EXPECT_NEAR(server::HealthOf(other), 0.2f, 0.05f);
    EXPECT_EQ(StateOf(Start::FIRST_FLEET), "damaged");
}

TEST_F(FightTests, RaidersAttackOnlyBasesWithGuns) {
    Wait(1e6);
    EXPECT_TRUE(mBase->Fights.empty()) << "a base without guns is left alone";
    Arm(Start::BRIDGE), Arm(Start::SHIP_FACTORY);
    Finish();
    Wait(100);
    EXPECT_TRUE(mBase->Fights.empty()) << "not at once";
    Wait(100);
    ASSERT_EQ(mBase->Fights.size(), 1u);
    EXPECT_EQ(StateOf(Start::FIRST_FLEET), "ready") << "until they begin fleets come and go";
    server::BaseChange begun(*mBase, mDefinitions);
    server::CallDefenders(begun);
    EXPECT_EQ(StateOf(Start::FIRST_FLEET), "customcombat") << "who is at home then fights for it";
    EXPECT_NE(Say("ry lf,60").find(",ad,out\n"), std::string::npos);
    const std::string beaten = FightOut();
    EXPECT_NE(beaten.find("v,-1,ce,501\n"), beaten.npos);
    EXPECT_EQ(mBase->RaidWave, 1) << "and the next ones are stronger";
    EXPECT_TRUE(server::IsAtHome(*mBase->Find(Start::FIRST_FLEET)));

    for (const char* order : {"rs", "ra"}) Say(order);
    Wait(600);
    // removes all ships from the fleets
    for (server::BaseObject& object : mBase->Objects)
        if (object.Type == "Fleet") object.Fitted.assign(6, Start::EMPTY_HULL);
    Wait(1200);
    ASSERT_EQ(mBase->Fights.size(), 1u);
    const int lay = server::BaseChange(*mBase, mDefinitions).MineContent(*mBase->Find(Start::ORE_MINE));
    const std::string lost = FightOut();
    EXPECT_EQ(mBase->RaidWave, 0);
    EXPECT_NEAR(server::BaseChange(*mBase, mDefinitions).MineContent(*mBase->Find(Start::ORE_MINE)), lay - lay / 3, 1);
    EXPECT_EQ(Has("RECEIPT_HALE"), 1) << "what they took is written down";
    const auto damaged = CountDamaged();
    EXPECT_GT(damaged, 1);
    EXPECT_NE(lost.find("v,-1,r\n"), lost.npos);
    Wait(1e6);
    EXPECT_TRUE(mBase->Fights.empty()) << "who is away is raided once";
    Say("rs");
    Wait(1e6);
    EXPECT_TRUE(mBase->Fights.empty()) << "and who has damage is left alone";
    EXPECT_NE(World().find(",repair,0,"), std::string::npos) << "a client that comes later sees it";

    EXPECT_NE(Say("rs").find("v,18,ra\n"), std::string::npos);
    EXPECT_NE(Say("ra").find(",repair,0,"), std::string::npos);
    Wait(1000);
    EXPECT_EQ(CountDamaged(), 0);
    mBase->Fights.clear();
    EXPECT_EQ(Say("rs"), "v,0,ad,sound\n");
    mBase->Find(Start::ORE_MINE)->Values = {{"powered", 1}, {"health", 0.f}};
    mBase->Find(Start::ORE_MINE)->Since = 0;
    const int coins = Has("Coins");
    Say("c 18 p,-1");
    EXPECT_EQ(CountDamaged(), 0);
    EXPECT_LT(Has("Coins"), coins);
}

// A raid by Hale leaves a receipt. The next victory over one of his fleets must bring the stolen resources back, but
// only once.
TEST_F(FightTests, ReceiptsOfRaidersReturnTheLootOnce) {
    mBase->RaidWave = 1;
    mBase->Fights.push_back({0, "FLT_22", 1});
    Wait(1200);
    const int lay = server::BaseChange(*mBase, mDefinitions).MineContent(*mBase->Find(Start::ORE_MINE));
    FightOut();
    ASSERT_EQ(Has("RECEIPT_HALE"), 1);
    const auto fight = [&] {
        mBase->Find("Ore")->Values[0].second = 0;
        mBase->Fights.push_back({Start::FIRST_FLEET, "FLT_05", 3});
        for (server::BaseObject& object : mBase->Objects)
            for (auto& [key, value] : object.Values)
                if (key == "health") value = 1.f;
        return FightOut();
    };
    const auto broughtOre = [&] { return server::LastLoot(*mBase, Start::FIRST_FLEET)["Ore"]; };
    EXPECT_NE(fight().find(fmt::format("lg,501,Ore,{},", lay / 3)), std::string::npos);
    EXPECT_EQ(Has("RECEIPT_HALE"), 0);
    const int ore = broughtOre();
    EXPECT_EQ(fight().find(fmt::format("lg,501,Ore,{},", lay / 3)), std::string::npos);
    EXPECT_EQ(ore, broughtOre() + lay / 3) << "dialogs that sum up a victory leave it out";
}

TEST_F(FightTests, FinishingARepairGetsCheaperWithTime) {
    const auto price = [&] {
        Say("rs");
        return server::NumberIn(mBase->Find("Store")->Values, "repairAll");
    };
    server::BaseObject& mine = *mBase->Find(Start::ORE_MINE);
    server::BaseChange(*mBase, mDefinitions).Set(mine, "health", 0.f);
    EXPECT_GT(price(), 0);
    Say("ra");
    Wait(mine.Work.Seconds - 10);
    EXPECT_EQ(price(), 0) << "the last seconds are free";
    const int coins = Has("Coins");
    Say("c 18 p,-1");
    EXPECT_EQ(CountDamaged(), 0);
    EXPECT_EQ(Has("Coins"), coins);
}

TEST_F(FightTests, LootHasNoPiecesOfCompleteBlueprints) {
    const auto count = [&](const server::Won& won = {}) {
        std::set<std::string> kinds;
        for (uint32_t seed = 0; seed < 30; ++seed)
            for (const auto& [type, pieces] :
                server::RollLoot(server::BaseChange(*mBase, mDefinitions), "FLT_03", seed, won))
                if (type.starts_with("BLU_")) kinds.insert(type);
        return kinds.size();
    };
    EXPECT_EQ(count(), 3u);
    Give("BLU_TAC_REB_HUL_SPD_01", 5);
    EXPECT_EQ(count(), 2u);
    Give("BLU_ARM_REB_HUL_MET_20", 4);
    EXPECT_EQ(count(), 2u);
    EXPECT_EQ(count({{"BLU_ARM_REB_HUL_MET_20", 1}}), 1u) << "the attack before has brought the last piece";
    Give("BLU_ARM_REB_HUL_MET_20", 1), Give("BLU_WEA_REB_HUL_SPE_20_01", 6);
    EXPECT_EQ(count(), 0u);
}

// For each row, an order while the player can buy further victories over a fleet, and its price.
TEST_F(FightTests, BlitzSellsFurtherVictoriesUntilItEnds) {
    const auto begin = [&] {
        server::BaseChange base(*mBase, mDefinitions);
        server::BeginBlitz(base, {.Fleet = Start::FIRST_FLEET, .Enemy = "FLT_02", .Seed = 3});
        EXPECT_TRUE(base.Lines.ends_with(",remaining,120\n")) << base.Lines;
        return "c " + IdOf("Blitz") + " ";
    };
    const std::string blitz = begin();
    const int price = server::BlitzPrice(mDefinitions, "FLT_02");
    // The player has coins for one more victory, another one at twice the price, and three at four times the price.
    mBase->Find("Coins")->Values[0].second = 15 * price;
    mBase->Find("Ore")->Values[0].second = server::NumberIn(mBase->Find("Ore")->Values, "max");

    const struct {
        const char* Name;
        const char* Order;
        int Attacks, Prices;
        const char* Answer;
    } ROWS[] = {
        {"one", "buy,0", 1, 1, ",hits,1\n"},
        {"another one", "buy,0", 1, 2, ",hits,1\n"},
        {"several", "buy,1", 3, 12, ",hits,3\n"},
        {"too dear", "buy,0", 0, 0, ",ad,res\n"},
        {"half an order", "buy", 0, 0, ",ad,unknown\n"},
        {"leaves", "exit", 0, 0, ",remaining,0\n"},
        {"too late", "buy,0", 0, 0, ",ad,gone\n"},
    };

    for (const auto& row : ROWS) {
        const int coins = Has("Coins"), ore = Has("Ore");
        const std::string said = Say(blitz + row.Order);
        EXPECT_NE(said.find(row.Answer), said.npos) << row.Name << ": " << said;
        EXPECT_EQ(coins - Has("Coins"), price * row.Prices) << row.Name;
        EXPECT_GE(Has("Ore") - ore, 220 * row.Attacks) << row.Name << ": what is paid for has room";
        if (row.Attacks == 0) {
            EXPECT_EQ(Has("Ore"), ore) << row.Name;
        }
    }
    begin();
    EXPECT_NE(World().find(",remaining,120\n"), std::string::npos) << "who comes later sees it, too";
    EXPECT_NE(Wait(121).find(",remaining,0\n"), std::string::npos);
    EXPECT_FALSE(mBase->Find("Blitz"));
}

// A hunt is an event that brings points. The player can exchange them for each prize once, until the next hunt begins.
// Points that are left over can be exchanged for ore.
TEST_F(FightTests, HuntsGiveEachPrizeOnce) {
    constexpr int64_t HOUR = 3'600'000;
    const int64_t now = Clock::UnixMilliseconds();
    const server::HuntTime first{now, now + HOUR, now + 2 * HOUR},
        second{now + 2 * HOUR, now + 3 * HOUR, now + 4 * HOUR};
    const auto update = [&](const server::HuntTime& open) {
        server::BaseChange base(*mBase, mDefinitions);
        server::UpdateHunt(base, open);
        return base.Lines;
    };
    const auto beat = [&](const char* enemy) {
        server::BaseChange base(*mBase, mDefinitions);
        server::EarnPoints(base, enemy, "501");
        return base.Lines;
    };
    const auto order = [&](const std::string& what) {
        const std::string said = Say("c " + IdOf("EVT_THORNBACK") + " " + what);
        const size_t refused = said.find(",ad,");
        return refused == said.npos ? "" : said.substr(refused + 4, said.size() - refused - 5);
    };
    update(first);
    EXPECT_FALSE(mBase->Find("EVT_THORNBACK")) << "it isn't for a first bridge";
    mBase->Find(Start::BRIDGE)->Type = "MOD_REB_POP_03";
    const std::string begun = update(first);
    EXPECT_NE(begun.find(",et,0,0,3600,7200,0,0\n"), std::string::npos);
    EXPECT_EQ(begun.find(",nrs,"), std::string::npos) << "the nest is empty for a third bridge";
    mBase->Find(Start::BRIDGE)->Type = "MOD_REB_POP_04";
    EXPECT_NE(update(first).find(",nrs,"), std::string::npos);
    EXPECT_EQ(order("cz,1,1"), "need") << "before the first point";
    EXPECT_NE(beat("FLT_09").find("pg,501,900,"), std::string::npos);
    beat("FLT_09");

    const struct {
        const char *Order, *Refusal;
    } ROWS[] = {{"cz,2,1", "need"}, {"cz,1,1", ""}, {"cz,1,1", "over"}, {"cz,2,1", ""}, {"cz,3,1", "need"},
        {"cz,0,1", "unknown"}, {"cz,7,1", "unknown"}, {"cp,0", "over"}};

    for (const auto& row : ROWS) EXPECT_EQ(order(row.Order), row.Refusal) << row.Order;
    EXPECT_EQ(Has("BOX_MISS_01"), 1);
    EXPECT_TRUE(mBase->Find("TimeTokenHour"));

    mClock.Advance(3601);
    EXPECT_NE(update({}).find("FLT_09,eventpoint,0\n"), std::string::npos) << "nobody is promised more";
    EXPECT_EQ(beat("FLT_09"), "") << "it is over";
    server::BaseObject& ore = *mBase->Find("Ore");
    ore.Values = {{"cur", 900}, {"max", 1000}};
    const std::string event = "c " + IdOf("EVT_THORNBACK") + " cp,";
    EXPECT_NE(Say(event + "0").find(",er,300\n"), std::string::npos);
    EXPECT_NE(Say(event + "1").find(",es\n"), std::string::npos);
    EXPECT_EQ(Has("Ore"), 900) << "the player is asked first";
    Say(event + "2");
    EXPECT_EQ(Has("Ore"), 1000) << "what has no room is lost";
    EXPECT_EQ(order("cp,2"), "over") << "once";

    mClock.Advance(3600);
    update(second);
    EXPECT_EQ(order("cz,1,1"), "need") << "the next hunt begins anew";
    for (const char* enemy : {"FLT_14", "FLT_09", "FLT_09", "FLT_09"}) beat(enemy);
    EXPECT_EQ(order("cz,3,1"), "") << "clients offer it to who has a time token, which is the one before";
    mClock.Advance(7200);
    ore.Values[0].second = 0;
    update({});
    EXPECT_FALSE(mBase->Find("EVT_THORNBACK"));
    EXPECT_EQ(Has("BOX_MISS_01"), 2) << "a prize that nobody has taken comes by itself";
    EXPECT_EQ(Has("Ore"), 200) << "and so does the ore for points that are left over";
}

TEST_F(FightTests, RecyclingPaysLessThanTheCost) {
    const auto worth = [&](const server::Amounts& amounts) {
        double sum = 0;
        for (const auto& [type, amount] : amounts) {
            if (type == "Ore" || type == "Rads") sum += amount;
            else
                for (const auto& [resource, each] : mDefinitions.Find(type)->Refund) sum += amount * each;
        }
        return sum;
    };
    for (const auto& [name, type] : mDefinitions.Types())
        if ((type.Tag == "Hull" || type.IsModule()) && !type.Cost.empty()) {
            EXPECT_LT(worth(type.Refund), worth(type.Cost)) << name;
        }
}

}  // namespace qd
