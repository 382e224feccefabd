#include "LocalServer/Base/RaidsAndLoot.h"
#include "Tests/LocalServer/BaseRulesTest.h"

namespace qd {
namespace {

// Tests items and parts. The tables in `ItemOrders.cpp` and `ShipOrders.cpp` list the orders. `Start` has the ids.
struct LocalItems : BaseRulesTests {
    // Builds a module where there is room, and waits until it is finished.
    std::string Build(const std::string& type) {
        if (mBase->Find("MOD_REB_POP_01")) GiveSecondBridge(*mBase), mRules.Show(*mPlayer);
        Say("n " + type);
        const std::string id = IdOf(type);
        for (int cell = 0; cell < 400 && mBase->Find(std::stoi(id))->IsToPlace; ++cell)
            Say("c " + id + " m," + ToText(cell % 20) + "," + ToText(cell / 20) + ",0");
        Wait(3600);
        return id;
    }
};

}  // namespace

TEST_F(LocalItems, TheWorkshopMakesItemsFromScrap) {
    const std::string shop = Build("MOD_REB_WOR_01");
    const std::string order = "c " + shop + " crf,RECIPE_TOK_FRAME,0";
    EXPECT_EQ(Say(order), "v," + shop + ",ad,res\n");
    Give("Scrap", 40);
    const int ore = Has("Ore");
    EXPECT_NE(Say(order).find("s," + shop + ",craftingRecipe,RECIPE_TOK_FRAME\n"), std::string::npos);
    EXPECT_EQ(Has("Scrap"), 25);
    EXPECT_EQ(Say(order), "v," + shop + ",ad,busy\n");
    Say("c " + shop + " c,craft");
    EXPECT_EQ(Has("Scrap"), 40);
    EXPECT_EQ(Has("Ore"), ore) << "all comes back";
    Say(order);
    EXPECT_NE(Wait(30).find(",count,1\n"), std::string::npos);
    EXPECT_EQ(Has("PAR_FRAME"), 1);
    EXPECT_EQ(Say("c " + shop + " crf,RECIPE_TOK_HUL_REB_LBR_MET_02,0"), "v," + shop + ",ad,need\n");
    EXPECT_EQ(Say("c " + shop + " st,PAR_FRAME,Rads,2"), "v," + shop + ",ad,gone\n");
    const int rads = Has("Rads");
    Say("c " + shop + " st,PAR_FRAME,Rads,1");
    EXPECT_EQ(Has("Rads"), rads + 20);
    EXPECT_EQ(mBase->Find("PAR_FRAME"), nullptr) << "an empty stack goes";
}

TEST_F(LocalItems, MissionsForTheWorkshopCountOnlyCraftedItems) {
    const std::string shop = Build("MOD_REB_WOR_01");
    Give("PAR_FRAME", 2);
    Give("Scrap", 15);
    server::BaseChange(*mBase, mDefinitions).Set(*mBase->Find("Missions"), "MIS_CON_WOR_01.state", "claim");
    const auto state = [&] { return server::TextIn(mBase->Find("Missions")->Values, "MIS_CON_WOR_02.state"); };
    Say("c " + shop + " crf,RECIPE_TOK_FRAME,0");
    EXPECT_EQ(state(), "visible");
    Wait(30);
    EXPECT_EQ(state(), "complete");
}

// A part that can be used again is in one place at a time. When its ship is gone, it must be free again.
TEST_F(LocalItems, ReusablePartsAreFreeWhenTheirShipIsGone) {
    const std::string part = "ARM_REB_HUL_OLD_01";
    Give(part, 1);
    const std::string id = IdOf(part);
    const auto refit = [&](const std::string& ship) {
        Say("c 32 f," + ship);
        return IdOf("RefitHullEquipment");
    };
    const std::string draft = refit("57");
    EXPECT_NE(Say("c " + draft + " e,AM_01," + part).find("e," + draft + ",AM_01," + id + "\n"), std::string::npos);
    EXPECT_EQ(Has(part), 1) << "it's only a design";
    Say("c " + draft + " e,LB_02,WEA_REB_HUL_GRA_01_01");
    EXPECT_NE(Say("c " + draft + " y,0").find("v,32,pcu," + id + "\n"), std::string::npos);
    EXPECT_EQ(Has(part), 0) << "it is promised";
    EXPECT_NE(World().find("v,32,pcu," + id + "\n"), std::string::npos) << "also for a client that comes later";
    Wait(3600);
    EXPECT_EQ(Has(part), 0);
    const std::string other = refit("51");
    EXPECT_EQ(Say("c " + other + " e,AM_01," + part), "v," + other + ",ad,gone\n");
    const std::string same = refit("57");
    EXPECT_EQ(Say("c " + same + " e,AM_01," + part).find(",ad,"), std::string::npos) << "a ship keeps its own";
    Say("c 57 r");
    EXPECT_EQ(Has(part), 1);
    const std::string shop = Build("MOD_REB_WOR_01");
    const int rads = Has("Rads");
    Say("c " + shop + " sri," + part + ",Rads,1");
    EXPECT_EQ(Has("Rads"), rads + 200);
    EXPECT_FALSE(mBase->Find(part));
}

// A spare part can be fitted without research. Further parts of this kind must be made, and need the research.
TEST_F(LocalItems, SparePartsCanBeFittedWithoutResearch) {
    server::BaseChange base(*mBase, mDefinitions);
    for (const std::string& need : mDefinitions.Find("HUL_IVR_BAT_MET_01")->Needs) base.ChangeAmountOf(need, 1);
    for (const char* resource : {"Ore", "Rads", "Zyn"}) mBase->Find(resource)->Values[0].second = 100'000;
    const std::string spare = "TOK_SHI_REB_HUL_SPE_01_01";
    Give(spare, 1);
    Say("c 32 e,HUL_IVR_BAT_MET_01");

    const struct {
        const char* Name;
        const char* Order;
        int Spares;
        bool IsTaken;
    } ROWS[] = {
        {"the spare one", "e,HI_02,SHI_REB_HUL_SPE_01_01", 1, true},
        {"another one", "e,HI_01,SHI_REB_HUL_SPE_01_01", 1, false},
        {"is taken out", "e,HI_02,EmptyHullComponent", 1, true},
        {"and moves", "e,HI_01,SHI_REB_HUL_SPE_01_01", 1, true},
        {"has gone meanwhile", "y,0", 0, false},
        {"is there again", "y,0", 1, true},
    };

    for (const auto& row : ROWS) {
        base.Give({{spare, row.Spares - Has(spare)}});
        const std::string said = Say("c " + IdOf("EditHullEquipment") + " " + row.Order);
        EXPECT_EQ(said.find(",ad,need\n") == said.npos, row.IsTaken) << row.Name << ": " << said;
        EXPECT_EQ(said.find(",ad,") == said.npos, row.IsTaken) << row.Name << ": " << said;
    }
    EXPECT_EQ(Has(spare), 0);
}

// The contents of a box are decided only once, and the player gets them only once.
TEST_F(LocalItems, BoxesGiveTheShownItemsOnce) {
    Give("BOX_MISS_01", 5);
    const std::string box = IdOf("BOX_MISS_01");
    const std::string opened = Say("c " + box + " o");
    ASSERT_TRUE(opened.starts_with("v," + box + ",mo,")) << opened;
    EXPECT_EQ(Say("c " + box + " o"), opened);
    const int ore = server::NumberIn(mBase->Find("Ore")->Values, "max");
    mBase->Find("Ore")->Values[0].second = ore;
    Say("c " + box + " cla");
    EXPECT_GT(Has("Ore"), ore) << "though the storage is full";
    EXPECT_EQ(Has("BOX_MISS_01"), 4);
    EXPECT_EQ(Say("c " + box + " cla"), "v," + box + ",ad,over\n");
    EXPECT_NE(Say("cmb 3 " + box).find("cmb,3,"), std::string::npos);
    EXPECT_NE(Say("cab " + box + ",999").find("cab," + box + ",1,"), std::string::npos);
    EXPECT_EQ(mBase->Find("BOX_MISS_01"), nullptr);
    EXPECT_EQ(Say("cab " + box).find("cab,,1,"), 0u);
    EXPECT_TRUE(Say("my BOX_MISS_01").starts_with("v,-1,my,BOX_MISS_01,1,Ore:80:160:0,Scrap:10:25:1;"));
    EXPECT_EQ(Say("my Ore"), "v,-1,my,Ore,0,,\n");
    EXPECT_NE(Say("my BOX_CRAFT_02").find("BLU_FRM_WEDGE"), std::string::npos);
    Give("BLU_FRM_WEDGE", 3);
    EXPECT_EQ(Say("my BOX_CRAFT_02").find("BLU_FRM_WEDGE"), std::string::npos) << "it is whole, so none comes";
    const std::string pod = "BLU_WEA_REB_HUL_PYR_20_01";
    Give(pod, mDefinitions.Find(pod)->Pieces - 1);
    const server::BoxItem three[] = {{.Type = pod, .Least = 3, .Most = 3}};
    EXPECT_EQ(
        server::Roll(server::BaseChange(*mBase, mDefinitions), three, Random::Shared()), (server::Amounts{{pod, 1}}))
        << "it lacks no more";
}

TEST_F(LocalItems, TimeTokensShortenOnlyTheirKindOfWork) {
    Say("c 33 b,RES_WEA_REB_HUL_GRA_01_02");
    EXPECT_EQ(Say("c 33 t,research,83"), "v,33,ad,type\n");
    Say("c 30 u");
    const std::string said = Say("c 30 t,upgrade,83");
    EXPECT_NE(said.find("v,83,d\n"), said.npos) << said;
    EXPECT_NE(said.find("aa,30,upgrade,0\nvp,"), said.npos) << said;
    EXPECT_EQ(Say("c 30 t,upgrade,83"), "v,30,ad,gone\n");
}

TEST_F(LocalItems, EveryTimeTokenHasWorkOfItsLength) {
    std::map<std::string, double> longest;
    for (const auto& [name, type] : mDefinitions.Types()) {
        const std::string builds = type.Level == 1 ? "build" : "upgrade";
        for (const auto& [work, isIt] : {std::pair(std::string("research"), type.Tag == "Tech"),
                 {"conship", type.Tag == "Hull"}, {builds, type.IsModule()}})
            if (isIt) longest[work] = std::max(longest[work], type.Seconds);
    }
    for (const auto& [name, type] : mDefinitions.Types())
        EXPECT_TRUE(type.Tag != "TimeToken" || longest[type.Queue] >= type.Reduction) << name;
}

TEST_F(LocalItems, MissingResourcesCanBeBought) {
    mBase->Find("Ore")->Values[0].second = 100;
    const int coins = Has("Coins");
    EXPECT_EQ(
        Say("c 30 pr"), "i,21,resCost,23\ni,21,totalRes,450\ns,21,purchaserType,>!/objects.MOD_REB_POP_01\nv,21,bps\n");
    EXPECT_EQ(Has("Coins"), coins);
    Say("c 21 c");
    EXPECT_EQ(Say("c 21 y,0"), "v,21,ad,over\n") << "it was declined";
    Say("c 30 pr");
    EXPECT_NE(Say("c 21 y,0").find("a,30,upgrade,0,"), std::string::npos);
    EXPECT_EQ(Has("Coins"), coins - 23);
    EXPECT_EQ(Has("Ore"), 0);
    EXPECT_EQ(Say("c 21 y,0"), "v,21,ad,over\n");

    Say("c 33 prr,RES_WEA_REB_HUL_GRA_01_02");
    mBase->Find("Coins")->Values[0].second = 0;
    EXPECT_EQ(Say("c 21 y,0"), "v,21,ad,res\n");
    EXPECT_EQ(Has("Ore"), 0);
    Give("Ore", 1000);
    EXPECT_NE(Say("c 33 prr,RES_WEA_REB_HUL_GRA_01_02").find("a,33,research,0,"), std::string::npos)
        << "nothing is missing any more";
}

TEST_F(LocalItems, MinesProduceMoreBesideAsteroids) {
    mBase->PowerDistance = 20;  // so that the mine has power everywhere
    const int rate = mDefinitions.Find("OreMineA")->Rate, ore = Has("Ore");
    Wait(60);
    EXPECT_NE(Say("c 34 m,16,8,0").find(",ad,place\n"), std::string::npos) << "an asteroid lies there";
    EXPECT_NE(Say("c 34 m,15,8,0").find("p,34,15,8\n"), std::string::npos);
    Wait(60);
    Say("c 34 b");
    EXPECT_EQ(Has("Ore"), ore + rate / 60 + rate / 60 * 5 / 4) << "what it had dug stays";
    EXPECT_TRUE(Say("c 40 r").starts_with("a,40,dispose,1,0,0\n"));
    Wait(60);
    Say("c 34 b");
    EXPECT_EQ(Has("Ore"), ore + rate / 60 * 2 + rate / 60 * 5 / 4);
}

TEST_F(LocalItems, AsteroidsAreUsedUpAndReappear) {
    mBase->PowerDistance = 20;  // so that the mine has power everywhere
    const int rate = mDefinitions.Find("OreMineA")->Rate;
    World();  // from now on, the server only sends changes
    mBase->Find("Ore")->Values[0].second = 0;
    EXPECT_NE(Say("c 34 m,15,8,0").find("a,40,update,0,21600,0\n"), std::string::npos);
    EXPECT_NE(Wait(21600).find("a,40,update,1,-1,0\n"), std::string::npos);
    EXPECT_NE(World().find("a,40,update,1,-1,0\n"), std::string::npos) << "also for a client that comes later";
    Say("c 34 b");
    int ore = Has("Ore");
    Wait(60);
    Say("c 34 b");
    EXPECT_EQ(Has("Ore"), ore + rate / 60) << "the mine goes on without it";
    Wait(1680);
    Say("c 34 b");
    ore = Has("Ore");
    EXPECT_NE(Wait(60).find("a,40,update,0,0,0\n"), std::string::npos);
    Say("c 34 b");
    EXPECT_EQ(Has("Ore"), ore + rate / 60) << "it helps from now on, not from before";
    EXPECT_NE(Say("c 34 m,14,15,0").find("a,40,update,0,0,0\n"), std::string::npos) << "nobody works there any more";
}

TEST_F(LocalItems, AsteroidsReappearWhileTheServerIsDown) {
    mBase->PowerDistance = 20;  // so that the mine has power everywhere
    const int rate = mDefinitions.Find("OreMineA")->Rate;
    Say("c 34 m,15,8,0");
    Wait(21600);
    Wait(1740);
    mBase->Find("Ore")->Values[0].second = 0;
    Say("c 34 b");
    const int ore = Has("Ore");
    Wait(60 + 600);
    Say("c 34 b");
    EXPECT_EQ(Has("Ore"), ore + rate / 60 + rate / 60 * 10 * 5 / 4);
    Wait(8 * 3600);
    EXPECT_EQ(mBase->Find(40)->Work.Tag, server::Activity::MINED) << "it was used up in the middle of the night";
}

TEST_F(LocalItems, BuildingsPassOnPowerFromTheBridge) {
    EXPECT_EQ(Say("c 33 m,16,5,0").find("powered"), std::string::npos) << "nothing has changed";
    EXPECT_NE(Say("c 34 m,15,15,0").find("i,34,powered,0\n"), std::string::npos) << "too far away";
    const auto held = [this] {
        return server::BaseChange(*mBase, mDefinitions).MineContent(*mBase->Find(Start::ORE_MINE));
    };
    const int before = held();
    Wait(60);
    EXPECT_EQ(held(), before) << "it stands still";
    EXPECT_NE(Say("c 33 m,15,12,0").find("i,33,powered,0\n"), std::string::npos) << "its neighbour has none, either";
    const std::string lines = Say("c 31 m,14,8,0");
    EXPECT_NE(lines.find("i,33,powered,1\n"), std::string::npos) << "a chain of buildings: " << lines;
    EXPECT_NE(lines.find("i,34,powered,1\n"), std::string::npos) << lines;
    Wait(60);
    EXPECT_GT(held(), before);
}

TEST_F(LocalItems, BuildingsBringTheMissionOfTheirUpgrade) {
    EXPECT_EQ(Say("c 30 tm"), "i,17,MIS_CON_UPG_01.progress,0\ns,17,MIS_CON_UPG_01.state,visible\n");
    EXPECT_EQ(Say("c 30 tm"), "v,30,ad,type\n");
}

TEST_F(LocalItems, PartsCanBeFittedIntoBuildings) {
    const std::string edit = Say("c 30 e");
    ASSERT_TRUE(edit.starts_with(
        "t,100,EditModuleEquipment\ns,100,_inherits,>/instances.base.30\nt,101,EmptyModuleComponent\ne,100,HI_01,101\n"))
        << edit;
    EXPECT_TRUE(edit.ends_with("v,100,e\nv,100,end\n")) << edit;
    EXPECT_EQ(Say("c 100 e,HI_01,WEA_REB_MOD_GRA_01_01"), "v,100,ad,slot\n");
    Say("c 100 e,HI_01,SHI_REB_MOD_SPE_01_01");
    const int ore = Has("Ore");
    EXPECT_NE(Say("c 100 y,0").find("a,30,concomp,0,48,0\n"), std::string::npos);
    EXPECT_EQ(Has("Ore"), ore - 160);
    EXPECT_EQ(Say("c 30 e"), "v,30,ad,busy\n");
    const std::string done = Wait(48);
    EXPECT_NE(done.find("e,30,HI_01,"), std::string::npos);
    EXPECT_NE(done.find(",ec,MOD_REB_POP_01"), std::string::npos) << "the player hears of it: " << done;
    EXPECT_EQ(Say("c 30 u").find(",ad,"), std::string::npos) << "it can be upgraded with what is in it";
}

TEST_F(LocalItems, RecyclingABuildingRemovesItsDraftAndParts) {
    Say("c 33 e");
    const std::string draft = IdOf("EditModuleEquipment");
    const size_t objects = mBase->Objects.size();
    ASSERT_EQ(Say("c 33 r").find(",ad,"), std::string::npos);
    EXPECT_LT(mBase->Objects.size(), objects);
    EXPECT_EQ(Say("c " + draft + " y,0"), "v," + draft + ",ad,gone\n");
}

TEST_F(LocalItems, LensesStrengthenOnlyBeams) {
    server::BaseChange(*mBase, mDefinitions).SetAmountOf("RES_TAC_REB_HUL_LEN_01", "cur", 1);
    Say("c 32 e,HUL_REB_LBR_MET_01");
    const std::string draft = IdOf("EditHullEquipment");
    const auto fit = [&](const std::string& slotAndPart) { return Say("c " + draft + " e," + slotAndPart); };
    fit("LB_01,WEA_REB_HUL_GRA_01_01");
    fit("LB_02,EmptyHullComponent");
    EXPECT_NE(fit("SP_01,TAC_REB_HUL_LEN_01").find("i," + draft + ",dps,20\n"), std::string::npos);
    EXPECT_NE(fit("LB_02,WEA_REB_HUL_SPE_01_01").find("i," + draft + ",dps,42\n"), std::string::npos)
        << "20 + 18 and a fifth";
}

TEST_F(LocalItems, RefitKitsGiveAHullItsNextVersion) {
    Give("TOK_HUL_REB_LBR_MET_02", 1);
    const std::string kit = IdOf("TOK_HUL_REB_LBR_MET_02");
    EXPECT_EQ(Say("c 50 u," + kit), "v,50,ad,type\n") << "it is another hull's";
    Say("c 32 e,HUL_REB_LBR_MET_01");
    const std::string draft = IdOf("EditHullEquipment");
    Say("c " + draft + " e,LB_01,WEA_REB_HUL_GRA_01_01");
    Say("c " + draft + " y,0");
    Wait(1000);
    const auto ship = std::ranges::find_if(mBase->Objects, [](const server::BaseObject& object) {
        return object.Type == "HUL_REB_LBR_MET_01" && object.Id >= 100 && !object.Slots.empty();
    });
    ASSERT_NE(ship, mBase->Objects.end());
    const std::string id = ToText(ship->Id);
    const std::vector<std::string> slots = ship->Slots;
    Say("c 31 e,60,1," + id);
    ship->Values.emplace_back("xp", Value(int64_t{130}));
    const std::string said = Say("c " + id + " u," + kit);
    EXPECT_NE(said.find(",u," + id + "\n"), said.npos) << said;
    const server::BaseObject* next = mBase->Find("HUL_REB_LBR_MET_02");
    ASSERT_TRUE(next);
    EXPECT_EQ(next->Slots, slots);
    EXPECT_EQ(server::NumberIn(next->Values, "xp"), 130);
    EXPECT_EQ(mBase->Find(Start::FIRST_FLEET)->Fitted[1], next->Id);
    EXPECT_EQ(mBase->Find(std::stoi(id)), nullptr);
    EXPECT_EQ(Has("TOK_HUL_REB_LBR_MET_02"), 0);
}

TEST_F(LocalItems, FleetsCanGetACommanderAndAFormation) {
    EXPECT_EQ(Say("c 81 af,60"), "i,81,fleetid,60\ni,60,commanderid,81\n");
    EXPECT_EQ(Say("c 81 af,61"), "i,60,commanderid,0\ni,81,fleetid,61\ni,61,commanderid,81\n");
    EXPECT_EQ(Say("c 81 af,0"), "i,61,commanderid,0\ni,81,fleetid,0\n");
    Give("BLU_FRM_WEDGE", 1);
    const int coins = Has("Coins");
    EXPECT_NE(Say("bp BLU_FRM_WEDGE").find(",bpc,BLU_FRM_WEDGE\n"), std::string::npos);
    EXPECT_EQ(Has("Coins"), coins - 10);
    EXPECT_NE(Say("c 60 fn,FRM_WEDGE").find("s,60,formation," + IdOf("FRM_WEDGE") + "\n"), std::string::npos);
    EXPECT_EQ(Say("c 60 fn,FRM_LINE"), "s,60,formation,80\n");
}

}  // namespace qd
