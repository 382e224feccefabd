#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/Base/BattleResults/BattleResultManager.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

struct BattleResultTest : BaseTest {
    BattleResultTest() { Config::Inst().SetPlayerId("1001"); }

    ~BattleResultTest() override { Config::Inst().SetPlayerId("1000"); }

    // Reads a report. In `json`, "%" stands for a quote.
    static Ref<BattleResultDescr> Read(std::string json) {
        std::ranges::replace(json, '%', '"');
        return BattleResultDescr::LoadFromJSON(json, "5");
    }
};

TEST_F(BattleResultTest, SaysHowTheBattleEnded) {
    const struct {
        const char* Version;
        const char* Own;
        const char* Other;
        const char* Said;
    } ROWS[] = {
        // clang-format off
        {"8", "%outcome%:1", "%id%:7", "victory Win"}, {"8", "%outcome%:0", "%id%:7", "defeat Loss"}, {"8", "%outcome%:-1", "%id%:7", "draw Draw"},
        {"8", "%outcome%:1,%isAtt%:1,%stars%:[1,2,3]", "%id%:7,%base%:[{}]", "total_victory Win"},
        {"8", "%outcome%:0", "%id%:7,%isAtt%:1,%stars%:[3,2,1]", "defeat Loss"},  // no stars without a base
        {"8", "%outcome%:0,%base%:[{}]", "%id%:7,%isAtt%:1,%stars%:[1]", "incursion Loss"},
        {"8", "%outcome%:1,%isAtt%:1", "%id%:7,%base%:[{}],%stars%:[2,3]", "victory Win"},
        {"8", "%outcome%:1,%isAtt%:1", "%id%:7,%base%:[{}]", "scouted_attacker Win"}, {"5", "%outcome%:1,%isAtt%:1", "%id%:7,%base%:[{}]", "victory Win"},
        {"8", "%outcome%:1,%isAtt%:1", "%id%:7,%base%:[{}],%damageReceived%:1", "victory Win"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        const auto report = Read(
            fmt::format("{{%v%:{},%players%:[{{%id%:1001,{}}},{{{}}}]}}", row.Version, row.Own, row.Other));
        ASSERT_TRUE(report) << row.Said;
        const auto& shown = report->GetBattleResultOutcomeDisplay();
        EXPECT_EQ(fmt::format("{} {}", shown.DisplayString.substr(11, shown.DisplayString.size() - 14),
                      EnumName(shown.Outcome)),
            row.Said);
    }
}

// A report that can't be read must be ignored. A report with unknown players, ships or items must still be shown.
TEST_F(BattleResultTest, IgnoresBrokenReportsAndShowsUnusualOnes) {
    for (const char* broken :
        {"", "{", "[]", "{%players%:5}", "{%players%:[{%id%:%me%}]}", "{%players%:[[]]}", "{%v%:99999999999}"})
        EXPECT_FALSE(Read(broken)) << broken;
    for (const char* strange : {"{}", "{%players%:[]}", "{%players%:null}", "{%players%:[{}]}",
             "{%players%:[{%id%:1001,%res%:[],%ships%:[{}],%fleetCommanderId%:%COM%,%targetId%:%X%}]}"}) {
        const auto report = Read(strange);
        ASSERT_TRUE(report) << strange;
        Context& shown = *Context::Root().Get("dialog.battleResult");
        report->WriteToContext("dialog.battleResult", shown);
        report->WriteToToastContext(shown);
        EXPECT_EQ(Shown("[dialog.battleResult.isFvF][dialog.battleResult.playerIsAtt]"), "10") << strange;
        Context::Root().ClearData("dialog.battleResult");
    }
}

TEST_F(BattleResultTest, WritesTheValuesThatDialogsShow) {
    Define("HullA", {{"tag", "A"}});
    Define("Rock", {{"rank", 4}});
    const auto report = Read(R"({%v%:8,%r%:%own%,%players%:[
        {%id%:2002,%playerName%:%Ben%,%side%:1,%contribution%:30,%isAtt%:1},
        {%id%:1001,%playerName%:%Kim_[/s.x]%,%allianceTag%:%AB%,%side%:1,%contribution%:30,%isAtt%:1,%outcome%:1,%scoreDelta%:-3,%resCap%:1000,%health%:80,%recoveredHealth%:100,
            %res%:[{%i%:%Ore%,%h%:600,%s%:600}],%ships%:[{%i%:%HullA%,%h%:80,%r%:100,%s%:%%},{%i%:%HullA%,%h%:10}]},
        {%id%:7,%playerName%:%IVRA%,%side%:2,%templateId%:%Rock%,%health%:-1,%ships%:[{%h%:70},{%h%:25}]}]})");
    ASSERT_TRUE(report);
    Context& entry = *Context::Root().Get("entry");
    entry.SetItem("replay", "theirs");
    report->WriteToContext("result", *Context::Root().Get("result"), &entry);
    const std::pair<const char*, const char*> ROWS[] = {
        {"[result.playerTeam.players.0.name]", "[AB] Kim [/s.x]"},
        {"[result.playerTeam.players.1.name]", "Ben"},
        {"[result.enemy.targetLevel]", "4"},
        {"[result.enemy.fleetTemplate]", "Rock"},
        {"[result.enemy.health]", "47"},
        {"[result.playerTeam.players.0.mvp][result.playerTeam.players.1.mvp][result.enemy.mvp]", "010"},
        {"[result.isCoop][result.hasAI][result.playerIsAtt]", "111"},
        {"[result.playerTeam.players.0.fleet.0.health]", "10"},
        {"[result.playerTeam.players.0.fleet.1.recoveredHealth]", "80"},
        {"[result.playerTeam.players.0.nonRecoveredHealth]", "0"},
        {"[result.playerTeam.players.0.cargoEnd] [result.playerTeam.players.0.cargo.max]", "1.2 5"},
        {"[result.player.Ore] [result.medals]", "600 -3"},
        {"[result.replay]", "theirs"},
    };
    for (const auto& [text, shown] : ROWS) EXPECT_EQ(Shown(text), shown) << text;
}

class AskedReports : public ZelObject {
public:
    void Add(const BattleResultResponse& response) {
        Text += fmt::format("{}:{}:{} ", response.Controller->Id(), response.ScoreDelta,
            response.Data ? response.Data->replayId : "none");
    }

    std::string Text;
};

TEST_F(BattleResultTest, RequestsReportsAndIgnoresCancelledOnes) {
    auto& entry = Make<BattleResultController>("9", "BattleResult");
    const Ref<AskedReports> asked = New<AskedReports>();
    const auto ask = [&] {
        return entry.RequestBattleReport(BattleResultController::ReportCall::Make<&AskedReports::Add>(asked.Get()));
    };
    const std::string first = ask(), cancelled = ask(), broken = ask();
    EXPECT_NE(TakeOrders().find("c 9 g," + first), std::string::npos);
    entry.CancelBattleReportReq(cancelled);
    for (const std::string& request : {cancelled, first, first})
        EXPECT_EQ(Tell("v,9,blr," + request + R"(,5,{"r":"one,two","v":8})"), "taken");
    EXPECT_EQ(Tell("v,9,blr," + broken + ",0,{\"r\":"), "taken");
    EXPECT_EQ(asked->Text, "9:5:one,two 9:0:none ");
}

TEST_F(BattleResultTest, TheBattleLogFindsThePlayersRivals) {
    const struct {
        const char *Attacker, *Winner, *Loser;
    } ROWS[] = {{"5", "5", "1001"}, {"6", "6", "1001"}, {"6", "1001", "6"}, {"5", "5", "1001"}, {"1001", "1001", "6"},
        {"1001", "5", "1001"}};

    int id = 10;
    for (const auto& row : ROWS) {
        const std::string name = ToText(++id);
        Make(name, "BattleResult");
        for (const auto& [key, value] :
            {std::pair("attackerId", row.Attacker), {"winnerId", row.Winner}, {"loserId", row.Loser}, {"outcome", "1"}})
            Set(name, key, std::string(value));
        Set(name, "ver", 8);
        Set(name, "timeSince", 100 - id);
    }
    Make("30", "BattleResult");  // the server hasn't sent its values yet
    const BattleResultManager log(*Base);
    EXPECT_EQ(log.GetNemisis() + log.GetDominating(), "56");
    EXPECT_EQ(log.GetNumOfSucessfullAttacksByOpponentAgainstPlayer("5"), 2);
    EXPECT_EQ(log.GetNumOfSuccessfulAttacksByPlayerAgainst("5"), 0);
    EXPECT_EQ(log.GetBattleResults().front()->Id(), "16");
    EXPECT_EQ(log.GetAllSummariesOfAttacksByPlayerAgainst("6").front()->Id(), "15");
}

// All fleets that belong to no player have the same id. The list of battles must tell them apart by their names.
TEST_F(BattleResultTest, TheBattleLogTellsFleetsApartByTheirNames) {
    int id = 10;
    for (const auto& [loser, outcome] : {std::pair("Scout", "1"), {"Hale's guard", "1"}, {"Hale's guard", "1"},
             {"Scout", "2"}, {"Scout", "2"}}) {  // the number 2 is a draw, which doesn't count as a victory
        const std::string name = ToText(++id);
        Make(name, "BattleResult");
        for (const auto& [key, value] : {std::pair("attackerId", "1001"), {"winnerId", "1001"}, {"loserId", "1"},
                 {"loser", loser}, {"outcome", outcome}})
            Set(name, key, std::string(value));
        Set(name, "ver", 8);
    }
    const BattleResultManager log(*Base);
    EXPECT_EQ(log.GetDominating(), "Hale_s_guard");
    EXPECT_EQ(log.GetNumOfSuccessfulAttacksByPlayerAgainst("Hale_s_guard"), 2);
}

}  // namespace qd
