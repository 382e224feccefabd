#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// A sound that goes on at a place of a map, such as the hum of a star.
class MapLoop : public Disposable {
public:
    explicit MapLoop(std::string_view bank);
    void Dispose() override;             // it fades out
    void SetPlace(const Vector2& seen);  // in each frame; the first one begins it
private:
    const Ref<SoundInitParams> mSound;
    double mNextTry = 0;  // seconds; a try fails while all channels are taken
};

}  // namespace qd
