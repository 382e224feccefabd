#pragma once
#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class SocialFriendship;

// Shows what the server knows about another player. The values are in "dialog.infoPopup". "standing" is the state of
// the friendship: a friend, or a friend request by one of the two players. "isFoe" says whether the other player is on
// the list of foes. "feedback" is a text about the latest change.
class PlayerInfoController : public DialogController {
    DESCRIBED(PlayerInfoController, DialogController)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    DESCRIBED_END
public:
    void InitDialog(PlayerInfoInitData& record);
    static bool CanOpen(PlayerInfoInitData& record);  // false for the player's own id and for an empty one
private:
    void Request();
    void SetPlayerInfoDataFromQuery(const PlayerInfoQueryResponse* response);
    void ShowPlace(int home) const;
    void ResponseOnFriendship(SocialFriendship& friendship);
    void ShowTrust();
    void ResponseOnRelation(std::string_view playerId);
    void ResponseOnIgnored(std::string_view playerId, bool isIgnored);
    static void WriteStanding(const SocialFriendship* friendship);
    std::string mPlayerId;
};

}  // namespace qd
