#pragma once
#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Controllers/Queries/LeaderboardResponse.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

// A kind of record that servers send about other people, with the function that reads it. A fuzz test uses this table,
// too.
struct SocialRecord {
    std::string_view Name, Example;  // in the example, the person's name is ">/s.ok [b]"
    char Between = ';';              // the character between two fields
    size_t Least = 0;                // the smallest number of fields
    std::vector<size_t> Numbers = {};
    // returns what the game shows of the record; throws `BadLine`
    std::string (*Read)(std::string_view text) = nullptr;
};

inline std::string FirstRowOf(const LeaderboardResponse& response) {
    const auto node = New<ContextMap>();
    response.WriteAllToContext(*node);
    return node->Get("0")->GetValueOrElse("name", "");
}

inline const SocialRecord SOCIAL_RECORDS[] = {
    {"a friend", "100:1:59:>/s.ok [b]:7|ABC|Lamps:5:0:0:0", ':', 9, {1, 2, 8},
        [](std::string_view text) { return FriendshipInfo::Read(text).Name; }},
    {"a player in a conversation", "100:>/s.ok [b]:7:en:1:5000:gold", ':', 7, {4, 5},
        [](std::string_view text) { return ConversationPlayInfo::Read(text).Name; }},
    {"a player in a ranking", "lbrd,1200,query,25,101;>/s.ok [b];5;1200;900;77:ABC;0;4;-1;3;gold", ';', 3, {2, 4},
        [](std::string_view text) { return FirstRowOf(LeaderboardResponse::FromLine(Split(text, ','))); }},
    {"an alliance in a list", "12|>/s.ok [b]|LAMP|1|9|480|1|de_DE", '|', 7, {4, 5, 6},
        [](std::string_view text) {
            return FirstRowOf(LeaderboardResponse::FromAlliances("", 1, "[" + std::string(text) + "]"));
        }},
    {"an alliance", ">/s.ok [b]|LAMP|1|9|480|1|de_DE|Soup | and lamps", '|', 7, {3, 4, 5},
        [](std::string_view text) {
            const auto node = New<ContextMap>();
            AllianceInfoFull::Read(text, AllianceInfoFull::Description::INCLUDED).WriteToContext(*node);
            return node->Process("[name]");
        }},
    {"a player's profile", R"({"7": {"playerName": ">/s.ok [b]", "playerLevel": 5}})", '\0', 1, {},
        [](std::string_view text) {
            const auto response = New<GameInfoResponse>();
            response->Load(std::array<std::string_view, 4>{"1", "true", "", text});
            const auto place = New<ContextMap>();
            for (const auto& [id, player] : response->Players) player.WriteToContext(*place);
            return place->GetValueOrElse("playerName", "");
        }},
};

}  // namespace qd
