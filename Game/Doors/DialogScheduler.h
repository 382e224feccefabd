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
    // Whether the dialog follows from the player's last press. It then opens at once, unless the player has done
    // something else since.
    bool IsAnswer = false;
};

}  // namespace qd

namespace qd::doors::DialogScheduler {

inline Slot<void(ScheduledDialog dialog)> Schedule;

}  // namespace qd::doors::DialogScheduler

namespace qd {

// Opens a dialog that answers the player, such as a question. If a battle or a change of view is going on, the dialog
// opens after it. To show only a message, use `doors::Popups::ShowOutcome`, which waits in the same way.
void OpenWhenPossible(std::string id, Ref<Call> open);

}  // namespace qd
