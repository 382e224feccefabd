/*
 * Gathers what several connections deliver in one string, so that a test can compare the order
 * across channels, too. Listening to a connection makes this object its handler, and each handler
 * formats its input and has one function append it as a line. The text "throw" makes that function
 * throw instead, which shows a test how a failing handler is dealt with.
 */
#pragma once
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"

namespace qd {

// Records what channels receive, as "base a|b", "map 9 a|b" or "chat hello". An empty token is "(none)".
struct Messenger : ZelObject {
    using Text = std::string_view;
    void ListenTo(BaseGatewayConnection& base) { base.OnLine.Set<&Messenger::OnBase>(this); }
    void ListenTo(SectorGatewayConnection& maps) { maps.OnLine.Set<&Messenger::OnMap>(this); }
    // The space at the end belongs to each prefix, so "chat clienthello" matches none of them.
    void ListenTo(PelorixGatewayConnection& social) {
        social.On("chat client ").Set<&Messenger::OnChat>(this);
        social.On("bproxy client ").Set<&Messenger::OnProxy>(this);
        social.On("alli client ").Set<&Messenger::OnAlliance>(this);
        social.On("conv client ").Set<&Messenger::OnConversation>(this);
        social.On("friend client ").Set<&Messenger::OnFriends>(this);
        social.On("gi notif ").Set<&Messenger::OnPresence>(this);
        social.On("gi resp ").Set<&Messenger::OnInfo>(this);
    }
    std::string Heard;
private:
    void OnBase(Tokens line) { Add("base", Join(line)); }
    void OnMap(Tokens line, int mapId) { Add("map " + std::to_string(mapId), Join(line)); }
    void OnChat(Text text) { Add("chat", text); }
    void OnProxy(Text text) { Add("proxy", text); }
    void OnAlliance(Text text) { Add("alliance", text); }
    void OnConversation(Text text) { Add("conversation", text); }
    void OnFriends(Text text) { Add("friends", text); }
    void OnPresence(Text text) { Add("online", text); }
    void OnInfo(Text text) { Add("info", text); }
    // Needs at least one token, as substr(1) throws for an empty text. A null token becomes
    // (none), while an empty one leaves nothing between the bars.
    static std::string Join(Tokens tokens) {
        std::string text;
        for (Text token : tokens) (text += '|') += token.data() ? token : "(none)";
        return text.substr(1);
    }
    void Add(Text what, Text text) {
        if (text == "throw") throw std::runtime_error("a handler's own fault");
        ((((Heard += what) += ' ') += text) += '\n');
    }
};

}  // namespace qd
