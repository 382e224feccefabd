#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Value.h"
#include <map>

namespace qd {

// The social service's data of one player: the requested fields, some of which may be missing.
struct PlayerGameInfo {
    std::string Id;
    Ref<ValueMap> Data;  // null: the service has sent no fields

    std::string Text(std::string_view field) const;  // empty: the field is missing
    int Number(std::string_view field) const;        // 0: the field is missing
    bool IsOnline() const { return Text("status") == "true"; }
    // Writes each field under its name, as a text, whatever type the service has sent. "status" is written as "online".
    void WriteToContext(Context& context) const;
};

// The answer to one query about players, which may come in several parts. It has the players' data by their ids.
class GameInfoResponse : public ZelObject {
public:
    std::string InvalidIds;  // players that the service doesn't know: "1,2,"
    bool LastPart = false;   // whether all parts have come
    std::map<std::string, PlayerGameInfo, std::less<>> Players;

    // Adds one part of the answer: the query's id, "true" for the last part, the invalid ids, and each player's fields
    // as JSON.
    void Load(std::span<const std::string_view> tokens);
    const PlayerGameInfo* GetPlayerInfo(std::string_view playerId) const;
    // Writes the player's fields. False: the answer doesn't have this player.
    [[nodiscard]] bool WriteToContext(std::string_view playerId, Context& context) const;
};

}  // namespace qd
