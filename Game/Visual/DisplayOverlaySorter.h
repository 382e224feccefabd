#pragma once
#include "Platform/Base/Object.h"
#include <vector>

namespace qd {

class Camera;
class GfxDisplay;

// Shows developers where the texts of a map stand, and how near they are to the middle. Displays are told anew in each
// frame.
class DisplayOverlaySorter {
public:
    enum class Priority { Static, Dynamic, Count };
    void AddDisplay(Priority priority, GfxDisplay& display) {
        mDisplays[static_cast<size_t>(priority)].push_back(&display);
    }
    void Update(const Camera& gameCamera, float cameraMovement);  // from 0 to 1: nothing is shown while it moves
private:
    std::vector<WeakRef<GfxDisplay>> mDisplays[static_cast<size_t>(Priority::Count)];
};

}  // namespace qd
