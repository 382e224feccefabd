#pragma once
#include "Game/Comms/Base/IBaseMessenger.h"
#include "Game/Comms/Pelorix/IPelorixMessenger.h"
#include "Game/Comms/Sector/ISectorMessenger.h"
#include "Platform/Base/Object.h"

namespace qd {

// Writes down what the channels hand on: "base a|b", "map 9 a|b", "chat hello". A token without text is "(none)".
struct Messenger : ZelObject, IBaseMessenger, ISectorMessenger, IPelorixMessenger {
    using Text = std::string_view;
    void DispatchBase(std::span<const Text> tokens) override { Add("base", Join(tokens)); }
    void DispatchMeta(Text, std::span<const Text> tokens, int mapId) override { Add("map " + std::to_string(mapId), Join(tokens)); }
    void DispatchPrivateMessaging(Text text) override { Add("conversation", text); }
    void DispatchSocialFriends(Text text) override { Add("friends", text); }
    void DispatchChat(Text text) override { Add("chat", text); }
    void DispatchBProxy(Text text) override { Add("proxy", text); }
    void DispatchAlliance(Text text) override { Add("alliance", text); }
    void DispatchGameInfo(Text text) override { Add("info", text); }
    void DispatchOnlineStatus(Text text) override { Add("online", text); }

    std::string Heard;
private:
    static std::string Join(std::span<const Text> tokens) {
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
