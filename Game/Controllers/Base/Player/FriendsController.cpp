#include "Game/Controllers/Base/Player/FriendsController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/AllianceInfo.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Utils/OSTime.h"
#include <fmt/ranges.h>

namespace qd {

struct FriendsController::ContactList {
    std::string_view Place, Tag, Limit, FullMessage;
    void (BaseGatewayConnection::*Add)(Text id, Text playerId);
    void (BaseGatewayConnection::*Remove)(Text id, Text playerId);
};
const FriendsController::ContactList FriendsController::LISTS[] = {
    {"whitelist", "WhitelistPlayer", "cap", "/dialog.messagebox.whcl", &BaseGatewayConnection::AddToWhitelist,
        &BaseGatewayConnection::RemoveFromWhitelist},
    {"foelist", "FoelistPlayer", "foeCap", "/dialog.messagebox.focl", &BaseGatewayConnection::AddToFoelist,
        &BaseGatewayConnection::RemoveFromFoelist},
};

const LineTable<FriendsController> FriendsController::EVENTS(
    {
        // the players whom the player trusts
        {decltype(EVENTS)::On<&FriendsController::ResponseOnWhitelist>("wl")},
        // the players whom the player doesn't trust
        {decltype(EVENTS)::On<&FriendsController::ResponseOnFoelist>("fl")},
    },
    2);

void FriendsController::Init() {
    BaseObjectController::Init();
    for (const ContactList& list : LISTS) Node().Get(list.Place);
    Context::Root().SetItem("instances.base.WhiteList", ">!/" + FullContextStr());
}

void FriendsController::Dispose() {
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations())
        for (const std::string& player : Ids(List::FOES)) relations->SetFoe(player, false);
    BaseObjectController::Dispose();
}

bool FriendsController::DispatchEvent(Tokens line) {
    return EVENTS.Dispatch(*this, line) || BaseObjectController::DispatchEvent(line);
}

bool FriendsController::Holds(List list, Text playerId) const {
    const auto& ids = mIds[static_cast<size_t>(list)];
    return std::ranges::find(ids, playerId) != ids.end();
}

bool FriendsController::AddTo(List list, Text playerId) {
    const ContactList& kept = LISTS[static_cast<size_t>(list)];
    if (int number = 0; !FromText(playerId, number) || Holds(list, playerId)) return false;
    if (std::ssize(Ids(list)) >= Node().GetValueOrElse(kept.Limit, 0)) {
        doors::Popups::Add({.Tag = "whcl", .ContextString = std::string(kept.FullMessage)});
        return false;
    }
    Ids(list).emplace_back(playerId);
    ((*Comms()).*kept.Add)(Id(), playerId);
    Show(list, playerId);
    AskWho(playerId);
    return true;
}

bool FriendsController::RemoveFrom(List list, Text playerId) {
    const std::string player(playerId);  // a copy, as `playerId` may be a part of the node that is removed here
    if (std::erase(Ids(list), player) == 0) return false;
    ((*Comms()).*LISTS[static_cast<size_t>(list)].Remove)(Id(), player);
    Forget(list, player);
    return true;
}

void FriendsController::Replace(List list, Text players) {
    std::vector<std::string> ids;
    for (const Text player : Split(players, ';'))
        if (int number = 0; FromText(player, number) && std::ranges::find(ids, player) == ids.end())
            ids.emplace_back(player);
    const std::vector<std::string> old = std::exchange(Ids(list), ids);
    for (const std::string& player : old)
        if (!Holds(list, player)) Forget(list, player);
    std::string unknown;
    for (const std::string& player : ids) {
        if (std::ranges::find(old, player) != old.end()) continue;
        Show(list, player);
        (unknown += unknown.empty() ? "" : ",") += player;
    }
    AskWho(unknown);
    if (list == List::WHITE) OnTrustChanged.Raise();
}

void FriendsController::Show(List list, Text playerId) const {
    const ContactList& kept = LISTS[static_cast<size_t>(list)];
    const std::string path = std::string(kept.Place) + "." + std::string(playerId);
    const Ref<Context> player = Node().Get(path);
    player->SetPlainText("playerId", playerId);
    player->SetItem("person", ">/people." + std::string(playerId));  // the node that portraits of this player use
    player->SetItem("type.tag", std::string(kept.Tag));
    player->SetItem("name", player->Process("[/s.people_nameless]"));  // shown until the server has sent the name
    for (const char* key : {"allianceTag", "allianceName", "online"}) player->SetItem(key, "");
    player->SetItem("playerLevel", "0");
    player->SetItem("lastSeen", -1);  // unknown
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations(); relations && list == List::FOES)
        relations->SetFoe(playerId, true);
}

void FriendsController::Forget(List list, Text playerId) const {
    Node().ClearData(std::string(LISTS[static_cast<size_t>(list)].Place) + "." + std::string(playerId));
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations(); relations && list == List::FOES)
        relations->SetFoe(playerId, false);
}

// ---- Names of the listed players, and who is online ----

void FriendsController::AskAboutFoes() {
    for (const std::string& player : Ids(List::FOES))
        // removes the old value, as the server's answer may leave out players who are offline
        Node().SetItem("foelist." + player + ".online", "");
    AskWho(fmt::format("{}", fmt::join(Ids(List::FOES), ",")));
}

void FriendsController::AskWho(Text playerIds) {
    constexpr Text FIELDS = "playerName,allianceId,allianceTag,allianceName,playerLevel,playerLastSeen";
    const Ref<GameInfoRequestManager> service = doors::RootView::GameInfo();
    if (!service || playerIds.empty()) return;
    const auto hear = GameInfoRequestManager::Query::Callback::Make<&FriendsController::ResponseOnWho>(this);
    service->RequestGameInfo(playerIds, FIELDS, hear);
    service->RequestGameInfo(playerIds, "status", hear, GameInfoRequestManager::PRESENCE);
}

void FriendsController::ResponseOnWho(const GameInfoResponse* response) const {
    if (!response) return;
    for (const auto& [id, info] : response->Players)
        for (const ContactList& list : LISTS) {
            const Ref<Context> player = Node().Exists(std::string(list.Place) + "." + id);
            if (!player) continue;
            info.WriteToContext(*player);
            const std::string name = info.Text("playerName");
            if (name.empty()) continue;  // some answers only say who is online
            const AllianceInfo alliance{info.Text("allianceId"), info.Text("allianceTag")};
            player->SetPlainText("name", alliance.Before(PlayerNameForDisplay(name)));
            if (int64_t seen = 0; FromText(info.Text("playerLastSeen"), seen))
                player->SetItem("lastSeen", OSTime::SecondsSinceIfKnown(seen));
        }
}

}  // namespace qd
