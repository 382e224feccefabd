#include "Game/Session/ServerLineRouter.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/HomeAndReachableMaps.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Controllers/Meta/PlanetBaseController.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Session/PlayerState.h"
#include "Game/Session/RootView.h"
#include "Game/Session/ViewSwitcher.h"
#include "Game/UIControllers/Accounts/NameChangeDialogController.h"
#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/PlayerNameChange.h"
#include "Game/Views/Maps/MapNavigation.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/MainThread.h"

namespace qd {

const LineTable<ServerLineRouter> ServerLineRouter::LINES{
    // "vp,TIME,IS_SHOWN,WORD,…,|,OBJECT,CODE,…": the event v,OBJECT,CODE,… for a player who may be away; the server
    // repeats it until the client has confirmed it
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnPersistentEvent>("vp")},
    // all such events from the time before the sign-in were sent
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnInitialEventsSent>("vx")},
    // whether the player is still in the first lessons, 1 or 0
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnIsTutorial>("ista")},
    // the planet of the player's base, where the base is there, and the map's size
    {decltype(LINES)::On<&ServerLineRouter::SetHomePlanet>("mid")},
    // where another player's base is, which the client has asked
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnBaseLocation>("lb")},
    // the player has to choose a name
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnNameWanted>("rnc")},
    // "lbrd,BOARD,QUERY,COUNT,ROW,…": rows of a ranking
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnLeaderboard>("lbrd")},
    // refuses to show a ranking
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnLeaderboardRefused>("lbqi")},
    // the conversation with this player was deleted
    {decltype(LINES)::On<&ServerLineRouter::ResponseOnClearConversationsWithUser>("ccwu")},
};

ServerLineRouter::ServerLineRouter(RootView& rootView) : mRootView(rootView), mEvents(rootView) {
    if (const Ref<PelorixGatewayConnection> social = doors::RootView::PelorixComms())
        social->On("bproxy client ").Set<&ServerLineRouter::DispatchBProxy>(this);
    if (const Ref<SectorGatewayConnection> maps = doors::RootView::SectorComms())
        maps->OnLine.Set<&ServerLineRouter::DispatchMeta>(this);
    rootView.Get<MetaConnections>().On("eof").Add<&ServerLineRouter::RefreshMusic>(this);
    doors::Views::OnControllerDataLoaded.Add<&ServerLineRouter::ProcessPendingFeedCalls>(this);
}

void ServerLineRouter::Dispatch(Tokens line) {
    if (IsDisposed() || line.empty()
        || (line[0] == "v" ? mEvents.Dispatch(line)
                           : LINES.Dispatch(*this, line) || mRootView.Get<BattleRewards>().Dispatch(line)
                    || mRootView.Get<NonResidentialSectorController>().Dispatch(line)))
        return;
    PassOn(line);
}

void ServerLineRouter::PassOn(Tokens line) {
    if (mRootView.Get<BaseController>().Dispatch(line)) return;
    if (const Ref<CommonView> view = mRootView.Get<ViewSwitcher>().CurrentView()) view->DispatchBase(line);
}

void ServerLineRouter::DispatchMeta(Tokens line, int mapId) {
    if (IsDisposed() || line.empty()) return;
    if (mRootView.Get<MetaConnections>().Dispatch(line, mapId)) return;
    if (const Ref<CommonView> view = mRootView.Get<ViewSwitcher>().CurrentView()) view->DispatchMeta(line, mapId);
}

// The music depends on the battles of the maps.
void ServerLineRouter::RefreshMusic() { AudioStateMixer::Inst().RefreshPeaceState(); }

bool ServerLineRouter::ResponseOnIsTutorial(std::string_view isTutorial) {
    mRootView.Get<PlayerState>().SetTutorialState(
        isTutorial == "1" ? TutorialStateType::Active : TutorialStateType::Inactive);
    return false;
}

// Opens the dialog in which the player chooses a name. `before` is the name at the time when the server asked for this.
// If it has changed since, the player has already chosen one on another device.
static void AskForName(std::string_view before) {
    if (before.empty() || PlayerNameChange::Current() == before) OpenDialog<NameChangeInitData>();
}

void ServerLineRouter::ResponseOnNameWanted() {
    DialogScheduler::Schedule({.Id = "name",
        .What = DialogScheduler::Kind::QUESTION,
        .Open = Call::Make<&AskForName>(nullptr, PlayerNameChange::Current())});
}

void ServerLineRouter::ResponseOnLeaderboard(Tokens line) {
    mRootView.Get<LeaderboardRequestManager>().ResponseOnPelorixLeaderboardData(line);
}

void ServerLineRouter::ResponseOnLeaderboardRefused(std::string_view boardId, std::string_view query) {
    mRootView.Get<LeaderboardRequestManager>().ResponseOnInvalidLeaderboardQuery(boardId, query);
}

void ServerLineRouter::ResponseOnClearConversationsWithUser(std::string_view playerId) {
    mRootView.Get<PrivateMessagingController>().RemoveConversationsWithUser(playerId);
}

void ServerLineRouter::ResponseOnBaseLocation(int mapId, float x, float y) {
    mRootView.Get<MapNavigation>().ResponseOnBaseLocation(mapId, {x, y});
}

bool ServerLineRouter::SetHomePlanet(int planet, float x, float y, int width, int height, std::string_view look) {
    mRootView.Get<HomeAndReachableMaps>().SetHomePlanet(planet, x, y, width, height, look);
    return false;
}

// ---- Events that the server keeps until the client has confirmed them ----

// The server sends the id and the time of the event, a "|", and then the event itself.
void ServerLineRouter::ResponseOnPersistentEvent(Tokens line) {
    const auto bar = std::ranges::find(line, "|");
    const size_t length = bar == line.end() ? 0 : static_cast<size_t>(bar - line.begin());
    std::vector<std::string_view> event(line.begin() + static_cast<std::ptrdiff_t>(length), line.end());
    event[0] = "v";
    const Tokens persistent = line.first(length);
    const bool isHistory = !mInitialPersistentEventsReceived;
    if (doors::RootView::IsInitialBaseDataLoaded() && mPendingNotifications.empty())
        doors::RootView::OnPersistentNotification.Raise(persistent, event, isHistory);
    else
        mPendingNotifications.push_back(
            {{persistent.begin(), persistent.end()}, {event.begin(), event.end()}, isHistory});

    // At the start, the server sends events from earlier sessions. They only appear in the list of notices.
    if (!mInitialPersistentEventsReceived) return;
    if (!std::exchange(mIsConfirming, true))
        MainThread::Post([self = WeakRef(this)] {
            if (const Ref<ServerLineRouter> router = self.Hold(); router && !router->IsDisposed()) router->Confirm();
        });
    if (!mEvents.Dispatch(event)) PassOn(event);
}

void ServerLineRouter::ResponseOnInitialEventsSent() {
    mInitialPersistentEventsReceived = true;
    Confirm();
}

void ServerLineRouter::Confirm() {
    mIsConfirming = false;
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->ConfirmEventsReceived();
}

void ServerLineRouter::ProcessPendingFeedCalls() {
    for (size_t i = 0; i < mPendingNotifications.size(); ++i) {  // handlers may add more
        const Notification notification = mPendingNotifications[i];
        const std::vector<std::string_view> persistent(
            notification.PersistentLine.begin(), notification.PersistentLine.end());
        const std::vector<std::string_view> event(notification.EventLine.begin(), notification.EventLine.end());
        doors::RootView::OnPersistentNotification.Raise(persistent, event, notification.IsHistory);
    }
    mPendingNotifications.clear();
}

void ServerLineRouter::DispatchBProxy(std::string_view text) {
    std::string_view parts[3];  // the text after these three words may contain blanks
    for (std::string_view& part : parts) {
        const size_t blank = text.find(' ');
        if (blank == text.npos) return;
        part = text.substr(0, blank);
        text.remove_prefix(blank + 1);
    }
    if (parts[1] == "rsp" && parts[2] == "player")
        return mRootView.Get<PlayerInfoQueryManager>().OnPlayerInfoResponse(parts[0], text);
    if (parts[1] != "rsp" || parts[2] != "resources") return;
    // the answer to a scan of a base on the map that is shown
    const IShownMap* shown = doors::Maps::Shown();
    const Ref<PlanetBaseController> base = shown
        ? shown->ShownController().FindObj<PlanetBaseController>(
              [&](const PlanetBaseController& each) { return each.PlayerId() == parts[0]; })
        : nullptr;
    if (base) base->ResponseOnScan(text);
}

}  // namespace qd
