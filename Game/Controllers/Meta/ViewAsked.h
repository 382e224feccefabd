#pragma once
#include "Game/Doors/Views.h"

namespace qd {

// The map, or the base, at which the player looked when they asked a server for a place elsewhere. Who has gone to
// another one since stays there.
class ViewAsked {
public:
    void Note() {
        mIsChanging = doors::Views::ChangeViewPending();
        mMapId = doors::Views::CurrentMapId();
    }
    bool HasPlayerLeft(int found) const {  // and doesn't look at the map with that place already
        const int mapId = doors::Views::CurrentMapId();
        return !mIsChanging && (doors::Views::ChangeViewPending() || (mapId != mMapId && mapId != found));
    }
private:
    int mMapId = 0;
    bool mIsChanging = false;
};

}  // namespace qd
