#pragma once
#include "Game/Doors/DialogScheduler.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BattleResultDescr;

// Decides when dialogs and speeches may open that the player hasn't asked for, such as news, a question or the report
// of a raid. None is to appear under the player's finger, so:
//
// - A dialog waits until the player has touched nothing for a second, and has closed what they were busy with. With a
//   menu or the chat open it waits longer. None opens in a battle, or right before one.
// - A dialog that answers the player's last press doesn't wait, unless they have done something else since.
// - If several wait, the most important one opens. The others are shown as notices, if they have one, or wait on.
// - Offers and questions open only in the base, long after scripts and battles. A question also waits for a success of
//   the player, for the repair of the base, and some minutes after another question. Otherwise a player who was busy
//   for an hour would be asked everything at their first pause. The rewards of a battle are shown in any view.
// - While a dialog loads, and in the first half second in which it is visible, a press closes it and goes to what was
//   there before. The dialog opens again later, and so does one that a battle has closed unread.
//
//     DialogScheduler::Schedule(
//         {.Id = "name", .What = DialogScheduler::Kind::QUESTION, .Open = Call::Make<&AskForName>(nullptr)});
//
// The call may run late and more than once, so it must check whether there is still anything to show. If the server
// must know that the player has seen the dialog, tell it on `InputGracePeriod::OnSeen`. Folders below use the door
// `doors::DialogScheduler::Schedule`.
class DialogScheduler : public Disposable {
public:
    using Kind = ScheduledDialog::Kind;
    DialogScheduler();
    static void Schedule(ScheduledDialog dialog);  // has no effect between two sessions
    static void Cancel(std::string_view id);       // to be called when there is no reason for the dialog any more
    void Update(float dt);
    void ResponseOnBattle(BattleResultDescr& report);
private:
    struct Waiting : ScheduledDialog {
        double From;  // the earliest time at which the dialog may be shown
    };
    struct UnreadDialog : ScheduledDialog {
        std::string Dialog;  // the tag of the dialog
        double SeenAt = 0;   // when it became visible, in seconds of the clock; 0 while it is loading
    };
    static constexpr Logger log = Log::GetLoggerForClass<DialogScheduler>();
    bool MayOpen(const Waiting& dialog) const;
    bool IsPlayerIdle(const ScheduledDialog& dialog) const;
    bool Open(const Waiting& dialog);
    void ShowOthersAsNotices();
    bool WasRead() const;
    void TrackUnread();
    void ResponseOnDialog(std::string_view tag);
    void ResponseBeforePress();
    void Postpone();

    inline static WeakRef<DialogScheduler> sCurrent;
    std::vector<Waiting> mWaiting;        // the most important one first
    std::optional<UnreadDialog> mUnread;  // the last dialog that was opened, until the player has read it
    double mOpenedAt = 0;                 // when the last dialog was opened, in seconds of the clock
    bool mIsSpeechLoading = false;        // a speech has begun, but the server hasn't sent its words yet
    // when a battle was last seen, and when the player was last asked a question
    double mBattleSeenAt = std::numeric_limits<double>::lowest(), mAskedAt = mBattleSeenAt;
    double mIdleTime = 1;  // seconds for which the player must have touched nothing
    bool mHasLostBattle = false;
};

}  // namespace qd
