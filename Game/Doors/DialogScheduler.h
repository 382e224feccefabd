// Schedules a dialog that the player hasn't asked for:
//
//     doors::DialogScheduler::Schedule(
//         {.Id = "rank", .What = ScheduledDialog::Kind::REWARD, .Open = Call::Make<&Ranks::Show>(this)});
//
// `Game/UIControllers/Common/DialogScheduler.h` says when such a dialog opens. Dialogs that the player asks for aren't
// scheduled: they open at once.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

struct ScheduledDialog {
    enum class Kind { ALARM, RESULT, REWARD, SPEECH, NEWS, OFFER, QUESTION };  // the most important first
    std::string Id;  // a new dialog replaces a waiting one with the same id
    Kind What;
    // The call must open the dialog at once or not at all. If its target no longer exists, the dialog is dropped.
    Ref<Call> Open;
    // the text of a notice that is shown while the dialog waits; empty: no notice, or the dialog makes its own
    std::string Notice = {};
    double After = 0;  // how many seconds the dialog waits at least
    // True if the dialog results from the player's last press. Such a dialog opens sooner than others.
    bool IsAnswer = false;
};

}  // namespace qd

namespace qd::doors::DialogScheduler {

inline Slot<void(ScheduledDialog dialog)> Schedule;

}  // namespace qd::doors::DialogScheduler

namespace qd {

// Opens a dialog that results from an order of the player. During a battle or a change of view, the dialog waits for
// the end. To show only a message, use `doors::Popups::ShowOutcome`, which waits in the same way.
void OpenWhenPossible(std::string id, Ref<Call> open);

}  // namespace qd
