#include "Game/UIControllers/People/PlayerInfoPopup.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/People/PersonActions.h"
#include "Game/Utils/MetaUtils.h"
#include "Game/Utils/PlayerNames.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(PlayerInfoController)

static constexpr std::string_view NODE_PATH = "dialog.infoPopup";

bool PlayerInfoController::CanOpen(PlayerInfoInitData& record) {
    return !record.PlayerId.empty() && record.PlayerId != Config::Inst().USER_ID;
}

void PlayerInfoController::InitDialog(PlayerInfoInitData& record) {
    mPlayerId = record.PlayerId;
    Context::Root().ClearData(NODE_PATH);
    const Ref<Context> person = Context::Root().Get(NODE_PATH);
    for (const char* key :
        {"name", "allianceId", "allianceTag", "allianceName", "standing", "feedback", "online", "place", "vipName"})
        person->SetItem(key, "");
    for (const char* key : {"playerLevel", "playerRatingScore", "metaId", "sector", "isFoe", "isIgnored", "isTrusted",
             "isGone", "canKeepPlace", "waits"})
        person->SetItem(key, 0);
    person->SetItem("vip", VipPath(""));
    person->SetPlainText("playerId", mPlayerId);
    person->SetItem("person", ">/people." + mPlayerId);  // the path of the values for the player's portrait

    if (const Ref<SocialFriendsController> friends = doors::RootView::Friends()) {
        WriteStanding(friends->FindByPlayer(mPlayerId));
        friends->OnFriendshipChanged.Add<&PlayerInfoController::ResponseOnFriendship>(this);
    }
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations()) {
        person->SetItem("isFoe", relations->IsFoe(mPlayerId) ? 1 : 0);
        relations->OnPlayerChanged.Add<&PlayerInfoController::ResponseOnRelation>(this);
    }
    auto* lists = FindInBase<FriendsController>();
    person->SetItem("hasLists", lists ? 1 : 0);  // some servers have no lists of foes and trusted players
    if (lists) {
        lists->OnTrustChanged.Add<&PlayerInfoController::ShowTrust>(this);
        ShowTrust();
    }
    ResponseOnIgnored(mPlayerId, doors::Chat::IsIgnored(mPlayerId));
    doors::Chat::OnIgnoredChanged.Add<&PlayerInfoController::ResponseOnIgnored>(this);
    m_Wait->Ask(Call::Make<&PlayerInfoController::Request>(this));
}

void PlayerInfoController::Request() {
    if (const Ref<PlayerInfoQueryManager> service = doors::RootView::PlayerInfo())
        service->RequestInfo(mPlayerId,
            PlayerInfoQueryManager::Query::Callback::Make<&PlayerInfoController::SetPlayerInfoDataFromQuery>(this));
}

void PlayerInfoController::SetPlayerInfoDataFromQuery(const PlayerInfoQueryResponse* response) {
    if (!response) return m_Wait->GiveUp();
    const Ref<Context> person = Context::Root().Get(NODE_PATH);
    const bool hasAlliance = !response->allianceId.empty() && response->allianceId != "0";
    const int home = std::abs(response->metaId);
    person->SetPlainText("name", PlayerNameForDisplay(response->playerName));
    person->SetItem("isGone", response->playerName.empty() && response->playerLevel <= 0 ? 1 : 0);
    person->SetPlainText("allianceId", hasAlliance ? response->allianceId : "0");
    person->SetPlainText("allianceTag", hasAlliance ? response->allianceTag : "");
    person->SetPlainText("allianceName", hasAlliance ? response->allianceName : "");
    const std::string& rank = response->playerVIPRank;
    person->SetItem("vip", VipPath(rank));
    person->SetItem("vipName", rank.empty() ? "" : "[/instances.base.VIP.table." + rank + ".name]");
    person->SetItem("playerLevel", response->playerLevel);
    person->SetItem("playerRatingScore", response->playerRatingScore);
    person->SetItem("metaId", home);
    person->SetItem("sector", MetaUtils::GetSectorMap(home));
    ShowPlace(home);
    m_Wait->Finish();
}

// Writes on which map the other player's base is, and the exact place if that map is open.
void PlayerInfoController::ShowPlace(int home) const {
    const Ref<Context> person = Context::Root().Get(NODE_PATH);
    const MetaObjectController* there = PersonActions::FindBaseOnMap(mPlayerId);
    if (there) person->SetPlainText("place", MapBookmarks::TextOf(*there));
    else if (home > 0) person->SetPlainText("place", MapNames::Of(home));
    person->SetItem("canKeepPlace", there && !MapBookmarks::BookmarkOf(*there) ? 1 : 0);
}

// ---- The relation to the other player ----

void PlayerInfoController::WriteStanding(const SocialFriendship* friendship) {
    Context::Root().SetItem(
        std::string(NODE_PATH) + ".standing", friendship ? friendship->Node().GetValueOrElse("standing", "") : "");
}

void PlayerInfoController::ResponseOnFriendship(SocialFriendship& friendship) {
    if (friendship.OtherPlayer().Id != mPlayerId) return;
    const std::string before = Context::Root().GetValueOrElse(std::string(NODE_PATH) + ".standing", "");
    WriteStanding(friendship.IsDeleted() ? nullptr : &friendship);
    std::string_view feedback = friendship.IsAccepted() ? "[/s.people_friend_accepted]" : "[/s.people_friend_asked]";
    if (friendship.IsPending()) feedback = "[/s.feed_friendship_request_received]";
    const int other = friendship.OtherPlayer().State;
    const bool isAsked = before == "asked" || (before.empty() && doors::RootView::Friends()->IsAwaited(mPlayerId));
    const bool isOld = friendship.IsDeleted() && before.empty() && !isAsked && other != FriendshipInfo::NOTFIT;
    const bool isKnown = friendship.IsAccepted() && before == "friend";
    if (isOld || isKnown) return;  // the friendship hasn't changed, so the text doesn't change, either
    const bool isRefused = isAsked && other < FriendshipInfo::PENDING && other != FriendshipInfo::TIMEDOUT;
    if (friendship.IsDeleted()) feedback = isRefused ? "[/s.people_friend_refused]" : "";
    if (friendship.IsDeleted() && before == "friend") feedback = "[/s.people_friend_ended]";
    if (other == FriendshipInfo::NOTFIT) feedback = "[/s.people_friend_full]";
    // the player ignores this other player, so there is no text about their answers
    if (doors::Chat::IsIgnored(mPlayerId)) feedback = "";
    Context::Root().SetItem(std::string(NODE_PATH) + ".feedback", feedback);
}

void PlayerInfoController::ResponseOnIgnored(std::string_view playerId, bool isIgnored) {
    // an empty id means that the whole list has changed
    if (playerId.empty()) isIgnored = doors::Chat::IsIgnored(mPlayerId);
    else if (playerId != mPlayerId) return;
    Context::Root().SetItem(std::string(NODE_PATH) + ".isIgnored", isIgnored ? 1 : 0);
    if (isIgnored) Context::Root().SetItem(std::string(NODE_PATH) + ".feedback", "");
}

void PlayerInfoController::ShowTrust() {
    const auto* lists = FindInBase<FriendsController>();
    const bool isTrusted = lists && lists->Holds(FriendsController::List::WHITE, mPlayerId);
    Context::Root().SetItem(std::string(NODE_PATH) + ".isTrusted", isTrusted ? 1 : 0);
}

void PlayerInfoController::ResponseOnRelation(std::string_view playerId) {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    if (playerId == mPlayerId && relations)
        Context::Root().SetItem(std::string(NODE_PATH) + ".isFoe", relations->IsFoe(playerId) ? 1 : 0);
}

}  // namespace qd
