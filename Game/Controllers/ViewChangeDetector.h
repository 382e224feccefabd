#pragma once
#include "Game/Doors/Views.h"
#include "Lib/Engine/UIManagement/OpenDialogsSnapshot.h"

namespace qd {

// Remembers which view and which dialogs are open when the client asks a server for a place on another map. If the
// player opens another view or dialog before the answer comes, the place isn't shown.
class ViewChangeDetector {
public:
    void Take() {
        mDialogs.Take();
        mIsChanging = doors::Views::ChangeViewPending();
        mMapId = doors::Views::CurrentMapId();
    }
    // `found` is the map with that place. If the player has opened this map, it doesn't count as leaving.
    bool HasPlayerLeft(int found) const {
        const int mapId = doors::Views::CurrentMapId();
        return mDialogs.IsNewDialogOpen()
            || (!mIsChanging && (doors::Views::ChangeViewPending() || (mapId != mMapId && mapId != found)));
    }
private:
    OpenDialogsSnapshot mDialogs;
    int mMapId = 0;
    bool mIsChanging = false;
};

}  // namespace qd
