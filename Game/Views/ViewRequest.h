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
    // what happens once it is there; null: the view's own `DefaultSwitchWorker`
    Ref<Worker> SwitchWorker = nullptr;
    std::function<Ref<CommonView>()> Make = nullptr;  // once the view before has gone; none shows nothing
};

}  // namespace qd
