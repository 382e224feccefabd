#pragma once
#include "Game/Comms/Forward.h"
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// The player's invitations to friends: what they bring, and whether the player has said who has invited them. The
// node's "code" is the one that the player gives to friends. "prizes" has a node for each prize: its "type",
// "quantity", how many "friends" it takes, and "state" (open, ready or claimed).
class SocialInviteSystemController : public BaseObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
    void RequestCode();          // asks the server for the player's code, unless it is known
    Event<bool> OnCodeAnswered;  // true: the code is there
    std::string Code() const { return Node().GetValueOrElse("code", ""); }
    bool ShareCode() const;  // opens the phone's own menu for sharing; false: the phone has none
    void CopyToClipboardCode() const;

    void RequestPrizes() const;  // `OnPrizesReceived` brings the answer
    Event<> OnPrizesReceived;
    void ClaimSocialInvitePrize(Text prizeId) const;
    int Points() const { return mPoints; }

    // Asks the player who has invited them, after they have linked an account. Players who have already answered aren't
    // asked. Right after a change of accounts, the client doesn't know whether they have, so the question waits. If the
    // connection is lost meanwhile, the question comes again.
    void OpenSocialDialog();
    void CallbackAccountSwitchComplete();
    static void NoteAnswered() { sAsked.clear(); }
private:
    void CallbackSocialInviteCode(const FrameworkResponse& response);
    void ReadCode(const FrameworkResponse& response);
    void AskUnlessAnswered();
    static constexpr int UNKNOWN = -1;
    int mPoints = 0, mReedemed = UNKNOWN;
    // the id of a player who was asked who has invited them, and hasn't answered yet
    static inline std::string sAsked;
};

}  // namespace qd
