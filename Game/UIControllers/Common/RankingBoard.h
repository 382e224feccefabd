#pragma once
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"

namespace qd {

// A ranking of any length. It is requested in parts, around the rows in view, and begins at the player's own rank. The
// rows are written to "dialog.leaderboard" by number. The player's own row is "own" there, with "total" and "hasOwn",
// since the ranking of a war may contain only the first rows.
class InfiniteLeaderboardComponent : public ZelBehaviour {
    DESCRIBED(InfiniteLeaderboardComponent, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    METHOD(JumpToTop);
    METHOD(LocatePlayer);
    DESCRIBED_END
public:
    static constexpr std::string_view PLACE = "dialog.leaderboard";
    enum class Kind { MAP, TARGETS, ALLIANCES, WAR };
    struct Board {
        Kind Is = Kind::MAP;
        int MapId = 0;                           // the planet or sector of the ranking
        std::string WarBoard = {}, OwnRow = {};  // id of a war's ranking, such as "PC_7", and of the player's row in it
        std::string OwnSide = {};  // the side whose players are marked as the player's own; empty if there are no sides
        int MostRows = -1;         // how many rows are shown at most; -1: all
        bool operator==(const Board&) const = default;
    };
    void SetBoardType(Board board);
    void JumpToTop();
    void LocatePlayer();
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    using Callback = LeaderboardRequestManager::Callback;
    void Begin();                 // requests the part with the player's own row
    void RequestRows(int first);  // requests this row and those after it
    void RequestAgain();          // to be called when the shown ranking of a war is outdated
    Ref<LeaderboardRequest> RequestOwnRow(LeaderboardRequestManager& boards, Callback callback) const;
    Ref<LeaderboardRequest> Request(LeaderboardRequestManager& boards, int from, int count, Callback callback) const;
    void Take(Ref<LeaderboardRequest> request);  // replaces the previous request
    void ResponseOnOwnRow(const LeaderboardResponse* response);
    void ResponseOnRows(const LeaderboardResponse* response, int first);
    void SetTotal(int total);
    int Start() const;  // the rank at which the list begins
    void JumpTo(int rank) const;

    Board mBoard;
    Ref<LeaderboardZelTableDataView> mView;
    Ref<LeaderboardRequest> mRequest;
    int mOwnRank = 0, mTotal = 0, mFirst = 0;
    int mUnanswered = 0;  // the first rank of a part for which no answer has come
    bool mHasRows = false;
    bool mIsFromTop = false;  // the player wanted to see the top of the ranking before any row had come
};

// A row of the ranking. Until its data has come it shows only the rank.
class InfiniteLeaderboardRow : public DynamicZelTableItem {
    DESCRIBED(InfiniteLeaderboardRow, DynamicZelTableItem)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Row);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Content);
    REQUIRED_FIELD(WeakRef<Label>, m_RankLabel);
    METHOD(OnPlayerInfoButtonPressed);
    DESCRIBED_END
public:
    void OnPlayerInfoButtonPressed();
protected:
    void OnCreate() override;
private:
    std::string mWho;
};

// A press on a row of any ranking shows the player or alliance in it.
class RankedRow : public ZelBehaviour {
    DESCRIBED(RankedRow, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Row);
    METHOD(OnRowClicked);
    DESCRIBED_END
public:
    void OnRowClicked() { Open(*m_Row); }
    static void Open(ContextPathComponent& row);
    static std::string IdOf(const Context& ranked);
};

}  // namespace qd
