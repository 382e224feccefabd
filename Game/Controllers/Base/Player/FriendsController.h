#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

class GameInfoResponse;

// The player's own lists of other players. "whitelist" has those whom the player trusts, "foelist" those whom they
// don't. Each listed player has a node below this object's node.
class FriendsController : public BaseObjectController {
    using Text = std::string_view;
public:
    enum class List { WHITE, FOES };

    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;

    bool Holds(List list, Text playerId) const;
    // Returns false if the player is already listed or the list is full. If it is full, a message says so.
    bool AddTo(List list, Text playerId);
    bool RemoveFrom(List list, Text playerId);

    // Asks the server which players on the "foelist" are online, and for their current names and alliances.
    void AskAboutFoes();

    Event<> OnTrustChanged;  // the "whitelist" has changed; for the "foelist", `PlayerRelations` has an event
private:
    struct ContactList;
    static const ContactList LISTS[2];
    static const LineTable<FriendsController> EVENTS;
    void ResponseOnWhitelist(LineSubject, Text players) { Replace(List::WHITE, players); }
    void ResponseOnFoelist(LineSubject, Text players) { Replace(List::FOES, players); }
    void Replace(List list, Text players);
    void Show(List list, Text playerId) const;
    void Forget(List list, Text playerId) const;
    void AskWho(Text playerIds);
    void ResponseOnWho(const GameInfoResponse* response) const;
    std::vector<std::string>& Ids(List list) { return mIds[static_cast<size_t>(list)]; }
    std::vector<std::string> mIds[2];
};

}  // namespace qd
