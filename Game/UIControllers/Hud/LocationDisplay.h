#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

enum class ViewType;

// Writes to the data tree which map is open, and which coordinates are in the middle of the screen. Also writes
// "hud.isOnMap" and "hud.isInBase", which show or hide widgets of the head-up display.
class LocationDisplay : public ZelBehaviour {
    DESCRIBED(LocationDisplay, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    static void ShowFor(ViewType view);
    void ResponseOnView(ViewType view) { ShowFor(view); }
    static void ShowPlace();
};

}  // namespace qd
