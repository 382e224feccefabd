#pragma once
#include "Game/Controllers/Queries/LeaderboardResponse.h"
#include "Game/Controllers/Queries/QueryQueue.h"

namespace qd {

// A request for a page of a ranking. Once it is disposed, its callback isn't called any more.
class LeaderboardRequest : public Disposable {
public:
    using Callback = ServerQuery<LeaderboardResponse>::Callback;
    explicit LeaderboardRequest(Ref<Callback> callback) : mCallback(std::move(callback)) {}
    void Hear(const LeaderboardResponse* response) {
        const Ref<Callback> callback = std::move(mCallback);
        Dispose();
        if (callback) callback->Process(response);
    }
private:
    Ref<Callback> mCallback;
};

// Requests pages of rankings, one at a time. Equal requests are sent only once. `callback` gets the page, or null if
// the server has refused or hasn't answered. Each session has one such object, `doors::RootView::Leaderboards`. Main
// thread.
class LeaderboardRequestManager : public Disposable {
    using Text = std::string_view;
public:
    using Callback = Ref<LeaderboardRequest::Callback>;

    LeaderboardRequestManager();
    void Dispose() override;

    // ---- Players of a planet or sector; the first rank is 1 ----

    Ref<LeaderboardRequest> RequestLeaderboard(int mapId, int from, int to, Callback callback);
    // the ranking of the players whom this player could attack
    Ref<LeaderboardRequest> RequestTargetsLeaderboard(int mapId, int from, int to, Callback callback);
    Ref<LeaderboardRequest> RequestLeaderboardByPlayer(int mapId, Text playerId, int rows, Callback callback);

    // ---- All alliances ----

    Ref<LeaderboardRequest> RequestAllianceLeaderboard(int fromRank, int toRank, Callback callback);
    Ref<LeaderboardRequest> RequestAllianceLeaderboardByAlliance(Text allianceId, int rows, Callback callback);

    // ---- Wars: "PC_7" is the ranking of players in the civil war 7 ----

    Ref<LeaderboardRequest> RequestCWLeaderboardRange(Text boardId, int from, int length, Callback callback);
    Ref<LeaderboardRequest> RequestCWLeaderboardId(Text boardId, Text rowId, Callback callback);

    // ---- Answers ----

    void ResponseOnLeaderboardData(Tokens line, int mapId);
    void ResponseOnPelorixLeaderboardData(Tokens line);  // handles a page of the ranking of a war
    void ResponseOnInvalidLeaderboardQuery(Text boardId, Text query);
    void ResponseOnAllianceLeaderboardData(Text query, int total, Text results);
    // for developers: delays the server's answers about wars
    void SetDelayTime(double seconds) { mDelayTime = seconds; }

private:
    using Query = ServerQuery<LeaderboardResponse>;
    static constexpr Logger log = Log::GetLoggerForClass<LeaderboardRequestManager>();
    Ref<LeaderboardRequest> Ask(Text boardId, Text query, std::function<void()> send, Callback callback);
    Ref<LeaderboardRequest> AskMap(int mapId, std::string query, Callback callback);
    Ref<LeaderboardRequest> AskAlliances(std::string query, std::string command, Callback callback);
    Ref<LeaderboardRequest> AskWar(Text boardId, std::string query, Callback callback);
    Ref<Query> Find(Text boardId, Text query) const;  // null: no such request waits for an answer
    void Answer(Text boardId, Text query, const std::function<LeaderboardResponse()>& read) const;
    void DelayNextLine();
    void ReadDelayedLine();

    const Ref<QueryQueue<LeaderboardResponse>> mQueries = New<QueryQueue<LeaderboardResponse>>();
    double mDelayTime = 0;
    std::vector<std::string> mDelayedLines;
    RunningTimer mDelay;
};

}  // namespace qd
