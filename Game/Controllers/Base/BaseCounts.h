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
    void CalculateUnbuiltModuleCount() const;  // writes "hud.availabletobuild" at once
    void CalculateShipCount() const;           // writes "hud.numShips" at once
    void Update();
    static bool HasRoomForShip();  // for one more ship: some servers limit how many a player may have

    // Whether a building can be built. `module` is its definition.
    static bool CanBeBuilt(const Context& module);  // the server has released it
    static bool HasRoom(const Context& module);     // the player may have one more now
    // Who sells the building: a server may keep the gold mine for a rank, for the coin store or for later.
    enum class Seller { BASE, RANKS, COIN_STORE, NOBODY };
    static Seller SellerOf(const Context& module);
    // the player can build one more now, and gets it from the base itself
    static bool CanBuild(const Context& module);
    static bool IsOffered(const Context& module);  // it has a card in the list of buildings
    static int FreeFor(const Context& module);     // how many more the player may have; 0: it has no card
    // how many were upgraded to a higher level; "max" doesn't count those
    static int CountUpgraded(const Context& module);
private:
    Ref<GameState> mGameState;
    bool mRefreshModuleCount = false, mRefreshShipCount = false;
};

}  // namespace qd
