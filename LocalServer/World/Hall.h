#pragma once
#include "LocalServer/World/Definitions.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/ServerOptions.h"
#include "LocalServer/World/World.h"

namespace qd::server {

// What every room of the server is given: the world, its definitions, plan and options, and the means to send lines to
// players, as the rooms don't know their connections. It belongs to the network's thread.
class Hall {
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
        explicit Hold(Hall& hall) : mHall(hall) { ++mHall.mHolding; }
        ~Hold() {
            if (--mHall.mHolding == 0) mHall.SendHeld();
        }
        Hold(const Hold&) = delete;
    private:
        Hall& mHall;
    };
protected:
    ~Hall() = default;
    virtual void SendHeld() = 0;

    Definitions mDefinitions;
    MapPlan mPlan;
    World mWorld;
    ServerOptions mOptions;
    int mHolding = 0;
};

}  // namespace qd::server
