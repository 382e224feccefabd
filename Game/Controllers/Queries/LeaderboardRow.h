#pragma once
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// A row of a ranking. Dialogs choose the layout of a row by its "rowType".
class ILeaderboardRow : public ZelObject {
public:
    static constexpr int PLAYER = 0, ALLIANCE = 1, SCORED_ALLIANCE = 2, SECTOR = 3;  // values of "rowType"
    std::string MapId, Id;  // the ranking's id, and the id of this row's player, alliance or sector
    // `Index` is the row's position in the whole ranking, from 1 on. Rows with equal scores have the same `Rank`.
    int Index = 0, Rank = 0;

    // `ownRowId` is the id of the player's own row. Throws `BadLine`.
    virtual void Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) = 0;
    virtual void WriteToContext(Context& context) const = 0;
    virtual void WriteDefaultsToContext(Context& context) const = 0;
};

// A player in the ranking of a war.
class PlayerLeaderboardItem : public ILeaderboardRow {
public:
    std::string PlayerName, PlayerVIPRank, PlayerAllianceId, PlayerAllianceTag;
    int PlayerLevel = 0, PlayerHomeMapId = 0, PlayerScore = 0, PlayerProtectionRem = 0, PlayerRankDelta = 0;

    void Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) override;
    void WriteToContext(Context& context) const override;
    void WriteDefaultsToContext(Context& context) const override { WriteDefaultsToContextStatic(context); }
    static void WriteDefaultsToContextStatic(Context& context) {
        New<PlayerLeaderboardItem>()->WriteToContext(context);
    }
    bool IsValid() const { return !Id.empty() && !PlayerName.empty(); }
};

// A player in the ranking of a planet or sector. `PlayerName` begins with the tag of the player's alliance.
class OldPlayerLeaderBoardItem : public PlayerLeaderboardItem {
public:
    void Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) override;
};

// A row that has only a name and a score.
class SimpleLeaderboardItem : public ILeaderboardRow {
public:
    std::string Name;
    int Score = 0;

    void Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) override;
    void WriteToContext(Context& context) const override;
    void WriteDefaultsToContext(Context& context) const override;
protected:
    virtual int RowType() const = 0;
    virtual void ProcessName(std::string_view rowId) = 0;
    virtual void WriteName(Context& context) const { context.SetPlainText("name", Name); }
private:
    std::string mOwnRowId;
};

class SectorLeaderboardItem : public SimpleLeaderboardItem {
    int RowType() const override { return SECTOR; }
    void ProcessName(std::string_view) override { Name = "[/s.civil_war_lb_sector_row]"; }
    // Doesn't use `SetPlainText`, since the name contains a placeholder for the sector's id.
    void WriteName(Context& context) const override { context.SetItem("name", Name); }
};

class SimpleAllianceLeaderboardItem : public SimpleLeaderboardItem {
    int RowType() const override { return SCORED_ALLIANCE; }
    void ProcessName(std::string_view rowId) override;
};

}  // namespace qd
