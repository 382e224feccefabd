#pragma once
#include <string_view>

namespace qd {

// A layer of a view's picture. A view lists its layers from the back to the front. Drawn objects find their layer by
// its name (`Gfx::GetViewport`).
struct ViewLayer {
    // how often the sprites of a layer are updated; `HIGH` and `LOW` depend on the device
    enum Refresh { EACH_FRAME, HIGH, LOW };
    enum Sorting { AS_MADE, BY_DEPTH };  // which of its sprites cover others: those made last, or the nearest ones
    enum Scene { BUILDING = 16, SHIP = 17, FX = 18, SOLAR_SYSTEM = 20, FLEET = 21 };
    enum Camera { ENTITIES, DEPTH };  // which of the view's `Cameras` draws the layer

    std::string_view Name;
    int CullingLayer;
    Refresh IsRenewed = EACH_FRAME;
    Sorting Sorts = AS_MADE;
    float Near = 0, Far = 0;  // depths of its sprites
    Camera SeenBy = ENTITIES;
};

}  // namespace qd
