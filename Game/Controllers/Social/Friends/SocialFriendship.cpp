#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/OSTime.h"

namespace qd {

FriendshipInfo FriendshipInfo::Read(std::string_view record) {
    FriendshipInfo player;
    const std::vector<std::string_view> fields = Split(record, ':');
    TokenReader reader(fields, 0);
    std::string_view alliance;
    SkippedToken skipped;
    reader.Read(player.Id);
    reader.Read(player.State);
    reader.Read(player.Time);
    reader.Read(player.Name);
    reader.Read(alliance);
    reader.Read(player.Level);
    reader.Read(skipped);
    reader.Read(skipped);
    reader.Read(player.LastSeen);
    std::string_view parts[3];  // id, tag and name of the alliance
    if (Split(alliance, '|', parts) >= 2)
        player.Alliance = {std::string(parts[0]), std::string(parts[1]), std::string(parts[2])};
    return player;
}

std::string SocialFriendship::MakeId(std::string_view playerId) {
    const std::string& own = Config::Inst().USER_ID;
    int one = 0, other = 0;
    if (!FromText(own, one) || !FromText(playerId, other)) return {};
    return one < other ? own + "/" + std::string(playerId) : std::string(playerId) + "/" + own;
}

bool SocialFriendship::IsFirst(const FriendshipInfo& player) { return player.Id == Config::Inst().USER_ID; }

void SocialFriendship::Init() {
    ObjectController::Init();
    Write({{"standing", ""}, {"frndId", Id()}, {"playerLevel", "0"}, {"lastSeen", 0}, {"state", 0}, {"otherState", 0},
        {"waits", 0}});
    for (const char* key : {"playerId", "name", "playerName", "allianceTag", "allianceName"}) Node().SetItem(key, "");
    mExpiry.Stop();
}

void SocialFriendship::ParseData(std::string_view data) {
    const std::vector<std::string_view> fields = Split(data, ';');
    if (fields.size() < 3) throw BadLine("a friendship lacks its players");
    FriendshipInfo one = FriendshipInfo::Read(fields[1]), two = FriendshipInfo::Read(fields[2]);
    mPlayerOne = std::move(one);
    mPlayerTwo = std::move(two);
    ShowPlayers();
}

void SocialFriendship::ShowPlayers() {
    const FriendshipInfo& other = OtherPlayer();
    const std::string name = PlayerNameForDisplay(other.Name);
    Context& node = Node();
    node.SetPlainText("playerId", other.Id);
    node.SetItem("person", ">/people." + other.Id);  // the node that portraits of this player use
    node.SetPlainText("playerName", name);
    node.SetPlainText("name", other.Alliance.Before(name));
    node.SetPlainText("playerLevel", other.Level.empty() ? "0" : other.Level);
    node.SetPlainText("allianceTag", other.Alliance.Tag);
    node.SetPlainText("allianceName", other.Alliance.Name);
    UpdateLastSeen();
    node.SetItem("otherState", other.State);
    node.SetItem("state", FirstPlayer().State);
    if (IsRequested() || IsPending()) {
        node.SetItem("standing", IsPending() ? "asks" : "asked");
        // The server decides when the request ends. The timer runs one second longer, so that it doesn't end before
        // that.
        mExpiry.Start(static_cast<double>(other.Time) + 1, 0, nullptr);
    } else {
        node.SetItem("standing", IsAccepted() ? "friend" : "");
        mExpiry.Stop();
    }
}

void SocialFriendship::SetOnlineStatus(bool isOnline) {
    if (!mOnline.Set(isOnline ? "1" : "0") || isOnline) return;
    (IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne).LastSeen = OSTime::GetUTCTimeMilli();
    UpdateLastSeen();
}

void SocialFriendship::SetLevel(int level) {
    std::string& shown = (IsFirst(mPlayerOne) ? mPlayerTwo : mPlayerOne).Level;
    shown = ToText(level);
    Node().SetPlainText("playerLevel", shown);
}

void SocialFriendship::UpdateLastSeen() const {
    Node().SetItem("lastSeen", OSTime::SecondsSinceIfKnown(OtherPlayer().LastSeen));
}

void SocialFriendship::Answer(int state) const {
    if (const Ref<SocialFriendsController> friends = doors::RootView::Friends(); friends && !friends->Await(Id()))
        return;
    if (const Ref<PelorixGatewayConnection> comms = doors::RootView::PelorixComms())
        comms->SendSocialFriendsCommand(Id(), Words(Config::Inst().USER_ID, "plstate", state));
}

}  // namespace qd
