#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Base/Disposable.h"
#include <vector>

namespace qd {

// The players whom the player ignores. The server stores the list, sends it as a whole, and gets each change. This
// object provides the functions of `doors::Chat`.
class IgnoreList : public Disposable {
    using Text = std::string_view;
public:
    IgnoreList();
    bool Has(Text id) const { return Find(id) != nullptr; }
    const ChatPlayerInfo* Find(Text id) const;  // null when the player isn't ignored
    const std::vector<ChatPlayerInfo>& Players() const { return mPlayers; }
    void Replace(std::vector<ChatPlayerInfo> players);
    void Change(const ChatPlayerInfo& player, bool isIgnored);
    void ChangeUnknown(Text id, bool isIgnored);  // for a player whose name isn't known

private:
    std::vector<ChatPlayerInfo> mPlayers;
};

}  // namespace qd
