#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Utils/VipPath.h"
#include "Platform/Base/Json.h"

namespace qd {

std::string PlayerGameInfo::Text(std::string_view field) const {
    const Value* value = Data ? Data->Find(field) : nullptr;
    return value ? ToText(*value) : std::string();
}

int PlayerGameInfo::Number(std::string_view field) const {
    const Value* value = Data ? Data->Find(field) : nullptr;
    int number = 0;
    return value && value->Read(number) ? number : 0;
}

void PlayerGameInfo::WriteToContext(Context& context) const {
    context.SetPlainText("id", Id);
    if (!Data) return;
    for (const auto& [name, value] : Data->Items) {
        // skips names with a dot, as these would be paths to other nodes
        if (name.empty() || name.find('.') != name.npos) continue;
        if (name == "playerVIPRank") context.SetItem(name, VipPath(ToText(value)));
        else if (name == "status") context.SetItem("online", IsOnline() ? "1" : "0");
        else if (!value.IsNone()) context.SetPlainText(name, ToText(value));
    }
}

void GameInfoResponse::Load(std::span<const std::string_view> tokens) {
    if (tokens.size() < 4) throw Error("An answer about players has " + ToText(tokens.size()) + " of 4 fields");
    if (!tokens[2].empty()) (InvalidIds += tokens[2]) += ',';
    Json players;
    if (ParseJson(tokens[3], players) && players.is_object())
        for (const auto& [id, fields] : players.items())
            Players[id] = {.Id = id, .Data = ToValue(fields).Object<ValueMap>()};
    LastPart = tokens[1] == "true";
}

const PlayerGameInfo* GameInfoResponse::GetPlayerInfo(std::string_view playerId) const {
    const auto found = Players.find(playerId);
    return found == Players.end() ? nullptr : &found->second;
}

bool GameInfoResponse::WriteToContext(std::string_view playerId, Context& context) const {
    const PlayerGameInfo* player = GetPlayerInfo(playerId);
    if (player) player->WriteToContext(context);
    return player != nullptr;
}

}  // namespace qd
