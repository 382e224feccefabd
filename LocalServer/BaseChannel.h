#pragma once
#include "Platform/Net/Network.h"
#include <string_view>

namespace qd::server {

class GatewaySession;
struct Base;

// Handles the lines that a client sends about its base: joining, showing the base, settings, and the orders of
// `BaseRules`. An unknown order gets an answer with a reason, so that no dialog waits for ever. Used only on the
// network's thread.
class BaseChannel {
public:
    explicit BaseChannel(GatewaySession& session) : mSession(session) {}
    void Handle(std::string_view line);
    bool IsShown() const { return mIsShown; }
    void Tell(std::string lines);
    // Removes the designs that this client hasn't finished. Call it when the client has disconnected.
    void DropDesigns() const;
private:
    friend struct BaseCommands;
    void HandleOrder(std::string_view line);
    Base& OwnBase() const;  // the player's base, with `Device` set to this client
    void LimitPlayTime();
    void TellMaintenance() const;
    inline static int sDevices = 0;
    const int mDevice = ++sDevices;
    GatewaySession& mSession;
    NetworkTimer mPlayTime;
    bool mHasJoined = false, mIsShown = false, mHasNews = false;
};

}  // namespace qd::server
