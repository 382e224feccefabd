#include "Game/UIControllers/BattleResults/BattleReport.h"
#include "Tests/Support/DialogStage.h"
#include "Tests/Support/UnreadableTexts.h"

namespace qd {

static std::string Texts() {
    std::string texts = "\n";
    for (const Label* label : InterfaceRoot::All().front()->Object().GetAllInSubtree<Label>())
        texts += label->Text() + "\n";
    return texts;
}

static int CountOf(std::string_view name) {
    int count = 0;
    InterfaceRoot::All().front()->Object().VisitSubtree(
        Inactive::SKIP, [&](SceneObject& object) { return count += object.Name() == name, false; });
    return count;
}

// Shows a battle of two players against two others. One of them has more ships than fit.
TEST(BattleReport, ShowsAllPlayersAndTheirShips) {
    DialogStage stage(1280, 800);
    Config::Inst().SetPlayerId("1001");
    std::string swarm;
    for (int i = 0; i < 9; ++i)
        swarm += std::string(i ? "," : "") + R"({"i":"HullA","h":)" + (i < 4 ? "0" : "80") + "}";
    const auto report = BattleResultDescr::LoadFromJSON(R"({"v":8,"r":"7","players":[
        {"id":1001,"playerName":"Ann","outcome":1,"isAtt":1,"side":1,"stars":[1,2],"scoreDelta":12,"damageReceived":300,
         "ships":[{"i":"HUL_REB_CRU_MET_01","h":100}],"res":[{"i":"Ore","h":70}]},
        {"id":1002,"playerName":"Ilse","outcome":1,"isAtt":1,"side":1,"ships":[{"i":"HullA","h":50},{"i":"HullA","h":0}]},
        {"id":1,"playerName":"Swarm","side":2,"templateId":"FLT_06","damageReceived":1200,"ships":[)"
            + swarm + R"(]},
        {"id":2,"playerName":"Guards","side":2,"ships":[{"i":"HullA","h":0}]}]})",
        "5");
    ASSERT_TRUE(report);
    stage.Open(New<KnownBattleReportInitData>(report, std::vector<BattleLootItem>{{"Scrap", 3, false}}));
    const std::string seen = Texts();
    for (const std::string_view text :
        {"Ann", "Ilse", "Swarm", "Guards", "1,200", "300", "+4", "Watch replay", "Ore", "70", "Medals", "12"})
        EXPECT_NE(seen.find("\n" + std::string(text) + "\n"), std::string::npos) << text << " isn't shown in " << seen;
    EXPECT_EQ(CountOf("ReportShip(Clone)"), 1 + 6);
    EXPECT_EQ(CountOf("ReportPrize(Clone)"), 3);
    stage.SavePicture("battle-report-four");
    stage.Press("Ilse");
    EXPECT_EQ(CountOf("ReportShip(Clone)"), 2 + 6);
    stage.Press("Guards");
    EXPECT_EQ(CountOf("ReportShip(Clone)"), 2 + 1);
    stage.Press("Guards");  // these aren't a player, so no profile opens
    stage.Press("Done");
    EXPECT_FALSE(Context::Root().Exists("dialog.battleResult"));
    Config::Inst().SetPlayerId("1000");
}

TEST(BattleReport, NamesAllPlayersOfALargeBattle) {
    DialogStage stage(1024, 768);
    Config::Inst().SetPlayerId("1001");
    std::string players;
    for (int i = 0; i < 8; ++i)
        players += fmt::format(R"({}{{"id":{},"playerName":"Wilhelmina Mommsen {}","side":{},"contribution":{}}})",
            i ? "," : "", 1001 + i, i, i % 2, i);
    const auto report = BattleResultDescr::LoadFromJSON(R"({"v":8,"players":[)" + players + "]}", "5");
    ASSERT_TRUE(report);
    stage.Open(New<KnownBattleReportInitData>(report, std::vector<BattleLootItem>()));
    EXPECT_EQ(CountOf("ReportPlayer(Clone)"), 8);
    EXPECT_EQ(UnreadableTexts(InterfaceRoot::All().front()->Object()), "");
    Config::Inst().SetPlayerId("1000");
}

// Old reports have no numbers for the sides. They only say who has attacked.
TEST(BattleReport, ShowsOldReports) {
    DialogStage stage(1280, 800);
    Context::Root().SetItem("objects.Wall.category", "emitter");
    Config::Inst().SetPlayerId("1001");
    const auto report = BattleResultDescr::LoadFromJSON(R"({"v":7,"players":[
        {"id":1001,"playerName":"Ann","outcome":1,"isAtt":1,"damageReceived":300,"ships":[{"i":"HullA","h":100}]},
        {"id":1002,"playerName":"Ilse","outcome":0,"damageReceived":1200,"ships":[{"i":"HullA","h":0}],
         "base":[{"i":"Wall","h":0}]}]})",
        "5");
    ASSERT_TRUE(report);
    stage.Open(New<KnownBattleReportInitData>(report, std::vector<BattleLootItem>()));
    const auto value = [](std::string_view key) {
        return Context::Root().Process("[/dialog.battleResult." + std::string(key) + "]");
    };
    EXPECT_EQ(value("damage.own") + " " + value("damage.enemy"), "1200 300");
    EXPECT_EQ(value("lost.own") + " " + value("lost.enemy"), "0 1");
    EXPECT_EQ(value("canLocate"), "1");
    Config::Inst().SetPlayerId("1000");
}

}  // namespace qd
