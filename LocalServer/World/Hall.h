#pragma once
#include "LocalServer/World/Definitions.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/Rules.h"
#include "LocalServer/World/World.h"

namespace qd::server {

// What every room of the server is given: the world, what is known of it, and the way up to the players, whose
// connections the rooms don't know. It belongs to the network's thread.
class Hall {
public:
    World& GetWorld() { return mWorld; }
    MapPlan& GetPlan() { return mPlan; }
    const Definitions& GetDefinitions() const { return mDefinitions; }
    const Rules& GetRules() const { return mRules; }

    virtual void TellPlayer(Player& player, const std::string& lines) = 0;  // what no order of theirs has caused
    enum class Devices { ALL, ASKING };  // `ASKING`: the one whose line is being handled; all if none is
    virtual void TellSocial(const Player& player, std::string_view line, Devices devices) = 0;
    virtual bool IsLearning(const Player& player) const = 0;  // a lesson goes on
    virtual void SaveSoon(Player& changed) = 0;
    // For what players say or give to each other. It is written before anybody is told, so a server that is killed
    // takes back nothing that a player has seen.
    virtual void SaveAtOnce() = 0;
    // While it exists, gateways keep what they are to say, in case that it must be saved first.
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
    Rules mRules;
    int mHolding = 0;
};

}  // namespace qd::server
