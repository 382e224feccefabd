#pragma once
#include "Game/Controllers/Queries/PlayerInfoQueryManager.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/UIManagement/DialogController.h"

namespace qd {

class SocialFriendship;

// Another player, as the server tells of them, and how the player stands to them: "standing" (a friend, has asked, was
// asked), "isFoe", and what has changed in "feedback". All at "dialog.infoPopup".
class PlayerInfoController : public DialogController {
    DESCRIBED(PlayerInfoController, DialogController)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    DESCRIBED_END
public:
    void InitDialog(PlayerInfoInitData& record);
    static bool CanOpen(PlayerInfoInitData& record);  // neither for the player themselves nor without an id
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
