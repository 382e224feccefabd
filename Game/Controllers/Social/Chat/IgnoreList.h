#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Base/Disposable.h"
#include <vector>

namespace qd {

// The players whom the player ignores. The server keeps the list. It sends the whole list at first, and the client
// sends each change.
class IgnoreList : public Disposable {
    using Text = std::string_view;
public:
    IgnoreList();
    bool Has(Text id) const { return Find(id) != nullptr; }
    const ChatPlayerInfo* Find(Text id) const;  // null: the player isn't ignored
    const std::vector<ChatPlayerInfo>& Players() const { return mPlayers; }
    void Replace(std::vector<ChatPlayerInfo> players);
    void Change(const ChatPlayerInfo& player, bool isIgnored);
    void ChangeUnknown(Text id, bool isIgnored);  // for a player whose name the client doesn't know

private:
    std::vector<ChatPlayerInfo> mPlayers;
};

}  // namespace qd
