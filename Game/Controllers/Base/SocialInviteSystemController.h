#pragma once
#include "Game/Comms/Forward.h"
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// What the player's invitations bring, and whether they have said who has invited them. The node's "code" is the one
// for friends, "prizes" has a node for each: its "type", "quantity", "friends" that it takes, and "state" (open, ready
// or claimed).
class SocialInviteSystemController : public BaseObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
    void RequestCode();          // unless it is there
    Event<bool> OnCodeAnswered;  // is it there?
    std::string Code() const { return Node().GetValueOrElse("code", ""); }
    bool ShareCode() const;  // by the phone's own means, if it has any
    void CopyToClipboardCode() const;

    void RequestPrizes() const;  // then comes:
    Event<> OnPrizesReceived;
    void ClaimSocialInvitePrize(Text prizeId) const;
    int Points() const { return mPoints; }

    // After linking an account, players are asked who has invited them, unless they have said so. Right after a change
    // of accounts that isn't known yet, so the question waits. If the connection is lost meanwhile, it comes again.
    void OpenSocialDialog();
    void CallbackAccountSwitchComplete();
    static void NoteAnswered() { sAsked.clear(); }
private:
    void CallbackSocialInviteCode(const FrameworkResponse& response);
    void ReadCode(const FrameworkResponse& response);
    void AskUnlessAnswered();
    static constexpr int UNKNOWN = -1;
    int mPoints = 0, mReedemed = UNKNOWN;
    static inline std::string sAsked;  // the player who hasn't answered yet
};

}  // namespace qd
