#include "Game/UIControllers/Common/RankingBoard.h"
#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Wars.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Label.h"

namespace qd {

DESCRIBE(InfiniteLeaderboardComponent)
DESCRIBE(InfiniteLeaderboardRow)

static constexpr int ROWS = 100;

static std::string OwnAllianceId() {
    return Context::Root().GetValueOrElse("instances.base.BaseAlliance.allianceId", "0");
}

// ---- Choosing the ranking ----

void InfiniteLeaderboardComponent::OnCreated() {
    Context::Root().SetItem(std::string(NODE_PATH) + ".own.rank", 0);
    Context::Root().SetItem(std::string(NODE_PATH) + ".total", 0);
    Context::Root().SetItem(std::string(NODE_PATH) + ".hasOwn", 0);
    Context::Root().SetItem(std::string(NODE_PATH) + ".isOfAlliances", 0);
    for (const char* text : {".title", ".targetsAt"}) Context::Root().SetItem(std::string(NODE_PATH) + text, "");
    mView = New<LeaderboardZelTableDataView>(ROWS);
    mView->RequestNewData.Add<&InfiniteLeaderboardComponent::RequestRows>(this);
    m_Table->SetData(mView);
    doors::Wars::OnRankingsOutdated.Add<&InfiniteLeaderboardComponent::RequestAgain>(this);
}

void InfiniteLeaderboardComponent::OnZelDestroy() {
    Take(nullptr);
    Context::Root().ClearData(NODE_PATH);
    ZelBehaviour::OnZelDestroy();
}

void InfiniteLeaderboardComponent::SetBoardType(Board board) {
    if (mTotal > 0 && board == mBoard) return;
    mBoard = std::move(board);
    Take(nullptr);
    // The values "own" and "total" stay, since labels show them.
    for (int row = 0; row < ROWS; ++row) Context::Root().ClearData(std::string(NODE_PATH) + "." + ToText(row));
    // -1: the player's rank isn't known
    Context::Root().SetItem(std::string(NODE_PATH) + ".own.rank", mBoard.Is == Kind::TARGETS ? 0 : -1);
    // whether the rows are alliances; in a war they can also be players or sectors
    const bool isOfAlliances = mBoard.Is == Kind::WAR ? mBoard.OwnRow == OwnAllianceId() : mBoard.Is == Kind::ALLIANCES;
    Context::Root().SetItem(std::string(NODE_PATH) + ".isOfAlliances", isOfAlliances ? 1 : 0);
    Context::Root().SetPlainText(
        std::string(NODE_PATH) + ".targetsAt", mBoard.Is == Kind::TARGETS ? MapNames::Of(mBoard.MapId) : "");
    mOwnRank = 0;
    mHasRows = mIsFromTop = false;
    SetTotal(0);
    m_Wait->Ask(Call::Make<&InfiniteLeaderboardComponent::Begin>(this));
}

void InfiniteLeaderboardComponent::SetTotal(int total) {
    mTotal = mBoard.MostRows < 0 ? total : std::min(total, mBoard.MostRows);
    Context::Root().SetItem(std::string(NODE_PATH) + ".total", total);
    Context::Root().SetItem(std::string(NODE_PATH) + ".hasOwn", mOwnRank > 0 && mOwnRank <= mTotal ? 1 : 0);
    mView->SetTotalItems(mTotal);
}

// ---- Requests ----

void InfiniteLeaderboardComponent::Take(Ref<LeaderboardRequest> request) {
    SafeDispose(mRequest);
    mRequest = std::move(request);
}

Ref<LeaderboardRequest> InfiniteLeaderboardComponent::RequestOwnRow(
    LeaderboardRequestManager& boards, Callback callback) const {
    switch (mBoard.Is) {
        case Kind::ALLIANCES:
            if (OwnAllianceId() == "0") return boards.RequestAllianceLeaderboard(1, 1, std::move(callback));
            return boards.RequestAllianceLeaderboardByAlliance(OwnAllianceId(), 1, std::move(callback));
        case Kind::WAR: return boards.RequestCWLeaderboardId(mBoard.WarBoard, mBoard.OwnRow, std::move(callback));
        default: return boards.RequestLeaderboardByPlayer(mBoard.MapId, Config::Inst().USER_ID, 1, std::move(callback));
    }
}

Ref<LeaderboardRequest> InfiniteLeaderboardComponent::Request(
    LeaderboardRequestManager& boards, int from, int count, Callback callback) const {
    const int to = from + count - 1;
    switch (mBoard.Is) {
        case Kind::TARGETS: return boards.RequestTargetsLeaderboard(mBoard.MapId, from, to, std::move(callback));
        case Kind::ALLIANCES: return boards.RequestAllianceLeaderboard(from, to, std::move(callback));
        case Kind::WAR: return boards.RequestCWLeaderboardRange(mBoard.WarBoard, from, count, std::move(callback));
        default: return boards.RequestLeaderboard(mBoard.MapId, from, to, std::move(callback));
    }
}

void InfiniteLeaderboardComponent::Begin() {
    const Ref<LeaderboardRequestManager> boards = doors::RootView::Leaderboards();
    if (!boards) return;
    if (mOwnRank > 0 || mBoard.Is == Kind::TARGETS) return RequestRows(Start() - ROWS / 2);
    Take(RequestOwnRow(
        *boards, LeaderboardRequest::Callback::Make<&InfiniteLeaderboardComponent::ResponseOnOwnRow>(this)));
}

void InfiniteLeaderboardComponent::RequestAgain() {
    const Ref<LeaderboardRequestManager> boards = doors::RootView::Leaderboards();
    if (!boards || !mHasRows || mBoard.Is != Kind::WAR) return;
    Take(RequestOwnRow(
        *boards, LeaderboardRequest::Callback::Make<&InfiniteLeaderboardComponent::ResponseOnOwnRow>(this)));
}

void InfiniteLeaderboardComponent::RequestRows(int first) {
    const Ref<LeaderboardRequestManager> boards = doors::RootView::Leaderboards();
    if (!boards) return;
    const int last = mTotal > 0 ? std::max(mTotal - ROWS + 1, 1) : std::max(first, 1);
    first = std::clamp(first, 1, last);
    const int count = mTotal > 0 ? std::min(ROWS, mTotal - first + 1) : ROWS;
    mFirst = first;
    Take(Request(*boards, first, count,
        LeaderboardRequest::Callback::Make<&InfiniteLeaderboardComponent::ResponseOnRows>(this, first)));
}

// ---- Answers of the server ----

void InfiniteLeaderboardComponent::ResponseOnOwnRow(const LeaderboardResponse* response) {
    if (!response) return m_Wait->GiveUp();
    std::string own = Config::Inst().USER_ID;
    if (mBoard.Is == Kind::ALLIANCES) own = OwnAllianceId();
    if (mBoard.Is == Kind::WAR) own = mBoard.OwnRow;
    if (const int row = response->FindUser(own); row >= 0) {
        mOwnRank = std::max(response->GetRowIndex(row), response->GetRank(row));
        response->WriteToContext(row, *Context::Root().Get(std::string(NODE_PATH) + ".own"));
    } else Context::Root().SetItem(std::string(NODE_PATH) + ".own.rank", mOwnRank = 0);
    SetTotal(response->TotalNumRows);
    if (mHasRows) RequestRows(mFirst);
    else m_Wait->Ask(Call::Make<&InfiniteLeaderboardComponent::RequestRows>(this, Start() - ROWS / 2));
}

void InfiniteLeaderboardComponent::ResponseOnRows(const LeaderboardResponse* response, int first) {
    // `response` is null if the server hasn't answered. The rows are requested once more, and after that only when the
    // player scrolls.
    if (!response) {
        if (mHasRows && std::exchange(mUnanswered, first) != first) RequestRows(first);
        else mView->RequestAfterScroll();
        return m_Wait->GiveUp();
    }
    mUnanswered = 0;
    m_Wait->Finish();
    response->WriteAllToContext(*Context::Root().Get(NODE_PATH));
    if (!mBoard.OwnSide.empty())
        for (int row = 0; row < response->NumRows(); ++row)
            WarController::ShowSide(*Context::Root().Get(fmt::format("{}.{}", NODE_PATH, row)), mBoard.OwnSide);
    SetTotal(response->TotalNumRows);
    mView->SetOffset(first, response->NumRows());
    if (!std::exchange(mHasRows, true)) JumpTo(Start());
}

// ---- Scrolling ----

void InfiniteLeaderboardComponent::JumpTo(int rank) const { m_Table->JumpToItem(rank - 1); }

int InfiniteLeaderboardComponent::Start() const { return mIsFromTop ? 1 : std::max(mOwnRank, 1); }

void InfiniteLeaderboardComponent::JumpToTop() {
    mIsFromTop = !mHasRows;
    // If the list has no rows yet, its first rows will be those at the top, instead of those around the player's own
    // row.
    if (mIsFromTop) {
        if (mTotal > 0) m_Wait->Ask(Call::Make<&InfiniteLeaderboardComponent::RequestRows>(this, 1));
        else if (!m_Wait->IsWaiting()) m_Wait->OnAgainClick();
        return;
    }
    JumpTo(1);
    RequestRows(1);
}

void InfiniteLeaderboardComponent::LocatePlayer() {
    if (mOwnRank <= 0 || mOwnRank > mTotal) return;
    JumpTo(mOwnRank);
    RequestRows(mOwnRank - ROWS / 2);
}

// ---- One row ----

void InfiniteLeaderboardRow::OnCreate() {
    const auto* received = Data().Object<LeaderboardRowData>();
    int rank = 0;
    if (received) rank = received->GlobalPositionIndex;
    else if (!Data().Read(rank)) rank = 0;
    m_RankLabel->SetText(Context::Filled("[s0:,]", {ToText(rank)}));
    m_RankLabel->Object().SetActive(!received);
    m_Content->SetActive(received != nullptr);
    if (!received) return;
    m_Row->SetPath(
        "/" + std::string(InfiniteLeaderboardComponent::NODE_PATH) + "." + ToText(received->LocalContextIndex));
    const Context* ranked = Context::Root().Exists(m_Row->Path());
    const std::string who = ranked ? RankedRow::IdOf(*ranked) : "";
    // A press that began while this row showed another player mustn't count.
    if (std::exchange(mWho, who) != who) HitArea::NoteItemChange(Object());
}

void InfiniteLeaderboardRow::OnPlayerInfoButtonPressed() {
    if (m_Content->IsActive()) RankedRow::Open(*m_Row);
}

DESCRIBE(RankedRow)

std::string RankedRow::IdOf(const Context& ranked) {
    const bool isAlliance = ranked.GetValueOrElse("rowType", ILeaderboardRow::PLAYER) == ILeaderboardRow::ALLIANCE;
    return ranked.GetValueOrElse(isAlliance ? "allianceId" : "id", ranked.GetValueOrElse("playerId", ""));
}

void RankedRow::Open(ContextPathComponent& row) {
    const Context* ranked = Context::Root().Exists(row.FullContextPath());
    if (!ranked) return;
    const int type = ranked->GetValueOrElse("rowType", ILeaderboardRow::PLAYER);
    const std::string id = IdOf(*ranked);
    if (id.empty() || id == "0") return;
    if (type == ILeaderboardRow::PLAYER) OpenDialog<PlayerInfoInitData>(id);
    else if (type != ILeaderboardRow::SECTOR) OpenDialog<AllianceInfoInitData>(id);
}

}  // namespace qd
