#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

enum class ViewType;

// What the display says of the map that the player looks at: its name and the place in the middle, or that of what is
// chosen. Parts that are only there over maps, or only in the base, ask "hud.isOnMap".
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
