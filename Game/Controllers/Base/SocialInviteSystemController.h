#pragma once
#include "Game/Comms/Forward.h"
#include "Game/Controllers/Base/BaseObjectController.h"

namespace qd {

// The player's invitations to friends. "code" is the player's own code, which friends enter. This class also lets
// players enter the code of a friend.
class SocialInviteSystemController : public BaseObjectController {
    using Text = std::string_view;
public:
    void Init() override;
    void OnPropertySet(Text name, const Value& value) override;
    bool DispatchEvent(Tokens line) override;
    void RequestCode();
    Event<bool> OnCodeAnswered;  // true: `Code` has the player's code now
    std::string Code() const { return Node().GetValueOrElse("code", ""); }
    bool ShareCode() const;  // opens the phone's own menu for sharing; false: the device has no such menu
    void CopyToClipboardCode() const;

    void RequestPrizes() const;  // `OnPrizesReceived` is raised with the answer
    Event<> OnPrizesReceived;
    void ClaimSocialInvitePrize(Text prizeId) const;
    int Points() const { return mPoints; }

    // `OpenSocialDialog` opens the dialog in which players enter the code of the friend who has invited them. It does
    // nothing if the player hasn't linked an account, or has entered a code before.
    //
    // Call `CallbackAccountSwitchComplete` after a change of accounts. It waits until the server has said whether this
    // player has entered a code, and then opens the same dialog.
    void OpenSocialDialog();
    void CallbackAccountSwitchComplete();
    static void NoteAnswered() { sAsked.clear(); }
private:
    static const LineTable<SocialInviteSystemController> EVENTS;
    void ResponseOnPrizes();
    void CallbackSocialInviteCode(const FrameworkResponse& response);
    void ReadCode(const FrameworkResponse& response);
    void AskUnlessAnswered();
    static constexpr int UNKNOWN = -1;
    int mPoints = 0, mReedemed = UNKNOWN;
    // The id of the player who still has to answer the question for a friend's code. Empty if nobody has to.
    static inline std::string sAsked;
};

}  // namespace qd
