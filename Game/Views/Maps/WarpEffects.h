#pragma once
#include "Game/Controllers/Meta/MapWarps.h"

namespace qd {

class MetaController;

// Fleets that come to a map or leave it: space opens, and flashes when they are there or gone. A job of the map's view.
class WarpEffects : public Disposable {
public:
    explicit WarpEffects(MetaController& map);
    void Update(float dt);
private:
    void OnWarp(MetaWarpController& warp);
    void OnWarpCancel(std::string_view fleetId);
    std::vector<WeakRef<MetaWarpController>> mWaiting;  // their effects begin shortly before the flash
};

}  // namespace qd
