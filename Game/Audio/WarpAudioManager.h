#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// The sounds of one fleet's warp, and how much of the warp is over when the map first shows it.
struct WarpSounds {
    std::string Id;
    Vector3 Position{0};
    float Progress = 0;                        // from 0 to 1
    float Duration = 0;                        // seconds that the whole warp takes
    std::string StartBank, WarpBank, EndBank;  // `StartBank` and `EndBank` may be empty
};

// The sounds of fleets that warp into a map and out of it. It belongs to the map's view, and its sounds end with that
// view. Main thread.
class WarpAudioManager : public Disposable {
public:
    void PlayStaticWarpSound(const WarpSounds& warp);  // plays `WarpBank` once
    // Plays `StartBank` if the warp has just begun, then `WarpBank`, whose pitch and volume follow the warp's progress,
    // and `EndBank` at its end.
    void PlayDynamicWarpSound(const WarpSounds& warp);
    void StopWarpSound(std::string_view id);
    void CancelWarpSound(std::string_view id);  // for a warp that doesn't take place: `EndBank` isn't played
    void StopAllSounds();
    void Dispose() override;

private:
    struct WarpAudioInfo {
        WarpSounds Warp;
        Ref<SoundInitParams> Sound;
        bool WarpCancelled = false;
    };
    Ref<SoundInitParams> PlayAt(std::string_view bank, const Vector3& position);
    void OnDynamicWarpSoundPlayed(SoundObject& sound, double shownAt);
    void OnDynamicWarpSoundDisposed(SoundObject& sound);
    WarpAudioInfo* Find(std::string_view id);

    std::vector<WarpAudioInfo> mDynamicWarpInfos;
    std::vector<Ref<SoundInitParams>> mStaticSounds;
};

}  // namespace qd
