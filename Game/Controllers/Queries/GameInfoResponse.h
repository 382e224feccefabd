#pragma once
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Value.h"
#include <map>

namespace qd {

// What the social service has sent about a player. Requested fields may be missing.
struct PlayerGameInfo {
    std::string Id;
    Ref<ValueMap> Data;  // null: the service has sent no fields

    std::string Text(std::string_view field) const;  // empty if the field is missing
    int Number(std::string_view field) const;        // 0 if the field is missing
    bool IsOnline() const { return Text("status") == "true"; }
    // Writes each field under its own name, always as a text. Only the field "status" gets another name: "online".
    void WriteToContext(Context& context) const;
};

// The answer to a question about players. The service may send it in several parts.
class GameInfoResponse : public ZelObject {
public:
    std::string InvalidIds;  // ids that the service doesn't know, with a comma after each
    bool LastPart = false;   // all parts have come
    std::map<std::string, PlayerGameInfo, std::less<>> Players;

    // Adds a part of the answer. `tokens` are the question's id, "true" for the last part, the unknown ids, and the
    // players' fields as JSON.
    void Load(std::span<const std::string_view> tokens);
    const PlayerGameInfo* GetPlayerInfo(std::string_view playerId) const;
    // Writes the player's fields. Returns false if the answer has nothing about this player.
    [[nodiscard]] bool WriteToContext(std::string_view playerId, Context& context) const;
};

}  // namespace qd
