#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class RootView;

// Requests the first view of a session, which is the base, once all data is loaded and the server has told whether the
// tutorial runs. Requests the player's news once the server has sent the whole base.
class FirstView : public Disposable {
public:
    explicit FirstView(RootView& rootView);
    void OnGameStateReady();  // to be called when the definitions are loaded
    void OnDataReady();       // to be called when the base's server is connected, too
private:
    void RequestBaseView();
    void OnInitialBaseDataLoaded(bool isFullData);
    RootView& mRootView;  // which owns this
    bool mIsDataReady = false, mHasRequestedBase = false;
};

}  // namespace qd
