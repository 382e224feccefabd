#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Queries/GameInfoResponse.h"
#include "Game/Controllers/Queries/LeaderboardResponse.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

// Everything that services tell of other people, each by its own reader. What can't be read is refused by `BadLine`.
FUZZ(SocialRecords) {
    static constexpr void (*READERS[])(std::string_view text) = {
        [](std::string_view text) { FriendshipInfo::Read(text); },
        [](std::string_view text) { ConversationPlayInfo::Read(text); },
        [](std::string_view text) {
            LeaderboardResponse::FromLine(Split(text, ',')).WriteAllToContext(*New<ContextMap>());
        },
        [](std::string_view text) {
            LeaderboardResponse::FromAlliances("", 0, text).WriteAllToContext(*New<ContextMap>());
        },
        [](std::string_view text) {
            const auto response = New<GameInfoResponse>();
            response->Load(std::array<std::string_view, 4>{"1", "true", "", text});
            for (const auto& [id, player] : response->Players) player.WriteToContext(*New<ContextMap>());
        },
    };

    const std::string_view text = TextOf(bytes);
    if (text.empty()) return;
    try {
        READERS[static_cast<uint8_t>(text[0]) % std::size(READERS)](text.substr(1));
    } catch (const BadLine&) {  // refused
    }
}

}  // namespace qd
