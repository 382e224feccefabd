#include "Game/Controllers/Social/Chat/IgnoreList.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/RootView.h"

namespace qd {

IgnoreList::IgnoreList() { doors::Chat::IsIgnored.Set<&IgnoreList::Has>(this); }

const ChatPlayerInfo* IgnoreList::Find(Text id) const {
    const auto found = std::ranges::find(mPlayers, id, &ChatPlayerInfo::Id);
    return found == mPlayers.end() ? nullptr : &*found;
}

void IgnoreList::Replace(std::vector<ChatPlayerInfo> players) {
    mPlayers = std::move(players);
    doors::Chat::OnIgnoredChanged.Raise("", false);
}

static void SendIgnoredChange(std::string_view id, std::string_view player, bool isIgnored) {
    doors::RootView::BaseComms()->SendChatCommand(
        isIgnored ? "none /ignore " + std::string(player) : "none /allow " + std::string(id));
    doors::Chat::OnIgnoredChanged.Raise(id, isIgnored);
}

void IgnoreList::Change(const ChatPlayerInfo& player, bool isIgnored) {
    if (Has(player.Id) == isIgnored) return;
    const ChatPlayerInfo changed = player;  // a copy, as `player` may be a part of the list that changes here
    if (isIgnored) mPlayers.push_back(changed);
    else std::erase_if(mPlayers, [&](const ChatPlayerInfo& each) { return each.Id == changed.Id; });
    SendIgnoredChange(changed.Id, changed.PlayerInfo, isIgnored);
}

void IgnoreList::ChangeUnknown(Text id, bool isIgnored) { SendIgnoredChange(id, std::string(id) + "::0", isIgnored); }

}  // namespace qd
