#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// A sound that plays continuously at a place of a map, such as the hum of a star.
class MapSoundLoop : public Disposable {
public:
    explicit MapSoundLoop(std::string_view bank);
    void Dispose() override;             // the sound fades out
    void SetPlace(const Vector2& seen);  // to be called in each frame; the first call starts the sound
private:
    const Ref<SoundInitParams> mSound;
    double mNextTry = 0;  // when to try again if the sound couldn't start, in seconds
};

}  // namespace qd
