#pragma once
#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class SocialFriendship;

// Shows what the server knows about another player, and whether this player is a friend or a foe. The template finds
// all these values at "dialog.infoPopup" in the data tree.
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
