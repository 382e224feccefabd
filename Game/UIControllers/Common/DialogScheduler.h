#pragma once
#include "Game/Doors/DialogScheduler.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Disposable.h"

namespace qd {

class BattleResultDescr;

// Decides when to open dialogs and speeches that the player hasn't asked for, such as news, a question or the report of
// a raid. They must not appear under the player's finger. The rules are:
//
// - A dialog waits until the player has touched nothing for a second, and has closed what they were busy with.
// - No dialog opens in a battle or right before one.
// - If several dialogs wait, the most important one opens.
// - Offers and questions open only in the base, long after scripts and battles.
// - A press on a dialog that has just appeared closes it and goes to what was there before. The dialog opens later.
//
//     DialogScheduler::Schedule(
//         {.Id = "name", .What = DialogScheduler::Kind::QUESTION, .Open = Call::Make<&AskForName>(nullptr)});
//
// The call may run late and more than once, so it must check whether there is still anything to show. If the server
// must know that the player has seen the dialog, report it in a handler of `InputGracePeriod::OnSeen`. Folders that
// can't include this header call `doors::DialogScheduler::Schedule`.
class DialogScheduler : public Disposable {
public:
    using Kind = ScheduledDialog::Kind;
    DialogScheduler();
    static void Schedule(ScheduledDialog dialog);  // does nothing if there is no session
    static void Cancel(std::string_view id);       // call this when there is no longer a reason for the dialog
    void Update(float dt);
    void ResponseOnBattle(BattleResultDescr& report);
private:
    struct Waiting : ScheduledDialog {
        double From;  // the earliest time at which the dialog may open
    };
    struct UnreadDialog : ScheduledDialog {
        std::string Dialog;
        double SeenAt = 0;  // when the dialog became visible, as `TimeManager::GetTimeSeconds`; 0 while it is loading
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
    double mOpenedAt = 0;                 // when the last dialog was opened, as `TimeManager::GetTimeSeconds`
    bool mIsSpeechLoading = false;        // a speech has begun, but the server hasn't sent its text yet
    // when a battle was last seen, and when the player was last asked a question
    double mBattleSeenAt = std::numeric_limits<double>::lowest(), mAskedAt = mBattleSeenAt;
    double mIdleTime = 1;  // how many seconds the player must have touched nothing
    bool mHasLostBattle = false;
};

}  // namespace qd
