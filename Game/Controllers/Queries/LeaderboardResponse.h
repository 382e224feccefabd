#pragma once
#include "Game/Controllers/Queries/LeaderboardRow.h"

namespace qd {

// A page of a ranking: of all players on a map, of all alliances, or of a war.
class LeaderboardResponse {
public:
    std::string MapId, OriginalQuery;  // the ranking's id, and the request that the server has answered
    int TotalNumRows = 0;
    std::vector<Ref<ILeaderboardRow>> Rows;

    // Reads a line that begins with "lbrd". The server sends such lines for the rankings of maps and wars. Throws
    // `BadLine`.
    static LeaderboardResponse FromLine(Tokens line);
    // Reads a page of the ranking of all alliances: "[ROW:ROW]". Throws `BadLine`.
    static LeaderboardResponse FromAlliances(std::string_view query, int total, std::string_view results);

    int NumRows() const { return static_cast<int>(Rows.size()); }
    int FindUser(std::string_view id) const;  // the row with this player, alliance or sector; -1: there is none
    int GetRank(int row) const { return Rows[static_cast<size_t>(row)]->Rank; }
    int GetRowIndex(int row) const { return Rows[static_cast<size_t>(row)]->Index; }
    void WriteToContext(int row, Context& context) const { Rows[static_cast<size_t>(row)]->WriteToContext(context); }
    void WriteAllToContext(Context& context) const;  // the keys of the rows are "0", "1" and so on
};

}  // namespace qd
