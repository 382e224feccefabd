#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Value.h"
#include <map>

namespace qd {

// What the social service tells of one player: the fields that were asked for, and perhaps not all of them.
struct PlayerGameInfo {
    std::string Id;
    Ref<ValueMap> Data;  // null when the service sent no fields

    std::string Text(std::string_view field) const;  // empty without it
    int Number(std::string_view field) const;        // 0 without it
    bool IsOnline() const { return Text("status") == "true"; }
    // Writes each field under its name, as a text, whatever type the service has sent. "status" becomes "online".
    void WriteToContext(Context& context) const;
};

// The answer to one query about players; it may come in several parts. Players are there by their ids.
class GameInfoResponse : public ZelObject {
public:
    std::string InvalidIds;  // players that the service doesn't know: "1,2,"
    bool LastPart = false;   // whether all parts have come
    std::map<std::string, PlayerGameInfo, std::less<>> Players;

    // A part: the query's id, "true" for the last one, the invalid ids, and each player's fields as JSON.
    void Load(std::span<const std::string_view> tokens);
    const PlayerGameInfo* GetPlayerInfo(std::string_view playerId) const;
    // Writes the player's fields. False if the answer doesn't have this player.
    [[nodiscard]] bool WriteToContext(std::string_view playerId, Context& context) const;
};

}  // namespace qd
