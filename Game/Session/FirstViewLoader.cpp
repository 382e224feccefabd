#include "Game/Session/FirstViewLoader.h"
#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ServerLineRouter.h"
#include "Lib/Core/Utils/StringFormat.h"

namespace qd {

FirstViewLoader::FirstViewLoader(RootView& rootView) : mRootView(rootView) {
    mRootView.Get<BaseController>().OnInitialDataLoaded.Add<&FirstViewLoader::OnInitialBaseDataLoaded>(this);
    doors::RootView::OnTutorialState.Add<&FirstViewLoader::RequestBaseView>(this);
}

void FirstViewLoader::OnGameStateReady() { StringUtil::ProcessLocalisedTimeValues(); }

void FirstViewLoader::OnDataReady() {
    BaseController& base = mRootView.Get<BaseController>();
    base.OnDataReady();
    base.RefreshInstancesContext();
    mRootView.Get<NonResidentialSectorController>().Init();
    mRootView.Get<FrameworkPlayerSettings>().SendFrameworkPlayerSettingsRequest();
    mRootView.Get<PrivateMessagingController>().Init();
    mRootView.Get<SocialFriendsController>().Init();
    mRootView.Get<AllianceController>().Init();
    mIsDataReady = true;
    RequestBaseView();
}

// Called when the data is ready, and when the state of the tutorial is known. The later call requests the base.
void FirstViewLoader::RequestBaseView() {
    if (!mIsDataReady || doors::RootView::TutorialState() == TutorialStateType::Unknown
        || std::exchange(mHasRequestedBase, true))
        return;
    doors::Views::RequestBaseView(nullptr);
}

void FirstViewLoader::OnInitialBaseDataLoaded(bool isFullData) {
    if (!isFullData) return;
    if (!mRootView.Get<ServerLineRouter>().InitialPersistentEventsReceived())
        doors::RootView::BaseComms()->RequestFeedEvents();
    doors::RootView::OnFullBaseDataLoaded.Raise();
    PendingOrder::ShowLostOrders();
}

}  // namespace qd
