#pragma once
#include "LocalServer/World/Definitions.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/Rules.h"
#include "LocalServer/World/World.h"

namespace qd::server {

// What every room of the server is given: the world, what is known of it, and the way up to the players, whose
// connections the rooms don't know. Network's thread.
class Hall {
public:
    World& GetWorld() { return mWorld; }
    MapPlan& GetPlan() { return mPlan; }
    const Definitions& GetDefinitions() const { return mDefinitions; }
    const Rules& GetRules() const { return mRules; }

    virtual void TellPlayer(Player& player, const std::string& lines) = 0;  // what has happened by itself
    enum class Devices { ALL, ASKING };  // that one whose lines are being handled; all, if it is none
    virtual void TellSocial(const Player& player, std::string_view line, Devices devices) = 0;
    virtual bool IsLearning(const Player& player) const = 0;  // a lesson goes on
    virtual void SaveSoon(Player& changed) = 0;
    // People wait for each other: what was said or given isn't lost with the server. Nobody is told of it before it is
    // written, so whoever kills the server takes back nothing that a player has seen.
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
