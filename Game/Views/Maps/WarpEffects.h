#pragma once
#include "Game/Audio/WarpAudioManager.h"
#include "Game/Controllers/Meta/MapWarps.h"

namespace qd {

class MetaController;

// Shows fleets that come to a map or leave it: space opens, and flashes when they are there or gone. A jump is heard
// from its beginning, the others with the flash. The map's view owns and updates it.
class WarpEffects : public Disposable {
public:
    explicit WarpEffects(MetaController& map);
    void Dispose() override;
    void Update(float dt);
private:
    struct Waiting {  // a warp whose effect hasn't begun: that is shortly before the flash
        WeakRef<MetaWarpController> Warp;
        bool IsHeard = false;
    };
    void OnWarp(MetaWarpController& warp);
    void OnWarpCancel(std::string_view fleetId);
    bool Show(Waiting& waiting) const;  // true: its effect has begun, or isn't needed any more
    Vector2 PlaceOf(const MetaWarpController& warp) const;
    MetaController& mMap;
    std::vector<Waiting> mWaiting;
    const Ref<WarpAudioManager> mSounds = New<WarpAudioManager>();
};

}  // namespace qd
