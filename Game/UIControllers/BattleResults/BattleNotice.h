#pragma once
#include "Game/Views/ViewInitParams.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class Context;
class HUDNotificationItem;

// The notice that the player's base or fleet is in a battle, and how long that lasts at most. A tap on it leads back to
// the defence of the base, as going home does. A popup offers the defence once. One for each session.
class BattleNotice : public Disposable {
public:
    BattleNotice();
    void Update(float dt);
    void Dispose() override;
    void TellOfRaid(std::string_view battle, double beginsAt);  // when it is announced, and when it has begun
    void NoteWhetherBusy(double left);                          // before `TellOfRaid`; seconds until the raid begins
    void EndRaid();
private:
    void AnnounceDefence(double after);  // seconds
    void OfferDefence();
    void ResponseOnAnswer(std::string_view button);
    void WriteTimes(Context& node);
    void Join() const;
    void GoHome() const;
    void End();
    CombatInitParams mRaid;
    double mRaidAt = 0;                 // when it begins, in seconds of the clock
    double mAskedAt = 0;                // when the player was to be asked first; 0: not yet
    double mBeginsAt = 0, mEndsAt = 0;  // seconds of the clock, known only to those who have seen the battle
    Ref<HUDNotificationItem> mNotice;
    bool mIsOfBase = false;           // then the notice is shown in other battles, too
    bool mHasDefended = false;        // the player has been in the defence, or has said no: they aren't asked again
    bool mIsThere = false;            // the player is in the defence now
    bool mHasFought = false;          // in another battle, since the raid was announced
    bool mWasBusy = false;            // a dialog was open as the raid began, which may have closed it
    static inline std::string sLeft;  // the battle that the player had left, or said no to, as their session ended
};

}  // namespace qd
