#pragma once
#include "Game/Doors/ViewType.h"
#include "Lib/Core/Worker/Worker.h"

namespace qd {

class CommonView;

// A request to show a view, for `doors::Views::RequestView`. `Make` creates the view, and holds what only this kind of
// view needs, such as the connection to its map:
//
//     .Make = [map = Connect(mapId)] { return New<SectorView>(map); }
struct ViewRequest {
    static constexpr int NO_MAP = -1;

    ViewType Kind = ViewType::None;
    int MapId = NO_MAP;  // the id of a planet or sector
    // Runs once the view is shown. Null for the view's own `DefaultSwitchWorker`.
    Ref<Worker> SwitchWorker = nullptr;
    // makes the view once the last one has ended; if this is empty, nothing is shown
    std::function<Ref<CommonView>()> Make = nullptr;
};

}  // namespace qd
