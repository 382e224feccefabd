#pragma once
#include "LocalServer/World/Definitions.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/ServerOptions.h"
#include "LocalServer/World/World.h"

namespace qd::server {

// What all parts of the server share: the players' data, the definitions, the plan of the maps, the options, and
// functions that send lines to players. Used only on the network's thread.
class ServerCore {
public:
    World& GetWorld() { return mWorld; }
    MapPlan& GetPlan() { return mPlan; }
    const Definitions& GetDefinitions() const { return mDefinitions; }
    const ServerOptions& GetOptions() const { return mOptions; }

    // Sends lines that aren't the answer to an order.
    virtual void TellPlayer(Player& player, const std::string& lines) = 0;
    // `ASKING`: only the device whose line is being handled; if there is none, all devices
    enum class Devices { ALL, ASKING };
    virtual void TellSocial(const Player& player, std::string_view line, Devices devices) = 0;
    virtual bool IsLearning(const Player& player) const = 0;
    virtual void SaveSoon(Player& changed) = 0;
    // Saves the world before clients get their answers. Used for letters, gifts and the like.
    virtual void SaveAtOnce() = 0;
    // While a `Hold` exists, lines for clients are collected, since the world may have to be saved before they are
    // sent.
    class Hold {
    public:
        explicit Hold(ServerCore& core) : mCore(core) { ++mCore.mHolding; }
        ~Hold() {
            if (--mCore.mHolding == 0) mCore.SendHeld();
        }
        Hold(const Hold&) = delete;
    private:
        ServerCore& mCore;
    };
protected:
    ~ServerCore() = default;
    virtual void SendHeld() = 0;

    Definitions mDefinitions;
    MapPlan mPlan;
    World mWorld;
    ServerOptions mOptions;
    int mHolding = 0;
};

}  // namespace qd::server
