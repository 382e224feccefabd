#pragma once
#include "Platform/Base/Object.h"

namespace qd {

class Context;
class GameState;

// Counts ships and buildings for the heads-up display, once a frame at most. Main thread.
class BaseCounts {
public:
    explicit BaseCounts(Ref<GameState> gameState);
    ~BaseCounts();
    void RequestModuleCount() { mRefreshModuleCount = true; }
    void RequestShipCount() { mRefreshShipCount = true; }
    void CalculateUnbuiltModuleCount() const;  // writes "hud.availabletobuild" at once
    void CalculateShipCount() const;           // writes "hud.numShips" at once
    void Update();
    static bool HasRoomForShip();  // some servers limit how many ships a player may have

    // In the functions below, `module` is the definition of a building.
    static bool CanBeBuilt(const Context& module);  // the server has released the building
    static bool HasRoom(const Context& module);     // the player may have one more of this building now
    // Who sells the building. Only the gold mine can have another seller than the base.
    enum class Seller { BASE, RANKS, COIN_STORE, NOBODY };
    static Seller SellerOf(const Context& module);
    // the player can build one more now, and the base sells it
    static bool CanBuild(const Context& module);
    static bool IsOffered(const Context& module);  // the list of buildings has a card for this building
    // how many more of this building the player may have; 0: the list doesn't show it
    static int FreeFor(const Context& module);
    // How many buildings of this kind have a higher level than `module`. They don't count towards the limit "max" of
    // `module`.
    static int CountUpgraded(const Context& module);
private:
    Ref<GameState> mGameState;
    bool mRefreshModuleCount = false, mRefreshShipCount = false;
};

}  // namespace qd
