#pragma once
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"

namespace qd {

// Shows a ranking of any length. Only the rows around the visible ones are requested, beginning with the player's own
// row. Each row is in the data tree below "dialog.leaderboard", with its rank as the key. The player's own row is also
// at the key "own".
class InfiniteLeaderboardComponent : public ZelBehaviour {
    DESCRIBED(InfiniteLeaderboardComponent, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    METHOD(JumpToTop);
    METHOD(LocatePlayer);
    DESCRIBED_END
public:
    static constexpr std::string_view NODE_PATH = "dialog.leaderboard";
    enum class Kind { MAP, TARGETS, ALLIANCES, WAR };
    struct Board {
        Kind Is = Kind::MAP;
        int MapId = 0;
        // for a war: the id of the ranking, such as "PC_7", and the id of the player's own row
        std::string WarBoard = {}, OwnRow = {};
        // for a war with two sides: the side whose rows are marked as the player's own; otherwise empty
        std::string OwnSide = {};
        int MostRows = -1;  // the highest number of rows to show, or -1 for all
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
    void Begin();
    void RequestRows(int first);
    void RequestAgain();  // call this when the ranking of a war has changed
    Ref<LeaderboardRequest> RequestOwnRow(LeaderboardRequestManager& boards, Callback callback) const;
    Ref<LeaderboardRequest> Request(LeaderboardRequestManager& boards, int from, int count, Callback callback) const;
    void Take(Ref<LeaderboardRequest> request);
    void ResponseOnOwnRow(const LeaderboardResponse* response);
    void ResponseOnRows(const LeaderboardResponse* response, int first);
    void SetTotal(int total);
    int Start() const;  // the rank at which the list begins
    void JumpTo(int rank) const;

    Board mBoard;
    Ref<LeaderboardZelTableDataView> mView;
    Ref<LeaderboardRequest> mRequest;
    int mOwnRank = 0, mTotal = 0, mFirst = 0;
    // The first rank of the last request without an answer, or 0. These rows are only requested once more.
    int mUnanswered = 0;
    bool mHasRows = false;
    bool mIsFromTop = false;  // the player pressed the button for the top of the ranking before any row had arrived
};

// A row of the ranking. It shows only its rank until the server has sent the rest.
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

// A component for the rows of all rankings. A press on a row shows its player or alliance.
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
