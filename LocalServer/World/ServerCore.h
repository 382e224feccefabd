#pragma once
#include "LocalServer/World/Definitions.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/ServerOptions.h"
#include "LocalServer/World/World.h"

namespace qd::server {

// What each part of the server is given: the players' data, the definitions, the plan of the maps, the options, and a
// way to send lines to players, as these parts don't know the connections. For the network's thread.
class ServerCore {
public:
    World& GetWorld() { return mWorld; }
    MapPlan& GetPlan() { return mPlan; }
    const Definitions& GetDefinitions() const { return mDefinitions; }
    const ServerOptions& GetOptions() const { return mOptions; }

    virtual void TellPlayer(Player& player, const std::string& lines) = 0;  // lines that no order of theirs has caused
    enum class Devices { ALL, ASKING };  // `ASKING`: the one whose line is being handled; all if none is
    virtual void TellSocial(const Player& player, std::string_view line, Devices devices) = 0;
    virtual bool IsLearning(const Player& player) const = 0;  // the player is in a lesson
    virtual void SaveSoon(Player& changed) = 0;
    // For what players say or give to each other. It is written before anybody is told, so a server that is killed
    // takes back nothing that a player has seen.
    virtual void SaveAtOnce() = 0;
    // While one exists, gateways hold back their lines, in case that the world must be saved first.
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
