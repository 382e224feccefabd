#pragma once
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"

namespace qd {

// A ranking of any length. It comes a part at a time, around what the player looks at, and opens at their own place.
// What has come stands below "dialog.leaderboard": the rows by number, the player's own as "own", with "total" and
// "hasOwn", since a war may list the first ones alone.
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
        int MapId = 0;                           // of a planet or sector
        std::string WarBoard = {}, OwnRow = {};  // "PC_7", and who the player is in it
        std::string OwnSide = {};                // whose captains are ours; empty: there are no sides
        int MostRows = -1;                       // that are shown; -1: all
        bool operator==(const Board&) const = default;
    };
    void SetBoardType(Board board);
    void JumpToTop();
    void LocatePlayer();
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    using Asker = LeaderboardRequestManager::Asker;
    void Begin();                 // with the player's own row
    void RequestRows(int first);  // and those behind it
    void RequestAgain();          // what is shown of a war is old
    Ref<LeaderboardRequest> RequestOwnRow(LeaderboardRequestManager& boards, Asker asker) const;
    Ref<LeaderboardRequest> Request(LeaderboardRequestManager& boards, int from, int count, Asker asker) const;
    void Take(Ref<LeaderboardRequest> request);  // in place of the one before
    void ResponseOnOwnRow(const LeaderboardResponse* response);
    void ResponseOnRows(const LeaderboardResponse* response, int first);
    void SetTotal(int total);
    int Start() const;  // the rank at which it opens
    void JumpTo(int rank) const;

    Board mBoard;
    Ref<LeaderboardZelTableDataView> mView;
    Ref<LeaderboardRequest> mRequest;
    int mOwnRank = 0, mTotal = 0, mFirst = 0;
    int mUnanswered = 0;  // the first rank of a part that didn't come
    bool mHasRows = false;
    bool mIsFromTop = false;  // the player wanted to see the top before the first rows had come
};

// A row of the ranking. It shows its rank alone until its data has come.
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

// A press on a row of any ranking tells more of the player or alliance there.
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
