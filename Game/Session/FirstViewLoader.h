#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class RootView;

// Requests the base as the first view of a session, once all data is loaded and the state of the tutorial is known.
// Requests the player's news once the server has sent the whole base.
class FirstViewLoader : public Disposable {
public:
    explicit FirstViewLoader(RootView& rootView);
    void OnGameStateReady();  // call it when the definitions are loaded
    void OnDataReady();       // call it when the definitions are loaded and the base's server is connected
private:
    void RequestBaseView();
    void OnInitialBaseDataLoaded(bool isFullData);
    RootView& mRootView;
    bool mIsDataReady = false, mHasRequestedBase = false;
};

}  // namespace qd
