#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"

namespace qd {

enum class ViewType;

// Writes the values that the head-up display shows of the map: its name, and the coordinates in the middle of the
// screen. Widgets that are visible only over maps, or only in the base, use "hud.isOnMap" and "hud.isInBase".
class MapHud : public ZelBehaviour {
    DESCRIBED(MapHud, ZelBehaviour)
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
