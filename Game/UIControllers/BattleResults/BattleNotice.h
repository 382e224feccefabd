#pragma once
#include "Game/Views/ViewInitParams.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Object.h"

namespace qd {

class Context;
class HUDNotificationItem;

// The notice that the player's base or fleet is in a battle, and how long the battle may last. A tap on the notice
// shows the battle. A popup asks the player once whether to defend the base. There is one object of this class for each
// session.
class BattleNotice : public Disposable {
public:
    BattleNotice();
    void Update(float dt);
    void Dispose() override;
    // Called when a raid is announced, and again when it begins.
    void NoteRaid(std::string_view battle, double beginsAt);
    // Called before `NoteRaid`; `left` is the seconds until the raid begins.
    void RememberIfPlayerIsBusy(double left);
    void EndRaid();
private:
    void AnnounceDefence(double after);  // asks the player in `after` seconds whether they want to defend the base
    void OfferDefence();
    void ResponseOnAnswer(std::string_view button);
    void WriteTimes(Context& node);
    void Join() const;
    void GoHome() const;
    void End();
    CombatInitParams mRaid;
    double mRaidAt = 0;  // when the raid begins, as `TimeManager::GetTimeSeconds`
    // when the popup about the defence was first due, or 0; it opens later if another message is in the way
    double mAskedAt = 0;
    // When the battle begins and ends, as `TimeManager::GetTimeSeconds`. The end is 0 until the player has been in the
    // battle.
    double mBeginsAt = 0, mEndsAt = 0;
    Ref<HUDNotificationItem> mNotice;
    bool mIsOfBase = false;     // true for a raid on the base, false for a battle of a fleet
    bool mHasDefended = false;  // the player has been in the defence or has refused it, and isn't asked again
    bool mIsInDefence = false;
    bool mHasFought = false;  // the player was in another battle after this raid had been announced
    bool mWasBusy = false;
    static inline std::string sLeft;  // the battle that the player had left or refused before the session ended
};

}  // namespace qd
