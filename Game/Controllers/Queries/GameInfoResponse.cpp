#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/Json.h"

namespace qd {

void IGameInfoResponse::Load(std::span<const std::string_view> tokens) {
    if (tokens.size() < 4) throw Error("An answer about players has " + ToText(tokens.size()) + " of 4 fields");
    if (!tokens[2].empty()) (InvalidIds += tokens[2]) += ',';
    Json players;
    if (ParseJson(tokens[3], players) && players.is_object())
        for (const auto& [id, fields] : players.items()) {
            Ref<IPlayerGameInfo>& player = mData[id];
            if (!player) player = NewRecord();
            player->Load(id, ToValue(fields).Object<ValueMap>());
        }
    LastPart = tokens[1] == "true";
}

std::vector<std::string> IGameInfoResponse::PlayerIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, player] : mData) ids.push_back(id);
    return ids;
}

IPlayerGameInfo* IGameInfoResponse::GetPlayerInfo(std::string_view playerId) const {
    const auto found = mData.find(playerId);
    return found == mData.end() ? nullptr : found->second.Get();
}

const ValueMap* IGameInfoResponse::GetPlayerData(std::string_view playerId) const {
    const IPlayerGameInfo* player = GetPlayerInfo(playerId);
    return player ? player->Data() : nullptr;
}

Value IGameInfoResponse::GetFieldForPlayer(
    std::string_view playerId, std::string_view fieldName, Value defaultValue) const {
    const ValueMap* data = GetPlayerData(playerId);
    const Value* value = data ? data->Find(fieldName) : nullptr;
    return value ? *value : defaultValue;
}

bool IGameInfoResponse::WriteToContext(std::string_view playerId, Context& context) const {
    const IPlayerGameInfo* player = GetPlayerInfo(playerId);
    if (player) player->WriteToContext(context);
    return player != nullptr;
}

void IGameInfoResponse::WriteAllToContext(Context& context) const {
    for (const auto& [id, player] : mData)
        if (const Ref<Context> child = context.Get(id)) player->WriteToContext(*child);
}

void IGameInfoResponse::WriteAllToContextList(Context& list) const {
    for (const auto& [id, player] : mData) {
        const auto element = New<ContextMap>();
        player->WriteToContext(*element);
        list.SetItem(IContextList::ADD_TO_LIST_STR, element);
    }
}

}  // namespace qd
