#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Platform/Base/MainThread.h"

namespace qd {

// the id for commands that aren't about an existing friendship
static constexpr std::string_view NO_FRIENDSHIP = "0/0";

SocialFriendsController::SocialFriendsController() : GameController("instances.social.friends") {
    Register<SocialFriendship>("SocialFriendship");
    doors::RootView::Friends.SetObject(this);
    doors::RootView::OnFullBaseDataLoaded.Add<&SocialFriendsController::RequestAll>(this);
    // The server may allow friendships only later in the session.
    doors::RootView::OnBaseChanged.Add<&SocialFriendsController::UpdateFriendsCount>(this);
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->On("friend client ").Set<&SocialFriendsController::DispatchMessaging>(this);
    if (const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo())
        service->OnOnlineStatusChange.Add<&SocialFriendsController::HandleOnlineStatusChange>(this);
    UpdateFriendsCount();
}

void SocialFriendsController::Init() {
    RefreshInstancesContext();
    UpdateFriendsCount();
}

void SocialFriendsController::Dispose() {
    mOrders->Dispose();
    GameController::Dispose();
}

void SocialFriendsController::SeeAccepted() {
    mNewFriends.clear();
    UpdateFriendsCount();
}

void SocialFriendsController::RequestAll() const {
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms())
        comms->SendSocialFriendsCommand(NO_FRIENDSHIP, "enum");
}

SocialFriendship* SocialFriendsController::FindByPlayer(Text playerId) const {
    return FindObj<SocialFriendship>(SocialFriendship::MakeId(playerId));
}

bool SocialFriendsController::IsAwaited(Text playerId) const {
    return mOrders->IsWaiting(SocialFriendship::MakeId(playerId));
}

bool SocialFriendsController::IsFriend(Text playerId) const {
    const SocialFriendship* friendship = FindByPlayer(playerId);
    return friendship && friendship->IsAccepted();
}

// ---- Lines from the server: "ID limits 50", "ID info DATA" ----

void SocialFriendsController::DispatchMessaging(Text line) {
    Text words[2];
    for (Text& word : words) {
        const size_t blank = line.find(' ');
        if (blank == line.npos) return;
        word = line.substr(0, blank);
        line.remove_prefix(blank + 1);
    }
    if (words[1] == "info") ResponseOnInfo(words[0], line);
    if (words[1] != "limits") return;
    if (!FromText(line, mFriendshipLimit)) throw BadLine("the limit of friendships can't be read");
    UpdateFriendsCount();
}

// Each popup has a tag of its own, as several friend requests may end at once.
static void TellRequestIsGone(std::string_view why, std::string_view playerId, std::string_view name) {
    const std::string tag = "requestgone" + std::string(playerId), place = "dialogs." + tag;
    Context::Root().Get(place)->SetPlainText("name", name);
    doors::Popups::ShowOutcome(
        {.Tag = tag, .Title = "[/s.people_requests]", .Message = std::string(why), .ContextPath = "/" + place});
}

// The player has accepted a request, but there is no friendship: the request had already ended, or one player's list of
// friends is full. A popup says which.
static void ShowWhyNoFriendship(const SocialFriendship& friendship) {
    const int own = friendship.FirstPlayer().State, other = friendship.OtherPlayer().State;
    std::string_view why = "[/s.feed_friendship_received_request_canceled]";
    if (own == FriendshipInfo::TIMEDOUT || other == FriendshipInfo::TIMEDOUT)
        why = "[/s.feed_friendship_request_timeout_other]";
    if (own == FriendshipInfo::NOTFIT) why = "[/s.people_list_full]";
    if (other == FriendshipInfo::NOTFIT) why = "[/s.feed_player_list_full]";
    // if the player's own list is full, one popup is enough for all requests
    const bool isAboutList = own == FriendshipInfo::NOTFIT;
    TellRequestIsGone(
        why, isAboutList ? "" : friendship.OtherPlayer().Id, PlayerNameForDisplay(friendship.OtherPlayer().Name));
}

void SocialFriendsController::ResponseOnInfo(Text id, Text data) {
    Ref<SocialFriendship> friendship = FindObj<SocialFriendship>(id);
    const bool isNew = !friendship, wasRequested = friendship && friendship->IsRequested(),
               isAwaited = friendship && friendship->IsPending() && friendship->HasAccepted();
    if (isNew)
        friendship = dynamic_cast<SocialFriendship*>(
            CreateInstance({.Id = id, .Type = "SocialFriendship", .Kind = "SocialFriendship"}));
    if (!friendship) return;
    try {
        friendship->ParseData(data);
    } catch (const BadLine&) {
        if (isNew) friendship->Dispose();
        throw;
    }
    if (wasRequested && friendship->IsAccepted()) mNewFriends.emplace_back(id);
    if (isAwaited && friendship->IsDeleted()) ShowWhyNoFriendship(*friendship);
    const std::string player = friendship->OtherPlayer().Id;
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        relations->SetFriend(player, friendship->IsAccepted());
    if (isNew && !friendship->IsDeleted()) {
        if (mNewPlayers.empty())
            MainThread::Post([self = WeakRef(this)] {
                if (const Ref<SocialFriendsController> friends = self.Hold(); friends && !friends->IsDisposed())
                    friends->AskWhoIsThere();
            });
        (mNewPlayers += mNewPlayers.empty() ? "" : ",") += player;
    }
    // If the server refuses a new request at once, for example because the other player's list is full, no event is
    // raised.
    const bool isNews = !isNew || friendship->FirstPlayer().State >= FriendshipInfo::PENDING;
    if (isNews) OnFriendshipChanged.Raise(*friendship);
    if (friendship->IsDeleted()) friendship->Dispose();
    UpdateFriendsCount();
    mOrders->End(id);
}

void SocialFriendsController::UpdateFriendsCount() {
    int requests = 0, online = 0;
    mFriendsCount = 0;
    for (const auto& friendship : FindAllObjectsOf<SocialFriendship>()) {
        if (friendship->IsPending()) ++requests;
        else ++mFriendsCount;
        if (friendship->IsAccepted() && friendship->IsOnline()) ++online;
    }
    std::erase_if(mNewFriends, [&](const std::string& id) {  // removes players whose friendship has ended meanwhile
        const SocialFriendship* friendship = FindObj<SocialFriendship>(id);
        return !friendship || !friendship->IsAccepted();
    });
    const int accepted = static_cast<int>(mNewFriends.size());
    Context& node = *CurrentContext();
    node.SetItem("count", static_cast<int>(AllObjects().size()));
    node.SetItem("friends", mFriendsCount);
    node.SetItem("requests", requests);
    node.SetItem("online", online);
    node.SetItem("limit", mFriendshipLimit);
    node.SetItem("accepted", accepted);
    // The number on buttons. It is 0 while the server has friendships switched off.
    const bool isOpen = Context::Root().GetValueOrElse("instances.base.GameFeatures.social_friends", 0) != 0;
    node.SetItem("requesAndAccept", isOpen ? requests + accepted : 0);
    node.SetItem("isFull", IsFull() ? 1 : 0);
}

// ---- Who is online ----

void SocialFriendsController::AskWhoIsThere() {
    const std::string players = std::exchange(mNewPlayers, {});
    if (const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo())
        service->RequestGameInfo(players, "status",
            GameInfoRequestManager::Query::Callback::Make<&SocialFriendsController::ResponseOnPresence>(this),
            GameInfoRequestManager::PRESENCE);
}

void SocialFriendsController::ResponseOnPresence(const GameInfoResponse* response) {
    if (!response) return;
    for (const auto& [id, info] : response->Players) HandleOnlineStatusChange(id, info.IsOnline());
}

void SocialFriendsController::AskLevels() {
    std::string players;
    for (const auto& friendship : FindAllObjectsOf<SocialFriendship>())
        (players += players.empty() ? "" : ",") += friendship->OtherPlayer().Id;
    if (const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo(); service && !players.empty())
        service->RequestGameInfo(players, "playerLevel",
            GameInfoRequestManager::Query::Callback::Make<&SocialFriendsController::ResponseOnLevels>(this));
}

void SocialFriendsController::ResponseOnLevels(const GameInfoResponse* response) const {
    if (!response) return;
    for (const auto& [id, info] : response->Players)
        if (SocialFriendship* friendship = FindByPlayer(id); friendship && info.Number("playerLevel") > 0)
            friendship->SetLevel(info.Number("playerLevel"));
}

void SocialFriendsController::HandleOnlineStatusChange(Text playerId, bool isOnline) {
    const Ref<SocialFriendship> friendship = FindByPlayer(playerId);
    if (!friendship) return;
    friendship->SetOnlineStatus(isOnline);
    UpdateFriendsCount();
}

// ---- New friends ----

void SocialFriendsController::RequstFriendshpByIdOnly(Text playerId) {
    constexpr Text FIELDS = "allianceId,playerName,allianceTag,allianceName,playerLevel,metaId,playerVIPRank";
    if (const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo();
        service && Await(SocialFriendship::MakeId(playerId)))
        service->RequestGameInfo(playerId, FIELDS,
            GameInfoRequestManager::Query::Callback::Make<&SocialFriendsController::ResponseOnDetails>(this));
}

void SocialFriendsController::ResponseOnDetails(const GameInfoResponse* response) const {
    const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms();
    if (!response || !comms) return;
    for (const auto& [id, info] : response->Players) {
        std::string name = info.Text("playerName");
        std::ranges::replace(name, ' ', '_');
        comms->SendSocialFriendsCommand(NO_FRIENDSHIP,
            Words("reqv", id, name, info.Text("playerVIPRank"), info.Text("allianceId"), info.Number("playerLevel"),
                info.Number("metaId")));
    }
}

}  // namespace qd
