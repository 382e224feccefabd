#pragma once
#include "Game/Audio/WarpAudioManager.h"
#include "Game/Controllers/Meta/MapWarps.h"

namespace qd {

class MetaController;

// Shows how fleets enter a map or leave it: a rift in space opens, and flashes when the fleet appears or disappears.
// The map's view owns and updates it.
class WarpEffects : public Disposable {
public:
    explicit WarpEffects(MetaController& map);
    void Dispose() override;
    void Update(float dt);
private:
    struct Waiting {  // a warp whose visible effect hasn't begun yet
        WeakRef<MetaWarpController> Warp;
        bool IsHeard = false;
    };
    void OnWarp(MetaWarpController& warp);
    void OnWarpCancel(std::string_view fleetId);
    bool Show(Waiting& waiting) const;  // returns true if the effect has begun, or is no longer needed
    Vector2 PlaceOf(const MetaWarpController& warp) const;
    MetaController& mMap;
    std::vector<Waiting> mWaiting;
    const Ref<WarpAudioManager> mSounds = New<WarpAudioManager>();
};

}  // namespace qd
