#pragma once
#include "Platform/Base/Object.h"

namespace qd {

class Context;
class GameState;

// Numbers of the base that the heads-up display shows. They are counted again once a frame at most. Main thread.
class BaseCounts {
public:
    explicit BaseCounts(Ref<GameState> gameState);
    ~BaseCounts();
    void RequestModuleCount() { mRefreshModuleCount = true; }
    void RequestShipCount() { mRefreshShipCount = true; }
    void CalculateUnbuiltModuleCount() const;  // "hud.availabletobuild", at once
    void CalculateShipCount() const;           // "hud.numShips", at once
    void Update();
    static bool HasRoomForShip();  // for one more: some servers limit how many a player may have

    // What can be built, by a building's definition.
    static bool CanBeBuilt(const Context& module);  // as far as the server has released it
    static bool HasRoom(const Context& module);     // for one more, now
    // Where the player gets it: a server may keep the gold mine for a rank, for the coin store or for later.
    enum class Seller { BASE, RANKS, COIN_STORE, NOBODY };
    static Seller SellerOf(const Context& module);
    static bool CanBuild(const Context& module);      // one more, now: its card offers that
    static bool IsOffered(const Context& module);     // it has a card in the list of buildings
    static int FreeFor(const Context& module);        // how many more its card offers, now or once more is researched
    static int CountUpgraded(const Context& module);  // buildings upgraded from it, which "max" leaves out
private:
    Ref<GameState> mGameState;
    bool mRefreshModuleCount = false, mRefreshShipCount = false;
};

}  // namespace qd
