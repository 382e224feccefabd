#pragma once
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

class GameInfoResponse;

// The lists of players that the player keeps: whom they trust ("whitelist") and whom they don't ("foelist"). Below the
// object's node each player has one with what is known of them. `FindFirstObj<FriendsController>` of the base leads
// here.
class FriendsController : public BaseObjectController {
    using Text = std::string_view;
public:
    enum class List { WHITE, FOES };

    void Init() override;
    void Dispose() override;
    bool DispatchEvent(Tokens line) override;

    bool Holds(List list, Text playerId) const;
    // False when nothing changes: the player is listed already, or the list is full, of which a message tells.
    bool AddTo(List list, Text playerId);
    bool RemoveFrom(List list, Text playerId);

    // asks who of them is online, and for their present names and alliances
    void AskAboutFoes();

    Event<> OnTrustChanged;  // the whitelist has changed; `PlayerRelations` tells of foes
private:
    struct Kept;
    static const Kept LISTS[2];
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
