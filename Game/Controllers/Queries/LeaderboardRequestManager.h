#pragma once
#include "Game/Controllers/Queries/LeaderboardResponse.h"
#include "Game/Controllers/Queries/QuestionQueue.h"

namespace qd {

// Somebody's request for a page of a ranking. Once disposed, it doesn't call back.
class LeaderboardRequest : public Disposable {
public:
    using Asker = Question<LeaderboardResponse>::Asker;
    explicit LeaderboardRequest(Ref<Asker> asker) : mAsker(std::move(asker)) {}
    void Hear(const LeaderboardResponse* response) {
        const Ref<Asker> asker = std::move(mAsker);
        Dispose();
        if (asker) asker->Process(response);
    }
private:
    Ref<Asker> mAsker;
};

// Asks for pages of rankings, one question at a time, and once for all who want the same. Each asker hears the page, or
// null when the server refused or nobody answered. Belongs to a session, and is found by
// `doors::RootView::Leaderboards`. Main thread.
class LeaderboardRequestManager : public Disposable {
    using Text = std::string_view;
public:
    using Asker = Ref<LeaderboardRequest::Asker>;

    LeaderboardRequestManager();
    void Dispose() override;

    // ---- The players of a planet or sector; ranks count from 1 ----

    Ref<LeaderboardRequest> RequestLeaderboard(int mapId, int from, int to, Asker asker);
    Ref<LeaderboardRequest> RequestTargetsLeaderboard(int mapId, int from, int to, Asker asker);  // players to attack
    Ref<LeaderboardRequest> RequestLeaderboardByPlayer(int mapId, Text playerId, int rows, Asker asker);

    // ---- All alliances ----

    Ref<LeaderboardRequest> RequestAllianceLeaderboard(int fromRank, int toRank, Asker asker);
    Ref<LeaderboardRequest> RequestAllianceLeaderboardByAlliance(Text allianceId, int rows, Asker asker);

    // ---- Wars: "PC_7" are the players of the civil war 7 ----

    Ref<LeaderboardRequest> RequestCWLeaderboardRange(Text boardId, int from, int length, Asker asker);
    Ref<LeaderboardRequest> RequestCWLeaderboardId(Text boardId, Text rowId, Asker asker);

    // ---- Answers ----

    void ResponseOnLeaderboardData(Tokens line, int mapId);  // "lbrd,RANKING,QUERY,TOTAL,ROW...", of a map
    void ResponseOnPelorixLeaderboardData(Tokens line);      // the same, of a war
    void ResponseOnInvalidLeaderboardQuery(Text boardId, Text query);
    void ResponseOnAllianceLeaderboardData(Text query, int total, Text results);
    void SetDelayTime(double seconds) { mDelayTime = seconds; }  // lets developers delay answers about wars

private:
    using Query = Question<LeaderboardResponse>;
    static constexpr Logger log = Log::GetLoggerForClass<LeaderboardRequestManager>();
    Ref<LeaderboardRequest> Ask(Text boardId, Text query, std::function<void()> send, Asker asker);
    Ref<LeaderboardRequest> AskMap(int mapId, std::string query, Asker asker);
    Ref<LeaderboardRequest> AskAlliances(std::string query, std::string command, Asker asker);
    Ref<LeaderboardRequest> AskWar(Text boardId, std::string query, Asker asker);
    Ref<Query> Find(Text boardId, Text query) const;  // a question that still waits, or null
    void Answer(Text boardId, Text query, const std::function<LeaderboardResponse()>& read) const;
    void DelayNextLine();
    void ReadDelayedLine();

    const Ref<QuestionQueue<LeaderboardResponse>> mQuestions = New<QuestionQueue<LeaderboardResponse>>();
    double mDelayTime = 0;
    std::vector<std::string> mDelayedLines;
    RunningTimer mDelay;
};

}  // namespace qd
