#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Worker/Worker.h"

namespace qd {

class CommonView;

// A view that is asked for, with all that it begins with: `doors::Views::RequestView(ViewRequest{.Kind =
// ViewType::Sector, ...})`. `Make` holds what only the view needs, such as the connections to its map:
//
//     .Make = [map = Connect(mapId)] { return New<SectorView>(map); }
//
// Connections end with the last `Ref` to them, so a request that is dropped gives them back by itself.
struct ViewRequest {
    static constexpr int NO_MAP = -1;

    ViewType Kind = ViewType::None;
    int MapId = NO_MAP;  // of a planet or sector
    // What happens once the view is there. Null: the view's own `DefaultSwitchWorker`.
    Ref<Worker> SwitchWorker = nullptr;
    // makes the view once the last one has gone; without it, nothing is shown
    std::function<Ref<CommonView>()> Make = nullptr;
};

}  // namespace qd
