#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

enum class ViewType;

// Writes what the HUD says of the shown map: its name, and the coordinates in the middle of the screen. Parts that
// are only there over maps, or only in the base, read "hud.isOnMap" and "hud.isInBase".
class MapDisplay : public ZelBehaviour {
    DESCRIBED(MapDisplay, ZelBehaviour)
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
