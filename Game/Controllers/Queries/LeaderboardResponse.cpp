#include "Game/Controllers/Queries/LeaderboardResponse.h"
#include "Game/Controllers/Queries/AllianceRecords.h"

namespace qd {

// One kind of ranking in a war. The ranking's id begins with `Prefix`. The id of the player's own row is at
// "leaderboard.KEY" in the data tree. KEY is the ranking's id, with `OwnRowPrefix` in place of `Prefix`.
struct WarBoard {
    std::string_view Prefix, OwnRowPrefix;
    Ref<ILeaderboardRow> (*NewRow)();
};
template <class T> static Ref<ILeaderboardRow> NewRow() { return New<T>(); }
static constexpr WarBoard WAR_BOARDS[] = {
    {"PC_", "PC_", NewRow<PlayerLeaderboardItem>},
    {"PA_", "PA_", NewRow<PlayerLeaderboardItem>},
    {"SC_", "SW_", NewRow<SectorLeaderboardItem>},
    {"AC_", "AW_", NewRow<SimpleAllianceLeaderboardItem>},
    {"AA_", "AW_", NewRow<SimpleAllianceLeaderboardItem>},
    {"IA_", "AW_", NewRow<SimpleAllianceLeaderboardItem>},
};
// the id of this ranking is the map's number
static constexpr WarBoard MAP_BOARD{"", "", NewRow<OldPlayerLeaderBoardItem>};

LeaderboardResponse LeaderboardResponse::FromLine(Tokens line) {
    LeaderboardResponse response;
    TokenReader reader(line, 1);
    reader.Read(response.MapId);
    reader.Read(response.OriginalQuery);
    reader.Read(response.TotalNumRows);
    const std::string_view id = response.MapId;
    const auto found = std::ranges::find_if(
        WAR_BOARDS, [&](const WarBoard& board) { return id.starts_with(board.Prefix); });
    const WarBoard& board = found == std::end(WAR_BOARDS) ? MAP_BOARD : *found;
    const std::string ownRow = "leaderboard." + std::string(board.OwnRowPrefix)
        + std::string(id.substr(board.Prefix.size()));
    const std::string ownRowId = Context::Root().GetValueOrElse(ownRow, "");
    for (const std::string_view row : line.subspan(4)) {
        response.Rows.push_back(board.NewRow());
        response.Rows.back()->Load(id, ownRowId, Split(row, ';'));
    }
    return response;
}

LeaderboardResponse LeaderboardResponse::FromAlliances(std::string_view query, int total, std::string_view results) {
    LeaderboardResponse response;
    response.OriginalQuery = query;
    response.TotalNumRows = total;
    for (Ref<AllianceSearchResult>& row : AllianceSearchResult::GenerateSearchResults(results))
        response.Rows.push_back(std::move(row));
    return response;
}

int LeaderboardResponse::FindUser(std::string_view id) const {
    const auto found = std::ranges::find_if(Rows, [&](const auto& row) { return row->Id == id; });
    return found == Rows.end() ? -1 : static_cast<int>(found - Rows.begin());
}

void LeaderboardResponse::WriteAllToContext(Context& context) const {
    for (int row = 0; row < NumRows(); ++row)
        if (const Ref<Context> child = context.Get(ToText(row))) WriteToContext(row, *child);
}

}  // namespace qd
