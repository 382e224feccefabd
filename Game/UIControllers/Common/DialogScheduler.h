#pragma once
#include "Game/Doors/DialogScheduler.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BattleResultDescr;

// A visitor is a dialog or speech that opens without a press of the player: for a raid, a box, news or a question. This
// class alone decides when they may open, so that none appears under the player's finger:
//
// - A visitor waits until the player has touched nothing for a second, and has closed what they were busy with. With a
//   menu or the chat open it waits longer. None comes into a battle, or right before one.
// - A visitor that answers the player's last press doesn't wait, unless they have done something else since.
// - If several wait, the most important one opens. The others are shown as notices, if they have one, or wait on.
// - Offers and questions open only in the base, long after scripts and battles. A question also waits for a success of
//   the player, for the repair of the base, and some minutes after another question. Otherwise a player who was busy
//   for an hour would be asked everything at their first pause. The rewards of a battle are shown in any view.
// - While a visitor's dialog loads, and in the first half second in which it is visible, a press closes it and goes to
//   what was there before. The dialog opens again later, and so does one that a battle has closed unread.
//
//     DialogScheduler::Schedule({.Id = "name", .What = DialogScheduler::Kind::QUESTION, .Open = Call::Make<&AskForName>(nullptr)});
//
// The call may run late and more than once, so it must check whether there is still anything to show. If the server
// must know that the player has seen the dialog, tell it on `DeafAtFirst::OnSeen`. Folders below use the door
// `doors::DialogScheduler::Schedule`.
class DialogScheduler : public Disposable {
public:
    using Kind = ScheduledDialog::Kind;
    DialogScheduler();
    static void Schedule(ScheduledDialog visit);  // has no effect between two sessions
    static void Cancel(std::string_view id);      // to be called when there is no reason for the visit any more
    void Update(float dt);
    void ResponseOnBattle(BattleResultDescr& report);
private:
    struct Waiting : ScheduledDialog {
        double From;  // the earliest time at which it may be shown
    };
    struct Guest : ScheduledDialog {
        std::string Dialog;  // the tag of the visitor's dialog
        double SeenAt = 0;   // seconds of the clock; 0 while the dialog is loading
    };
    static constexpr Logger log = Log::GetLoggerForClass<DialogScheduler>();
    bool MayCome(const Waiting& visit) const;
    bool HasRested(const ScheduledDialog& visit) const;
    bool Open(const Waiting& visit);
    void TellOfOthers();
    bool WasRead() const;
    void FollowGuest();
    void ResponseOnDialog(std::string_view tag);
    void ResponseBeforePress();
    void StepAside();

    inline static WeakRef<DialogScheduler> sCurrent;
    std::vector<Waiting> mWaiting;  // the most important one first
    std::optional<Guest> mGuest;    // the visitor whose dialog the player hasn't read yet
    double mCameAt = 0;             // when the last visitor was shown, in seconds of the clock
    bool mIsSpeakerComing = false;  // a speech was announced, but the server hasn't sent its words yet
    // when a battle was last seen, and when the player was last asked a question
    double mBattleSeenAt = std::numeric_limits<double>::lowest(), mAskedAt = mBattleSeenAt;
    double mRest = 1;  // seconds for which the player must have touched nothing
    bool mHasLost = false;
};

}  // namespace qd
