#pragma once
#include "Game/Doors/Views.h"
#include "Lib/Engine/UIManagement/DialogSnapshot.h"

namespace qd {

// Remembers which view and dialogs are open when a server is asked for a place on another map. If the player has opened
// others before the answer comes, that place isn't shown.
class ViewSnapshot {
public:
    void Take() {
        mDialogs.Take();
        mIsChanging = doors::Views::ChangeViewPending();
        mMapId = doors::Views::CurrentMapId();
    }
    bool HasPlayerLeft(int found) const {  // `found`: the map with that place, where the player may be already
        const int mapId = doors::Views::CurrentMapId();
        return mDialogs.IsNewDialogOpen()
            || (!mIsChanging && (doors::Views::ChangeViewPending() || (mapId != mMapId && mapId != found)));
    }
private:
    DialogSnapshot mDialogs;
    int mMapId = 0;
    bool mIsChanging = false;
};

}  // namespace qd
