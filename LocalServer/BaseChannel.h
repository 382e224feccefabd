#pragma once
#include "Platform/Net/Network.h"
#include <string_view>

namespace qd::server {

class GatewaySession;

// What a client says about its base: joining, showing it, settings, and the orders of `BaseRules`. One that nobody
// knows is refused with a reason, so that no dialog waits for ever. Network's thread.
class BaseChannel {
public:
    explicit BaseChannel(GatewaySession& session) : mSession(session) {}
    void Handle(std::string_view line);
    bool IsShown() const { return mIsShown; }
    void Tell(std::string lines);
private:
    friend struct BaseCommands;
    void Order(std::string_view line);
    void LimitPlayTime();
    void TellMaintenance() const;
    GatewaySession& mSession;
    Deadline mPlayTime;
    bool mHasJoined = false, mIsShown = false, mHasNews = false;
};

}  // namespace qd::server
