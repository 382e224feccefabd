#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class RootView;

// Begins the play: asks for the base once the definitions are there and the server has told of the tutorial, and for
// the player's news once all of the base has come.
class FirstView : public Disposable {
public:
    explicit FirstView(RootView& rootView);
    void OnGameStateReady();  // the definitions are there
    void OnDataReady();       // so is all else
private:
    void RequestBaseView();
    void OnInitialBaseDataLoaded(bool isFullData);
    RootView& mRootView;  // which owns this
    bool mIsDataReady = false, mHasRequestedBase = false;
};

}  // namespace qd
