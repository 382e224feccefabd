#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Queries/LeaderboardResponse.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include <gtest/gtest.h>

namespace qd {

static const std::string PLAYER_REST = ";5;1200;900;77:ABC;0;4;-1;3;gold";

// For each kind of ranking, a row from the server and what a dialog shows of it.
TEST(LeaderboardResponseTest, ReadsTheRowsOfEachRanking) {
    Context::Init();
    Config::Inst().SetPlayerId("101");
    Context::Root().SetItem("leaderboard.AW_7", "12");
    Context::Root().SetItem("leaderboard.SW_7", "300");
    const struct {
        std::string Board, Row, Shown;
    } ROWS[] = {
        {"1200", "101;Ann [b]" + PLAYER_REST, "0 1 101 [ABC] Ann [b] 4 900 1"},
        {"1200", "102;Bo;5;1200;900;none;0;4;0;3;", "0 1 102 Bo 4 900 0"},
        {"PA_7", "101;>/base" + PLAYER_REST, "0 1 101 >/base 4 900 1"},
        {"PC_7", "0;Nobody", "0 0 0  0 0 0"},
        {"SC_7", "300;25;1", "3 1 300 Sector 300 1 25 1"},
        {"AA_7", "12:ABC:The Lamps;25;1", "2 1 12 [ABC] The Lamps 1 25 1"},
        {"AC_7", "13:0:The Lamps;25;1", "2 1 13 The Lamps 1 25 0"},
        {"IA_7", "12;25;1", "2 1 0  1 25 0"},
    };
    Context::Root().SetItem("s.civil_war_lb_sector_row", "Sector [id]");
    for (const auto& [board, row, shown] : ROWS) {
        const std::string line = "lbrd," + board + ",query,25," + row;
        const LeaderboardResponse response = LeaderboardResponse::FromLine(Split(line, ','));
        const auto node = New<ContextMap>();
        response.WriteAllToContext(*node);
        EXPECT_EQ(node->Get("0")->Process("[rowType] [valid] [id] [name] [rank] [score] [isPlayer]"), shown) << row;
        EXPECT_EQ(response.TotalNumRows, 25);
        EXPECT_EQ(response.FindUser("nobody"), -1);
    }
}

TEST(LeaderboardResponseTest, ReadsAlliances) {
    const auto read = [](std::string_view results) { return LeaderboardResponse::FromAlliances("L0-2", 9, results); };
    EXPECT_EQ(read("[]").NumRows(), 0);
    const LeaderboardResponse two = read("[12|The Lamps|LAMP|yes|9|480|1|de_DE|more:13|>/s.x|TEN|0|8|400|2]");
    const auto node = New<ContextMap>();
    two.WriteAllToContext(*node);
    constexpr std::string_view SHOWN = "[allianceId] [name] [tag] [public] [members] [medals] [rank] [lang] [valid]";
    EXPECT_EQ(node->Get("0")->Process(SHOWN), "12 The Lamps LAMP 1 9 480 1 Deutsch 1");
    EXPECT_EQ(node->Get("1")->Process("[name] [public]"), ">/s.x 0");
    EXPECT_EQ(two.FindUser("13"), 1);
}

// A ranking with a broken row must be refused as a whole.
TEST(LeaderboardResponseTest, RefusesRankingsWithABrokenRow) {
    for (const std::string line :
        {"lbrd,1200,query", "lbrd,1200,query,many", "lbrd,1200,query,1,101;Ann;5", "lbrd,SC_7,query,1,300;many;1"})
        EXPECT_THROW(LeaderboardResponse::FromLine(Split(line, ',')), BadLine) << line;
    for (const std::string_view results : {"", "[", "[12|A|B|1|2|3]", "[12|A|B|1|x|3|4]", "[:]"})
        EXPECT_THROW(AllianceSearchResult::GenerateSearchResults(results), BadLine) << results;
}

}  // namespace qd
