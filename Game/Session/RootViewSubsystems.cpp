#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseQueueAgent.h"
#include "Game/Controllers/Base/CommunityNewsFeedSettingsController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/FeedManager.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/FleetLocator.h"
#include "Game/Controllers/Meta/Fleets/FleetEscorts.h"
#include "Game/Controllers/Meta/Fleets/FleetManager.h"
#include "Game/Controllers/Meta/HomeAndReachableMaps.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Data/GameState.h"
#include "Game/Script/GameScripts.h"
#include "Game/Session/AdaptiveQuality.h"
#include "Game/Session/ClickLog.h"
#include "Game/Session/ContextMenu.h"
#include "Game/Session/CurrentBattle.h"
#include "Game/Session/FirstViewLoader.h"
#include "Game/Session/IdleTimeoutLocks.h"
#include "Game/Session/PermanentDialogs.h"
#include "Game/Session/PlayerState.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ServerLineRouter.h"
#include "Game/Session/ViewSwitcher.h"
#include "Game/UIControllers/BattleResults/BaseEncounterHUD.h"
#include "Game/UIControllers/BattleResults/BattleNotice.h"
#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/UIControllers/Campaigns/CampaignNews.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Events/ActivityNotices.h"
#include "Game/UIControllers/Events/EscalationDisplay.h"
#include "Game/UIControllers/Events/EventNotices.h"
#include "Game/UIControllers/Events/StoredNotices.h"
#include "Game/UIControllers/Fleets/FleetBattles.h"
#include "Game/UIControllers/Markers/ModuleMarker.h"
#include "Game/UIControllers/News/WhatsNew.h"
#include "Game/UIControllers/Notices/MaintenanceNotices.h"
#include "Game/UIControllers/Notices/PlayTimeLimit.h"
#include "Game/UIControllers/Notices/RateGame.h"
#include "Game/UIControllers/Notices/Reminders.h"
#include "Game/UIControllers/Offers/OfferNotices.h"
#include "Game/UIControllers/System/MissingDialogMessage.h"
#include "Game/UIControllers/Wars/WarScoreDisplay.h"
#include "Game/Views/Maps/MapNavigation.h"

namespace qd {

// The order matters: subsystems are updated in this order, and disposed in reverse order.
void RootView::AddJobs(const Ref<BaseGatewayConnection>& baseComms, const Ref<GameState>& gameState) {
    Add<ClickLog>();
    Add<IdleTimeoutLocks>();
    Add<AdaptiveQuality>();
    Add<PlayerRelations>();
    Add<MetaConnections>();
    Add<LeaderboardRequestManager>();
    Get<MetaConnections>().On("lbrd").Add<&LeaderboardRequestManager::ResponseOnLeaderboardData>(
        &Get<LeaderboardRequestManager>());
    Add<HomeAndReachableMaps>(Get<MetaConnections>());
    Add<FleetLocator>(Get<MetaConnections>());
    Add<PlayerState>();
    Add<PlayerInfoQueryManager>(*baseComms);
    Add<GameInfoRequestManager>();
    Add<FrameworkPlayerSettings>();
    Add<HUDNotificationManager>();
    Add<FeedManager>();
    Add<DialogScheduler>();
    Add<StoredNotices>();
    Add<BaseController>(baseComms, gameState);
    Add<CommunityNewsFeedSettingsController>();
    Add<NonResidentialSectorController>(Get<BaseController>());
    // "dc": the map has closed
    Get<MetaConnections>().On("dc").Add<&NonResidentialSectorController::ResponseOnMapClosed>(
        &Get<NonResidentialSectorController>());
    Add<ActivityNotices>(Get<BaseController>(), Get<NonResidentialSectorController>());
    Add<EventNotices>(Get<BaseController>());
    Add<FleetManager>(Get<BaseController>());
    Add<FleetEscorts>(Get<MetaConnections>(), Get<FleetManager>());
    Add<FleetBattles>();
    Add<PermanentDialogs>(Get<BaseController>());
    Add<Reminders>(Get<BaseController>());
    Add<OfferNotices>(Get<BaseController>());
    Add<MaintenanceNotices>(Get<BaseController>());
    Add<PlayTimeLimit>(Get<BaseController>());
    Add<RateGame>(Get<BaseController>());
    Add<WhatsNew>(Get<BaseController>());
    Add<CampaignNews>(Get<BaseController>());
    Add<ChatChannels>();
    Add<PrivateMessagingController>();
    Add<SocialFriendsController>();
    Add<AllianceController>();
    Add<CurrentBattle>();
    Add<ViewSwitcher>();
    Add<MapNavigation>();
    Add<ServerLineRouter>(*this);
    Add<FirstViewLoader>(*this);
    Add<ContextMenu>(Get<BaseController>());
    Add<BaseQueueAgent>(Get<BaseController>(), gameState);
    Add<ModuleMarkers>(Get<BaseQueueAgent>());
    Add<NewMysteryBoxes>(Get<BaseController>());
    Add<BattleRewards>();
    Add<EscalationDisplay>();
    Add<MissingDialogMessage>();
    Add<WarScoreDisplay>();
    Add<EventSectorDisplay>();  // must be the last panel for maps, as it is only shown if no other panel is
    Get<CurrentBattle>().OnBattleResult.Add<&BattleRewards::LoadBattleToast>(&Get<BattleRewards>());
    Get<CurrentBattle>().OnBattleResult.Add<&DialogScheduler::ResponseOnBattle>(&Get<DialogScheduler>());
    Get<CurrentBattle>().OnReplayFailed.Add<&BattleRewards::ResponseOnNoReplay>(&Get<BattleRewards>());
    Add<BattleNotice>();
    Add<GameScripts>(*baseComms);
}

}  // namespace qd
