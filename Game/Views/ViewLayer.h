#pragma once
#include <string_view>

namespace qd {

// A layer of a view's picture: what is drawn finds it by its name (`Gfx::GetViewport`). A view lists its own from the
// back to the front.
struct ViewLayer {
    enum Refresh { EACH_FRAME, HIGH, LOW };  // how often its sprites are renewed; the last two depend on the device
    enum Sorting { AS_MADE, BY_DEPTH };      // which of its sprites cover others
    enum Scene { BUILDING = 16, SHIP = 17, FX = 18, SOLAR_SYSTEM = 20, FLEET = 21 };
    enum Camera { ENTITIES, DEPTH };  // the one of `Cameras` that draws it

    std::string_view Name;
    int CullingLayer;
    Refresh IsRenewed = EACH_FRAME;
    Sorting Sorts = AS_MADE;
    float Near = 0, Far = 0;  // depths of its sprites
    Camera SeenBy = ENTITIES;
};

}  // namespace qd
