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
    static bool CanBeBuilt(const Context& module);  // a definition, as far as the server has released it
private:
    Ref<GameState> mGameState;
    bool mRefreshModuleCount = false, mRefreshShipCount = false;
};

}  // namespace qd
