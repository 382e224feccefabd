#include "Game/Controllers/Queries/LeaderboardRow.h"
#include "Game/Utils/AllianceInfo.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Config.h"

namespace qd {

void PlayerLeaderboardItem::Load(std::string_view boardId, std::string_view, Tokens fields) {
    MapId = boardId;
    TokenReader reader(fields, 0);
    reader.Read(Id);
    if (int number = 0; !FromText(Id, number) || number <= 0) return;  // the server sends empty rows without a player
    SkippedToken allianceText;
    reader.Read(PlayerName);
    reader.Read(PlayerLevel);
    reader.Read(PlayerHomeMapId);
    reader.Read(PlayerScore);
    reader.Read(allianceText);
    reader.Read(PlayerProtectionRem);
    reader.Read(Rank);
    reader.Read(PlayerRankDelta);
    reader.Read(Index);
    reader.Read(PlayerVIPRank);
    AllianceInfo alliance;
    if (!FromText(fields[5], alliance)) alliance = {};
    PlayerAllianceId = alliance.Id;
    PlayerAllianceTag = alliance.Tag;
}

void PlayerLeaderboardItem::WriteToContext(Context& context) const {
    context.SetItem("rowType", PLAYER);
    context.SetItem("valid", IsValid() ? 1 : 0);
    context.SetPlainText("lbid", MapId);
    context.SetPlainText("id", Id.empty() ? "0" : Id);
    context.SetPlainText("name", PlayerName);
    context.SetItem("vip", VipPath(PlayerVIPRank));
    context.SetPlainText("allianceId", PlayerAllianceId);
    context.SetItem("level", PlayerLevel);
    context.SetItem("homeMapId", PlayerHomeMapId);
    context.SetItem("score", PlayerScore);
    context.SetItem("isProtected", PlayerProtectionRem > 0 ? 1 : 0);
    context.SetItem("rank", Rank);
    context.SetItem("rankDelta", PlayerRankDelta);
    context.SetItem("isPlayer", Id == Config::Inst().USER_ID ? 1 : 0);
}

void OldPlayerLeaderBoardItem::Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) {
    PlayerLeaderboardItem::Load(boardId, ownRowId, fields);
    if (IsValid()) PlayerName = AllianceInfo{.Id = PlayerAllianceId, .Tag = PlayerAllianceTag}.Before(PlayerName);
}

void SimpleLeaderboardItem::Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) {
    MapId = boardId;
    mOwnRowId = ownRowId;
    TokenReader reader(fields, 0);
    reader.Read(Id);
    reader.Read(Score);
    reader.Read(Rank);
    ProcessName(fields[0]);
}

void SimpleLeaderboardItem::WriteToContext(Context& context) const {
    context.SetItem("rowType", RowType());
    context.SetItem("valid", 1);
    context.SetPlainText("lbid", MapId);
    context.SetPlainText("id", Id);
    context.SetItem("score", Score);
    context.SetItem("rank", Rank);
    context.SetItem("isPlayer", !Id.empty() && Id == mOwnRowId ? 1 : 0);
    WriteName(context);
}

void SimpleLeaderboardItem::WriteDefaultsToContext(Context& context) const {
    context.SetItem("rowType", RowType());
    for (const char* key : {"valid", "score", "rank", "isPlayer"}) context.SetItem(key, 0);
    for (const char* key : {"lbid", "id"}) context.SetItem(key, "0");
    context.SetItem("name", "");
}

void SimpleAllianceLeaderboardItem::ProcessName(std::string_view rowId) {
    AllianceInfo alliance;
    if (!FromText(rowId, alliance)) alliance = {};
    Id = alliance.Id;
    Name = alliance.Name.empty() ? std::string() : alliance.Before(alliance.Name);
}

}  // namespace qd
