#pragma once
#include "Game/Doors/Views.h"
#include "Lib/Engine/UIManagement/WhereAsked.h"

namespace qd {

// The map, or the base, at which the player looked when they asked a server for a place elsewhere, with their dialogs.
// Who has gone on since, to another one of either, stays there.
class ViewAsked {
public:
    void Note() {
        mDialogs.Note();
        mIsChanging = doors::Views::ChangeViewPending();
        mMapId = doors::Views::CurrentMapId();
    }
    bool HasPlayerLeft(int found) const {  // and doesn't look at the map with that place already
        const int mapId = doors::Views::CurrentMapId();
        return mDialogs.HasPlayerGoneOn()
            || (!mIsChanging && (doors::Views::ChangeViewPending() || (mapId != mMapId && mapId != found)));
    }
private:
    WhereAsked mDialogs;
    int mMapId = 0;
    bool mIsChanging = false;
};

}  // namespace qd
