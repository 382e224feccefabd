#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

// Moves the audio listener with the camera of the view that is shown. The listener moves away from the map as the
// camera zooms out.
class AudioCameraPositionTracker : public ZelBehaviour {
    DESCRIBED(AudioCameraPositionTracker, ZelBehaviour)
    FIELD(float, MinDistance) = 100;
    FIELD(float, MaxDistance) = 3000;
    DESCRIBED_END
private:
    void OnLateFrame() override;
};

}  // namespace qd
