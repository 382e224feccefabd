#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Random.h"
#include "Tests/LocalServer/BaseRulesTest.h"
#include "Tests/LocalServer/Beginner.h"
#include "Tests/LocalServer/GatewayClient.h"
#include <filesystem>

namespace qd {
// Clients ask for the points of an event by themselves, even if the event has ended while the player was away. So the
// server mustn't refuse that.
TEST_F(BaseRulesTests, IgnoresOutdatedRequestsThatClientsSendThemselves) {
    for (const char* order : {"c 999 uas", "c 999 uao", "c 999 tlcpr", "c 999 exit"})
        EXPECT_EQ(Say(order), "") << order;
}

// If an order is refused, there must be a reason, and nothing may change.
TEST_F(BaseRulesTests, RefusesImpossibleOrdersWithAReason) {
    const struct {
        std::string_view Order, Reason;
    } ROWS[] = {
        // clang-format off
        {"c 999 u", "gone"}, {"c 4 u", "unknown"}, {"c 34 dance", "unknown"}, {"c 34", "unknown"}, {"c 34 m", "unknown"}, {"n", "unknown"},
        {"c 34 u", "max"}, {"c 34 m,8,8,0", "place"}, {"c 34 m,19,0,0", "place"}, {"c 34 m,0,0,9", "place"}, {"c 34 m,x,0,0", "place"},
        {"c 30 r", "keep"}, {"c 34 c,upgrade", "over"}, {"c 34 a,upgrade", "over"}, {"n MOD_REB_POP_01", "max"}, {"n HullA", "type"}, {"n OreMineB", "max"},
        {"c 34 e", "type"}, {"c 999 o", "gone"}, {"c 34 t,upgrade,83", "over"}, {"c 50 u,83", "type"}, {"bp BLU_FRM_WEDGE", "gone"}, {"dp Ore", "type"},
        {"c 60 fn,FRM_WEDGE", "need"}, {"c 60 fn,Ore", "type"}, {"c 81 af,50", "gone"}, {"c 21 y,0", "over"}, {"nr Ore", "type"}, {"cmb x 82", "unknown"},
        // clang-format on
        {"c 33 b,RES_HUL_REB_LBR_MET_02", "type"},
        {"c 33 b,RES_WEA_REB_HUL_SPE_01_02", "need"},
        {"c 33 b,WEA_REB_HUL_GRA_01_01", "type"},
        {"c 32 b,RES_WEA_REB_HUL_GRA_01_02", "unknown"},
    };

    for (const auto& row : ROWS) {
        const std::string before = World(), said = Say(row.Order);
        EXPECT_NE(said.find(",ad," + std::string(row.Reason) + "\n"), said.npos) << row.Order << ": " << said;
        EXPECT_EQ(World(), before) << row.Order;
    }
}

TEST_F(BaseRulesTests, UpgradesTakeTheirCostAndTime) {
    EXPECT_EQ(Say("c 30 u"), "i,4,cur,1450\ni,5,cur,1910\na,30,upgrade,0,50,0\nrf,30,50,0\n");
    EXPECT_EQ(Say("c 30 u"), "v,30,ad,busy\n");
    const std::string refused = Say("c 30 r");
    EXPECT_TRUE(refused.starts_with("t,30,MOD_REB_POP_01\n") && refused.ends_with("v,30,ad,busy\n"))
        << "clients have taken it away already: " << refused;
    EXPECT_EQ(Wait(49), "");
    const std::string done = Wait(1);
    EXPECT_NE(done.find(",1,|,30,uc,MOD_REB_POP_01\n"), done.npos) << done;
    EXPECT_NE(done.find("i,OreMineB,max,3\n"), done.npos) << done;
    EXPECT_NE(done.find("i,4,max,4000\n"), done.npos) << "a larger bridge stores more: " << done;
    EXPECT_NE(Say("c 34 u").find("a,34,upgrade,0,45,0\n"), std::string::npos);
    EXPECT_EQ(Say("c 34 c,upgrade"), "ac,34,upgrade\ni,4,cur,1450\ni,5,cur,1910\n");
    EXPECT_EQ(Say("c 34 c,upgrade"), "v,34,ad,over\n") << "it is paid back once";
    mBase->Find("Ore")->Values[0].second = 10;
    EXPECT_EQ(Say("c 34 u,1"), "v,34,ad,res\n");
}

TEST_F(BaseRulesTests, AnnouncesALargerBridgeAlsoIfFinishedWithCoins) {
    const std::string said = Say("c 30 u,1");
    EXPECT_NE(said.find(",1,|,30,uc,MOD_REB_POP_01\n"), said.npos) << said;
}

TEST_F(BaseRulesTests, BuildsWhereThePlayerPlacesTheBuilding) {
    EXPECT_EQ(Say("n StorageA"), "n,100,StorageA\n");
    EXPECT_NE(World().find("n,100,StorageA\n"), std::string::npos) << "it still waits for its place";
    EXPECT_EQ(Say("c 100 m,8,8,0"), "v,100,ad,place\n");
    EXPECT_EQ(Say("c 100 m,0,0,1"),
        "t,100,StorageA,1\np,100,0,0\ni,100,powered,0\nf,100,health,1\ni,4,cur,1700\na,100,build,0,20,0\nrf,100,20,0\n");
    EXPECT_NE(Say("n OreMineA").find("ad,builds"), std::string::npos);
    const std::string done = Wait(20);
    EXPECT_NE(done.find("i,StorageA,cur,1\n"), done.npos) << done;
    EXPECT_NE(done.find("i,4,max,4500\n"), done.npos) << done;
    EXPECT_EQ(Say("c 100 m,1,0,0"), "p,100,1,0,0\n") << "turned back";
    EXPECT_EQ(Say("c 100 rd"), "v,100,mrd\n");
    mBase->Find("Ore")->Values[0].second = 1000;
    EXPECT_NE(Say("c 100 r").find("i,4,cur,1150\n"), std::string::npos);
    EXPECT_EQ(Say("c 100 r"), "v,100,ad,gone\n");

    EXPECT_EQ(Say("n OreMineA"), "n,101,OreMineA\n") << "an id is never used twice";
    Say("c 101 m,0,0,0");
    EXPECT_EQ(Say("c 101 c,build"), "ac,101,build\ni,4,cur,1150\n");
    EXPECT_EQ(mBase->Find(101), nullptr);
}

TEST_F(BaseRulesTests, MinesCollectOreUntilTheyAreEmptied) {
    mBase->Find("Ore")->Values[0].second = 100;
    const int before = 100, rate = mDefinitions.Find("OreMineA")->Rate, most = mDefinitions.Find("OreMineA")->Capacity;
    Wait(60);
    EXPECT_TRUE(
        Say("c 34 b").starts_with("i,4,cur," + ToText(before + rate / 60) + "\nv,34,b," + ToText(rate / 60) + "\n"));
    EXPECT_EQ(Say("c 34 b").find(",b,"), std::string::npos) << "nothing comes twice";
    Wait(1e6);
    Say("c 34 ba");
    EXPECT_EQ(Has("Ore"), before + rate / 60 + most);
    mBase->Find("Ore")->Values[0].second = 2490;
    Wait(60);
    EXPECT_NE(Say("c 34 b").find("v,34,ad,nes\n"), std::string::npos);
    EXPECT_EQ(Has("Ore"), 2500);
    const std::string said = Say("c 34 ba");
    EXPECT_NE(said.find("ad,nes\n"), std::string::npos) << said;
    EXPECT_EQ(said.find("ad,nes\n"), said.rfind("ad,nes\n")) << "once for all mines";
    mBase->Find("Ore")->Values[0].second = 0;
    Say("c 34 b");
    EXPECT_EQ(Has("Ore"), rate / 60 - 10) << "what found no room stays in the mine";
    for (auto& [key, value] : mBase->Find(Start::ORE_MINE)->Values)
        if (key == "health") value = 0.5f;
    Say("ra");
    const std::string shown = World();
    EXPECT_LT(shown.find("a,34,prod,"), shown.find("a,34,repair,")) << "clients show what they have heard last";
}

TEST_F(BaseRulesTests, MinesDigFromTheEndOfTheirWorkAlsoIfTheServerWasDown) {
    constexpr double NIGHT = 8 * 3600;
    const auto held = [&](int id) {
        const server::BaseChange base(*mBase, mDefinitions);
        return std::pair(base.MineContent(*mBase->Find(id)), mDefinitions.Find(mBase->Find(id)->Type)->Capacity);
    };
    Say("c 30 u");
    Wait(50);
    Say("c 34 u");
    Wait(NIGHT);
    EXPECT_EQ(held(34), std::pair(1000, 1000));
    Say("n OreMineA");
    Say("c 100 m,10,9,0");
    Wait(NIGHT);
    EXPECT_EQ(held(100), std::pair(400, 400));

    Say("n OreMineA");
    Say("c 101 m,0,18,0");
    Wait(NIGHT);
    EXPECT_EQ(held(101).first, 0) << "it has no power there";
}

TEST_F(BaseRulesTests, TimeTokensLetNoMineDigBeforeItsUpgrade) {
    Say("c 30 u");
    Wait(50);
    Say("c 34 ba");
    Give("TimeTokenUpgrade", 1);
    Say("c 34 u");
    Say("c 34 t,upgrade," + IdOf("TimeTokenUpgrade"));
    EXPECT_EQ(mBase->Find(34)->Type, "OreMineB");
    EXPECT_EQ(server::BaseChange(*mBase, mDefinitions).MineContent(*mBase->Find(34)), 0);
}

TEST_F(BaseRulesTests, DiscountsEndAfterTheirTime) {
    for (auto& [key, value] : mBase->Find("NewPlayerIncentive")->Values)
        if (key == "inc.mods.0.cat") value = "researchWEL";
    const auto begins = [&](const char* line) {
        return Say("c 33 b,RES_WEA_REB_HUL_GRA_01_02").find(line) != std::string::npos;
    };
    EXPECT_NE(World().find("s,22,inc.timer,7200000\nv,22,fsp,1\n"), std::string::npos);
    EXPECT_TRUE(begins("a,33,research,0,15,0\n"));
    Say("c 33 c,research");
    Wait(7200);
    EXPECT_EQ(World().find("fsp"), std::string::npos);
    EXPECT_TRUE(begins("a,33,research,0,20,0\n"));
}

TEST_F(BaseRulesTests, ResearchUnlocksItems) {
    EXPECT_EQ(Say("c 33 b,RES_WEA_REB_HUL_GRA_01_02"),
        "s,33,researching,>!/objects.RES_WEA_REB_HUL_GRA_01_02\ni,4,cur,1900\na,33,research,0,15,0\nrf,33,15,0\n");
    EXPECT_EQ(Say("c 33 b,RES_WEA_REB_HUL_GRA_01_02"), "v,33,ad,busy\n");
    const std::string done = Wait(20);
    EXPECT_TRUE(done.find(",1,|,33,rc,RES_WEA_REB_HUL_GRA_01_02\ni,RES_WEA_REB_HUL_GRA_01_02,cur,1\n") != done.npos)
        << done;
    for (const char* line :
        {"i,WEA_REB_HUL_GRA_01_02,cb,1\n", "i,RES_WEA_REB_HUL_GRA_01_02,cb,0\n", "i,RES_WEA_REB_HUL_SPE_01_02,cb,1\n"})
        EXPECT_NE(done.find(line), done.npos) << line << done;
    EXPECT_EQ(Say("c 33 b,RES_WEA_REB_HUL_GRA_01_02"), "v,33,ad,done\n");
}

TEST_F(BaseRulesTests, ShipsCanBeDesignedBuiltAndRefitted) {
    const std::string design = Say("c 32 e,HullA");
    EXPECT_TRUE(
        design.starts_with("t,100,EditHullEquipment\ns,100,_inherits,>/instances.base.70\n"
                           "t,101,WEA_REB_HUL_GRA_01_01\ne,100,LB_01,101\nt,102,EmptyHullComponent\n"))
        << design;
    EXPECT_TRUE(design.ends_with("v,100,eh\n")) << design;
    const int hull = mDefinitions.Find("HullA")->Cost[0].second,
              gun = mDefinitions.Find("WEA_REB_HUL_GRA_01_01")->Cost[0].second;
    EXPECT_NE(design.find("i,100,cost.Ore.cost," + ToText(hull + gun) + "\n"), std::string::npos);
    EXPECT_NE(
        Say("c 100 e,LB_01,EmptyHullComponent").find("i,100,cost.Ore.cost," + ToText(hull) + "\n"), std::string::npos);
    Say("c 100 e,LB_01,WEA_REB_HUL_GRA_01_01");

    const struct {
        std::string_view Order, Reason;
    } ROWS[] = {{"c 100 e,LB_01,ARM_REB_HUL_MET_01", "slot"}, {"c 100 e,XX_01,WEA_REB_HUL_GRA_01_01", "slot"},
        {"c 100 e,LB_01,WEA_REB_HUL_GRA_01_02", "need"}, {"c 32 e,HUL_REB_CRU_MET_01", "need"},
        {"c 32 e,WEA_REB_HUL_GRA_01_01", "type"}, {"c 32 f,70", "gone"}, {"c 70 r", "gone"}};

    for (const auto& row : ROWS)
        EXPECT_NE(Say(row.Order).find(",ad," + std::string(row.Reason) + "\n"), std::string::npos) << row.Order;

    const int before = Has("Ore");
    const std::string begun = Say("c 100 y,0");
    EXPECT_EQ(Has("Ore"), before - hull - gun);
    EXPECT_NE(begun.find(",constructing,>/instances.base."), begun.npos) << begun;
    EXPECT_EQ(Say("c 100 y,0"), "v,100,ad,gone\n") << "it isn't paid twice";
    const int ship = server::NumberIn(mBase->Find(Start::SHIP_FACTORY)->Values, "constructingId");
    const std::string id = ToText(ship);
    EXPECT_NE(Say("c 31 e,60,1," + id).find("ad,busy"), std::string::npos);
    EXPECT_NE(Wait(1000).find(",|,32,cc," + id + "\n"), std::string::npos);
    EXPECT_EQ(mBase->Find(ship)->Slots, std::vector<std::string>{"LB_01"});

    Say("c 32 f," + id);  // adds a plate and removes the gun; only the plate costs something
    const std::string draft = IdOf("RefitHullEquipment");
    Say("c " + draft + " e,AM_01,ARM_REB_HUL_MET_01");
    Say("c " + draft + " e,LB_01,EmptyHullComponent");
    const int paid = Has("Ore");
    Say("c " + draft + " y,0");
    EXPECT_EQ(Has("Ore"), paid - mDefinitions.Find("ARM_REB_HUL_MET_01")->Cost[0].second);
    EXPECT_NE(Say("c 32 c,refitship").find("ac,32,refitship"), std::string::npos);
    EXPECT_EQ(Has("Ore"), paid);
    EXPECT_EQ(mBase->Find(mBase->Find(ship)->Fitted[0])->Type, "WEA_REB_HUL_GRA_01_01")
        << "a refit that is cancelled changes nothing";
    EXPECT_EQ(Say("c " + id + " rd"), "v," + id + ",srd\n");
    Say("c " + id + " r");
    EXPECT_EQ(mBase->Find(ship), nullptr);
    EXPECT_GT(Has("Scrap"), 0);

    server::BaseChange(*mBase, mDefinitions).Set(*mBase->Find(Start::FIRST_FLEET), "state", "deployed");
    for (const std::string_view order : {"c 50 rd", "c 50 r", "c 32 f,50", "c 50 u,x", "c 31 f,60"})
        EXPECT_NE(Say(order).find("ad,out\n"), std::string::npos) << order << " reaches a ship that isn't here";
    ASSERT_TRUE(mBase->Find(Start::FIRST_SHIP));
    server::BaseChange(*mBase, mDefinitions).Set(*mBase->Find(Start::FIRST_FLEET), "state", "ready");

    Say("c 32 f,50");
    const std::string open = ToText(mBase->Find("RefitHullEquipment")->Id);
    Say("c 50 r");
    EXPECT_EQ(Say("c " + open + " e,AM_01,ARM_REB_HUL_MET_01"), "v," + open + ",ad,gone\n")
        << "a design goes with its ship";
}

// A new design begins with the parts of the player's last ship of this kind, otherwise with the best parts. The player
// must be able to pay for all of them.
TEST_F(BaseRulesTests, NewDesignsBeginWithAffordableParts) {
    const auto begin = [&](std::string_view hull) {
        Say("c 32 e," + std::string(hull));
        const server::BaseObject& draft = *mBase->Find("EditHullEquipment");
        std::string parts;
        for (int part : draft.Fitted) {
            const std::string& type = mBase->Find(part)->Type;
            (parts += parts.empty() ? "" : " ") += type == "EmptyHullComponent" ? "-" : type;
        }
        return std::pair(ToText(draft.Id), parts);
    };
    const std::string pike = "HUL_REB_LBR_MET_01";
    const auto [draft, best] = begin(pike);
    EXPECT_EQ(best, "WEA_REB_HUL_GRA_01_01 WEA_REB_HUL_GRA_01_01 ARM_REB_HUL_MET_01 -");
    Say("c " + draft + " e,LB_01,WEA_REB_HUL_SPE_01_01");
    Say("c " + draft + " e,LB_02,EmptyHullComponent");
    ASSERT_EQ(Say("c " + draft + " y,0").find(",ad,"), std::string::npos);
    EXPECT_EQ(begin(pike).second, "WEA_REB_HUL_SPE_01_01 - ARM_REB_HUL_MET_01 -");
    server::BaseChange(*mBase, mDefinitions).SetAmountOf("RES_WEA_REB_HUL_GRA_01_02", "cur", 1);
    mBase->Find("Rads")->Values[0].second = 30;
    EXPECT_EQ(begin("HUL_REB_COR_MET_01").second, "WEA_REB_HUL_GRA_01_02 WEA_REB_HUL_GRA_01_01 ARM_REB_HUL_MET_01 -")
        << "there is radium for one of the better guns";
    mBase->Find("Ore")->Values[0].second = 0;
    EXPECT_EQ(begin(pike).second, "WEA_REB_HUL_SPE_01_01 - - -");
}

TEST_F(BaseRulesTests, ShipsBelongToOneFleetAtATime) {
    EXPECT_TRUE(Say("c 31 e,60,1,51").starts_with("e,61,0,12\ni,61,mass,0\n"));
    EXPECT_EQ(mBase->Find(Start::FIRST_FLEET)->Fitted, (std::vector{50, 51, 53, 12, 12, 12}));
    EXPECT_EQ(Say("c 31 e,60,1,999"), "v,31,ad,gone\ne,60,1,51\n") << "the client takes its move back";
    EXPECT_NE(Say("c 31 e,60,0,12").find("e,60,0,12\n"), std::string::npos);
    EXPECT_EQ(Say("c 31 f,60,0"), "v,31,ad,whole\n");
    mBase->Find(Start::SECOND_SHIP)->Values[0].second = 0.5f;
    EXPECT_NE(Say("c 31 f,60,0").find("s,60,state,repairing\n"), std::string::npos);
    EXPECT_EQ(Say("c 31 e,60,1,12"), "v,31,ad,out\ne,60,1,51\n");
    EXPECT_NE(Wait(100).find("f,51,health,1\n"), std::string::npos);
    EXPECT_EQ(Say("c 60 v,name,Red_wing"), "s,60,name,Red wing\n");
    EXPECT_EQ(Say("c 60 v,name,a_name_that_is_too_long"), "v,60,ad,name\n");
    EXPECT_EQ(Say("qn Ab"), "v,-1,qn,Ab,0\n");
    EXPECT_EQ(Say("qn a,1"), "v,-1,qn,a,0\n");
    EXPECT_EQ(Say("qn Red_one"), "v,-1,qn,Red_one,1\n");
    for (const std::string_view seen : {"Zoë", "علی‌رضا", "❤️❤️❤️"})
        EXPECT_EQ(Say("qn " + std::string(seen)), "v,-1,qn," + std::string(seen) + ",1\n");
    for (const std::string_view hidden :
        {"\u3164", "\u2800", "\u115F", "\u180E", "\u061C", "\u2003", "\U000E0041", "\u200D"}) {
        const std::string name = std::string(hidden) + std::string(hidden) + std::string(hidden);
        EXPECT_EQ(Say("qn " + name), "v,-1,qn," + name + ",0\n");
    }
    EXPECT_EQ(Say("cn ____"), "v,0,ad,name\n");
    for (const char* hidden : {"Red\x01one", "Red\u202Eone", "Red\u200Bone"})
        EXPECT_EQ(Say(std::string("cn ") + hidden), "v,0,ad,name\n") << "looks like another name";
    EXPECT_EQ(Say("cn Red_one"), "s,3,name,Red one\n");
}

// Plays by the missions, with what the mines produce. At each moment, there must be something to do that can soon be
// finished.
TEST_F(BaseRulesTests, FirstHalfHourAlwaysHasAMissionToFinishSoon) {
    const auto state = [&](const server::Mission& mission) {
        return server::TextIn(mBase->Find("Missions")->Values, mission.Id + ".state");
    };
    Begin();
    std::string story;
    int done = 0, namesWanted = 0, last = 0;
    for (int seconds = 0; seconds < 1800; seconds += 5) {
        namesWanted += Wait(5).find("rnc\n") != std::string::npos;
        Say("c 34 ba");
        int open = 0;
        for (const server::Mission& mission : mDefinitions.Missions()) {
            if (state(mission) == "complete") {
                Say("c 17 cl," + mission.Id + ",0");
                EXPECT_EQ(Say("c 17 cl," + mission.Id + ",0"), "v,17,ad,over\n") << "a reward comes once";
                story += ToText(seconds / 60) + " min: " + mission.Type + ", ore " + ToText(Has("Ore")) + "\n";
                ++done;
                EXPECT_LE(seconds - last, done > 1 ? 900 : 60) << "too long without a result\n" << story;
                last = seconds;
            } else if (state(mission) == "visible")
                ++open,
                    AttemptToHave(mission.Type, *mBase, mDefinitions, [&](std::string_view line) { return Say(line); });
        }
        EXPECT_GT(open, 0) << story;
    }
    EXPECT_GE(done, 20) << story;
    EXPECT_EQ(namesWanted, 1) << "who puts it off is asked another day";
    EXPECT_GE(server::NumberIn(mBase->Find("PlayerInfo")->Values, "playerLevel"), 3);
}

TEST_F(BaseRulesTests, MissionsAcceptGunsThatAreAsGoodOrBetter) {
    const auto missions = [&]() -> server::BaseObject& { return *mBase->Find("Missions"); };
    const struct {
        const char *Mission, *Gun;
        int Counts;
    } ROWS[] = {
        {"MIS_CON_DEF_05", "WEA_REB_MOD_GRP_01_02", 1},  // the mission asks for flak
        {"MIS_CON_DEF_05", "WEA_REB_MOD_PYR_01_01", 1},  // rockets are better than flak, so they count, too
        {"MIS_CON_DEF_05", "WEA_REB_HUL_GRA_01_01", 0},  // this gun is for ships, so it doesn't count
        {"MIS_CON_DEF_10", "WEA_REB_MOD_PYR_01_01", 1},  // the mission asks for the third kind of flak
        {"MIS_CON_DEF_10", "WEA_REB_MOD_GRP_01_02", 0},
    };
    for (const auto& row : ROWS) {
        server::BaseChange(*mBase, mDefinitions).Set(missions(), std::string(row.Mission) + ".state", "visible");
        mBase->Objects.push_back({.Id = 901, .Type = row.Gun});
        Say("c 34 b");
        EXPECT_EQ(server::NumberIn(missions().Values, std::string(row.Mission) + ".progress"), row.Counts)
            << row.Mission << " " << row.Gun;
        mBase->Objects.pop_back();
    }
}

// What a client knows that only receives the changes.
struct Mirror {
    explicit Mirror(const server::Definitions& definitions) : Known(definitions) {}

    void Hear(std::string_view lines) {
        for (std::string_view line : Split(lines, '\n')) {
            auto words = Split(line, ',');
            if (words[0] == "vp") words.erase(words.begin(), std::ranges::find(words, "|")), words[0] = "v";
            if (words.size() < 3) continue;
            const std::string id(words[1]);
            if (words[0] == "t" || words[0] == "n") Values[id + " type"] = words[2];
            else if (words[0] == "p") Values[id + " at"] = line;
            else if (words[0] == "v" && words[2] == "uc") Values[id + " type"] = Known.Find(words[3])->UpgradesTo;
            else if (words[0] != "v" && words[0] != "a" && words[0] != "aa" && words[0] != "ac" && words[0] != "mid"
                && words.size() > 3)
                Values[id + " " + std::string(words[2])] = line;
        }
    }

    const server::Definitions& Known;
    std::map<std::string, std::string> Values;
};

TEST_F(BaseRulesTests, ClientsMatchTheServerAfterRandomOrders) {
    Random random(5);
    for (const auto& [name, type] : mDefinitions.Types())
        if (type.IsStack() || type.Tag == "TimeToken") Give(name, 20);
    mBase->NextId = 99'900;  // new objects soon reach the ids of the first ships' parts, which must be skipped
    Mirror client(mDefinitions);
    client.Hear(World());
    std::vector<std::string> types;
    for (const auto& [name, type] : mDefinitions.Types()) types.push_back(name);
    std::map<std::string, int> accepted;
    const auto pick = [&](const auto& list) {
        return *std::next(list.begin(), random.Range(0, static_cast<int>(list.size())));
    };
    for (int i = 0; i < 10000; ++i) {
        if (random.Range(0, 9) == 0) client.Hear(Wait(random.Range(1, 300)));
        const std::string id = ToText(pick(mBase->Objects).Id), other = ToText(pick(mBase->Objects).Id),
                          type = pick(types);
        const std::string x = ToText(random.Range(-1, 21)), y = ToText(random.Range(-1, 21));
        const std::vector<std::string> orders{"n " + type, "n " + type + " 1", "c " + id + " m," + x + "," + y + ",0",
            "c " + id + " u", "c " + id + " u,1", "c " + id + " r", "c 34 ba", "c 33 b," + type, "c 32 e," + type,
            "c 32 f," + id, "c " + id + " e,LB_01," + type, "c " + id + " e,AM_01," + type, "c " + id + " y,0",
            "c " + id + " y,1", "c " + id + " c,build", "c 32 c,conship", "c 32 c,refitship", "c 32 a,conship",
            "c 33 c,research", "c 31 e,60," + ToText(random.Range(0, 7)) + "," + id, "c 31 e,61,2," + other,
            "c " + id + " c", "c " + id + " e", "c " + id + " e,HI_01," + type, "c " + id + " crf," + type + ",1",
            "c " + id + " t,upgrade," + other, "c " + id + " u," + other, "c " + id + " o", "c " + id + " cla",
            "cab " + id + "," + other, "cmb 2 " + id, "c " + id + " r,2", "c " + id + " st," + type + ",Ore,1",
            "c 60 fn," + type, "c " + id + " af,60", "bp " + type, "dp " + type, "c " + id + " pr", "nr " + type,
            "c 33 prr," + type, "c 21 y,0", "c 21 c",
            "c 17 cl," + mDefinitions.Missions()[static_cast<size_t>(random.Range(0, 25))].Id};
        const std::string order = pick(orders), said = Say(order);
        client.Hear(said);
        if (said.find(",ad,") == said.npos) ++accepted[order.substr(order.rfind(' ') + 1, 1)];
        std::map<int, int> fleets;
        std::set<int> ids;
        for (const server::BaseObject& object : mBase->Objects) {
            ASSERT_TRUE(ids.insert(object.Id).second) << order << " made a second " << object.Id;
            for (int ship : object.Fitted) {
                ASSERT_TRUE(object.Type != "Fleet" || ship == Start::EMPTY_HULL || ++fleets[ship] == 1) << order;
            }
            for (int part : object.Fitted) {
                ASSERT_TRUE(mBase->Find(part)) << order << " left a hole in " << object.Id;
            }
            ASSERT_GE(server::NumberIn(object.Values, "cur"), 0) << order;
            ASSERT_GE(server::NumberIn(object.Values, "count"), 0) << order;
        }
    }
    EXPECT_GE(accepted.size(), 8u) << "or it has tried nothing";
    Mirror fresh(mDefinitions);
    fresh.Hear(World());
    for (const auto& [key, value] : fresh.Values) EXPECT_EQ(client.Values[key], value) << key;
}

TEST(LocalServerUpgrade, ContinuesWhileTheServerIsDown) {
    const std::string folder = testing::TempDir() + "qd-server-upgrade-" + std::to_string(getpid());
    std::filesystem::remove_all(folder);
    Clock::Manual clock;
    std::string problem, code;
    for (const auto& [seconds, order, answer] : {std::tuple{0, "c 30 u", "a,30,upgrade,0,50,0"},
             {25, "", "a,30,upgrade,0.5,50,0"}, {25, "", "t,30,MOD_REB_POP_02"}}) {
        clock.Advance(seconds);
        const auto server = server::LocalServer::Open({.Folder = folder}, problem);
        ASSERT_TRUE(server) << problem;
        server->Change([](server::ServerOptions&, server::World& world) { BeginAsVeteran(world.Starter()); });
        {
            GatewayClient client(*server);
            code = client.SignIn("guestid", code.empty() ? "" : code.substr(code.find('|') + 1));
            client.SendLine("c 1000");
            client.SendLine("vb 1");
            if (*order) client.SendLine(order);
            EXPECT_NE(client.WaitFor(answer), "") << answer << server->GetTranscript().Text();
            client.SendLine("rfe");
            const bool hasNews = client.WaitFor("vx\n").find(",1,|,30,uc,MOD_REB_POP_01\n") != std::string::npos;
            EXPECT_EQ(hasNews, std::string_view(answer).starts_with("t,")) << "the player hears of it once, and late";
        }
        server->Close();
    }
    SetRootCertificates({});
}

}  // namespace qd
