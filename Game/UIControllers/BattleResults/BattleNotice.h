#pragma once
#include "Game/Views/ViewInitParams.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class Context;
class HUDNotificationItem;

// Tells that the player's base or fleet is in a battle, and how long that lasts at most. A tap leads back to the
// defence of the base, as does every way home; besides it is offered once. One for each session.
class BattleNotice : public Disposable {
public:
    BattleNotice();
    void Update(float dt);
    void Dispose() override;
    void TellOfRaid(std::string_view battle, double beginsAt);  // when it is announced, and when it has begun
    void NoteWhetherBusy(double left);                          // right before that: seconds until it begins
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
    bool mIsOfBase = false;           // also seen in other battles
    bool mHasDefended = false;        // who has been there knows the way
    bool mIsThere = false;            // in it
    bool mHasFought = false;          // elsewhere, since it was announced
    bool mWasBusy = false;            // with a dialog when it began, which may have closed it
    static inline std::string sLeft;  // the battle that the player had left, or said no to, as their session ended
};

}  // namespace qd
