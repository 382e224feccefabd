#pragma once
#include "Game/Comms/CommandText.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Sends requests to the services behind alliances, ranks, conversations, friends and other players' profiles. All
// messages from one service go to the function that `On` sets. Main thread.
//
//     doors::RootView::PelorixComms()->On("alli client ").Set<&AllianceController::Dispatch>(this);
class PelorixGatewayConnection : public Disposable {
    using Text = std::string_view;
public:
    static constexpr Text SERVICES[] = {
        "chat client ", "bproxy client ", "alli client ", "conv client ", "friend client ", "gi notif ", "gi resp "};

    explicit PelorixGatewayConnection(GameServiceProvider& gatewayComms);
    void Dispose() override;
    void Disconnect() { Dispose(); }

    // Returns the slot for the messages of a service, which is one of `SERVICES`. `text` doesn't contain the service's
    // name, and is valid only during the call.
    using Service = Slot<void(Text text)>;
    Service& On(Text service);

    void SendChatCommand(Text command);  // goes out through the base server
    // Sends a command that `AllianceMessage` has made.
    void SendAllianceManagerCommand(Text command) { Send("Alliance", "alliance_manager", Words("alli mngr", command)); }
    void SendLeaderboardCommand(Text command) { Send("Leaderboard", "leaderboard", Words("lbrd srv", command)); }
    void SendPrivateMessageCommand(Text convoId, Text command) {
        Send("Conversation", "conversation", Words("conv srv", convoId, command));
    }
    void SendSocialFriendsCommand(Text friendsId, Text command) {
        Send("Friends", "friendship", Words("friend srv", friendsId, command));
    }
    void SendGameInfoCommand(Text command) { Send("Game info", "gi", Words("gi clreq", command)); }

private:
    void OnPelorixResponse(Text text);
    void Send(Text what, Text taskType, Text line);
    bool CanSend(Text what, Text line) const;  // whether the line can be sent; logs the line, or why it can't

    Ref<GameServiceProvider> mGatewayProvider;
    std::array<Service, std::size(SERVICES) + 1> mServices;  // the last slot is for names that aren't in `SERVICES`
};

}  // namespace qd
