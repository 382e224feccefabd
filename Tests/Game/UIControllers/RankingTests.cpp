// Tests rankings of any length, with a server that answers, refuses, doesn't answer or answers late.
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/RankingBoard.h"
#include "Tests/Support/DialogStage.h"

namespace qd {
namespace {

constexpr int PLANET = 1201;
int HomePlanet() { return PLANET; }

struct RankingStage {
    explicit RankingStage(int total, Ref<LeaderboardInitData> opened = New<LeaderboardInitData>("Planet"))
        : Total(total) {
        Dialogs.Stage.Drawing = nullptr;  // without drawing, the test is faster
        Config::Inst().SetPlayerId("7");
        doors::Maps::HomePlanet.SetFunction<&HomePlanet>();
        doors::Maps::HomeSector.SetFunction<&HomePlanet>();
        Dialogs.Open(std::move(opened));
    }
    ~RankingStage() {
        Boards->Dispose();
        Provider->Dispose();
        doors::Maps::HomePlanet.Clear();
        doors::Maps::HomeSector.Clear();
    }

    // Returns a row of the ranking. The player is in the last place but one.
    std::string RowOf(int rank) const {
        const int id = rank == std::max(Total - 1, 1) ? 7 : 100'000 + rank;
        return fmt::format(",{};Captain {};3;{};{};0:;0;{};0;{};", id, rank, PLANET, 50'000 - rank, rank, rank - 1);
    }
    std::string AnswerTo(std::string_view query) const {
        const std::vector<std::string_view> parts = Split(query, ':');
        int from = 0, to = 0;
        if (parts[0] == "pl") from = to = std::max(Total - 1, 1);
        else EXPECT_TRUE(FromText(parts[2], from) && FromText(parts[3], to)) << query;
        std::string line = fmt::format("lbrd,{},{},{}", PLANET, query, Total);
        for (int rank = from; rank <= std::min(to, Total); ++rank) line += RowOf(rank);
        return line;
    }
    // Returns the requests since the last call.
    std::vector<std::string> TakeQueries() {
        constexpr std::string_view ORDER = "lbrd ";
        const std::string lines = Dialogs.Log.Lines();
        Dialogs.Log.Clear();
        std::vector<std::string> queries;
        for (const std::string_view line : Split(lines, '\n'))
            if (const size_t at = line.find(ORDER); at != line.npos)
                queries.emplace_back(line.substr(at + ORDER.size()));
        return queries;
    }
    void Answer() {  // answers all requests, until there are no more
        for (std::vector<std::string> queries = TakeQueries(); !queries.empty(); queries = TakeQueries()) {
            for (const std::string& query : queries) Boards->ResponseOnLeaderboardData(Split(AnswerTo(query), ','), 0);
            Pass(0.1f);
        }
    }
    void Pass(float seconds) {
        for (int i = 0; i < 12; ++i) {
            Dialogs.Stage.Frame(seconds / 12);
            TimeManager::Update();
            Scheduler::Inst().Update();
        }
    }
    bool IsWaiting() const { return InterfaceStage::Find("Ranking/Wait/Turning") != nullptr; }

    int Total;
    DialogStage Dialogs{1280, 800};
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<SectorGatewayConnection> Comms = New<SectorGatewayConnection>(*Provider);
    const Ref<LeaderboardRequestManager> Boards = New<LeaderboardRequestManager>();
};

}  // namespace

TEST(Rankings, ShowAllRowsWhereverThePlayerScrolls) {
    for (const int total : {0, 5, 95, 105, 12'000}) {
        SCOPED_TRACE(total);
        RankingStage stage(total);
        EXPECT_TRUE(stage.IsWaiting());
        stage.Answer();
        EXPECT_FALSE(stage.IsWaiting());
        auto& table = *InterfaceStage::Find("Ranking")->GetInSubtree<DynamicZelTableComponent>();
        for (const int place : {total - 2, 0, 48, total / 2, 99, 103, total - 1}) {
            if (place < 0 || place >= total) continue;
            table.JumpToItem(place);
            stage.Dialogs.Stage.Drag({-200, 0}, {-200, 20});  // scrolls there as a finger does
            stage.Dialogs.Stage.Release({-200, 20});
            for (int i = 0; i < 4; ++i) stage.Pass(0.5f), stage.Answer();
            int seen = 0;
            bool hasPlace = false;
            for (auto* row : table.Object().GetAllInSubtree<InfiniteLeaderboardRow>()) {
                const auto* content = row->Object().GetInSubtree<ContextPathComponent>();
                const Context* shown = content ? Context::Root().Exists(content->Path()) : nullptr;
                ASSERT_TRUE(shown) << "a row has no data when the list is scrolled to " << place;
                const int rank = shown->GetValueOrElse("rank", 0);
                EXPECT_EQ(shown->GetValueOrElse("name", ""), fmt::format("Captain {}", rank));
                hasPlace |= rank == place + 1;
                ++seen;
            }
            EXPECT_TRUE(hasPlace) << place;
            EXPECT_GE(seen, std::min(total, 8));
        }
    }
}

TEST(Rankings, ShowSidesProtectionAndChangesOfRank) {
    for (const bool hasSides : {true, false}) {
        RankingStage stage(2, New<LeaderboardInitData>("War", "PA_17", "7", hasSides ? "11" : ""));
        for (const char* query : {"id:7:7:1", "range:7:1:2"}) {
            const std::string answer = fmt::format(
                "lbrd,PA_17,{},2,7;Ann;5;101;900;11:LAMP;60;1;12;0;,22;Bo;5;101;800;12:THRN;0;2;-34;1;", query);
            stage.Boards->ResponseOnLeaderboardData(Split(answer, ','), 0);
            stage.Pass(0.1f);
        }
        EXPECT_TRUE(InterfaceStage::FindText("Bo"));
        EXPECT_TRUE(InterfaceStage::FindText("12") && InterfaceStage::FindText("34"));
        EXPECT_TRUE(InterfaceStage::Find("Content/Protected"));
        const auto sideOf = [](int row) {
            return Context::Root().GetValueOrElse(fmt::format("dialog.leaderboard.{}.side", row), 0);
        };
        EXPECT_EQ(std::pair(sideOf(0), sideOf(1)), hasSides ? std::pair(1, 2) : std::pair(0, 0));
    }
}

// A tap on a row must open the profile of that player or alliance, even in the short rankings of wars and events. The
// player's own row opens nothing.
TEST(Rankings, OpenTheProfileOfATappedRow) {
    const struct {
        const char *Row, *Data, *Opens;
    } ROWS[] = {
        {"Wars/WarRank", R"({"valid": 1, "rowType": 0, "id": "1002", "playerId": "1002", "rank": 1, "name": "Ada"})",
            "PlayerInfo"},
        {"Wars/WarRank", R"({"valid": 1, "rowType": 0, "id": "7", "playerId": "7", "rank": 1, "name": "Ada"})", ""},
        {"Wars/WarAllianceRank", R"({"valid": 1, "rowType": 2, "id": "12", "playerId": "", "rank": 1, "name": "Ada"})",
            "AllianceInfoPopup"},
    };
    struct Listener : ZelObject {
        void Hear(std::string_view tag) { Opened = tag; }
        std::string Opened;
    };
    for (const auto& row : ROWS) {
        DialogStage stage(1280, 800);
        Config::Inst().SetPlayerId("7");
        stage.Fill(fmt::format(R"({{"test.row": {}}})", row.Data));
        stage.Stage.Load(
            fmt::format(R"({{"id": "Place", "components": [{{"is": "ContextPathComponent", "Path": "/test.row"}}],
            "children": [{{"id": "Line", "use": "@UIAssets/{}"}}]}})",
                row.Row));
        stage.Frames();
        const auto heard = New<Listener>();
        UIManager::Inst().OnDialogTagLoaded.Add<&Listener::Hear>(heard.Get());
        stage.Press("Ada");
        stage.Frames();
        // the log is needed, since the page of an alliance closes at once without a server
        const std::string told = heard->Opened + stage.Log.Lines();
        EXPECT_EQ(told.find("Info") != told.npos, *row.Opens != 0) << row.Data;
        EXPECT_NE(told.find(row.Opens), told.npos) << row.Data;
    }
}

TEST(Rankings, StopWaitingWhenRefusedOrUnanswered) {
    const struct {
        const char* Name;
        void (*Say)(RankingStage& stage);
    } ROWS[] = {
        {"refused",
            [](RankingStage& stage) {
                for (const std::string& query : stage.TakeQueries())
                    stage.Boards->ResponseOnInvalidLeaderboardQuery(ToText(PLANET), query);
            }},
        {"lost", [](RankingStage& stage) { stage.TakeQueries(); }},
    };
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        RankingStage stage(105);
        row.Say(stage);
        stage.Pass(12);
        EXPECT_FALSE(stage.IsWaiting());
        stage.TakeQueries();
        stage.Dialogs.Press("Ranking/Wait/Again");
        stage.Answer();
        EXPECT_FALSE(stage.IsWaiting());
        EXPECT_TRUE(InterfaceStage::FindText("Captain 104")) << "the player's own place must be shown";
    }
}

// Each answer comes later than the player wants to wait.
TEST(Rankings, AreShownAlsoIfAnswersComeLate) {
    RankingStage stage(12'000);
    const auto answerLate = [&] {
        const std::vector<std::string> queries = stage.TakeQueries();
        EXPECT_FALSE(queries.empty());
        stage.Pass(14);
        for (const std::string& query : queries)
            stage.Boards->ResponseOnLeaderboardData(Split(stage.AnswerTo(query), ','), 0);
        stage.Pass(0.1f);
    };
    answerLate();
    EXPECT_TRUE(stage.IsWaiting()) << "the table must wait for its rows";
    answerLate();
    EXPECT_TRUE(InterfaceStage::FindText("Captain 11999")) << "the player's own place must be shown";
    stage.Dialogs.Press("First");
    EXPECT_TRUE(InterfaceStage::FindText("1"));
    answerLate();
    EXPECT_TRUE(InterfaceStage::FindText("Captain 1"));
}

}  // namespace qd
