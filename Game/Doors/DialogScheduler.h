// Schedules a dialog that the player hasn't asked for:
//
//     doors::DialogScheduler::Schedule(
//         {.Id = "rank", .What = ScheduledDialog::Kind::REWARD, .Open = Call::Make<&Ranks::Show>(this)});
//
// `Game/UIControllers/Common/DialogScheduler.h` says when it opens. A dialog that a press asks for opens at once.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

struct ScheduledDialog {
    enum class Kind { ALARM, RESULT, REWARD, SPEECH, NEWS, OFFER, QUESTION };  // the most important first
    std::string Id;  // a new dialog replaces one with the same id that still waits
    Kind What;
    Ref<Call> Open;           // opens the dialog at once, or not at all. Dropped when its target is gone
    std::string Notice = {};  // what its notice says; none: it has no notice, or one of its own
    double After = 0;         // seconds before it may open, in which the player can act
    // The server's answer to the last press, such as the box that a reward brings: it opens at once, unless the
    // player has gone on to something else.
    bool IsAnswer = false;
};

}  // namespace qd

namespace qd::doors::DialogScheduler {

inline Slot<void(ScheduledDialog dialog)> Schedule;

}  // namespace qd::doors::DialogScheduler

namespace qd {

// Opens a dialog that answers the player, such as a question: at once, or after the battle or the change of view that
// is under way. For a mere message use `doors::Popups::ShowOutcome`, which waits in the same way.
void OpenWhenPossible(std::string id, Ref<Call> open);

}  // namespace qd
