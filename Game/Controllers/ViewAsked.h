#pragma once
#include "Game/Doors/Views.h"
#include "Lib/Engine/UIManagement/WhereAsked.h"

namespace qd {

// Remembers the view and the dialogs that were open when the player asked a server for a place on another map. If they
// have opened others before the answer comes, nothing takes them away from there.
class ViewAsked {
public:
    void Note() {
        mDialogs.Note();
        mIsChanging = doors::Views::ChangeViewPending();
        mMapId = doors::Views::CurrentMapId();
    }
    bool HasPlayerLeft(int found) const {  // `found`: the map with that place, on which they may be already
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
