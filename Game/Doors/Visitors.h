// What shows itself without having been asked for:
//
//     doors::Visitors::Announce({.Id = "rank", .What = Visit::Kind::REWARD, .Open = Call::Make<&Ranks::Show>(this)});
//
// `Game/UIControllers/Common/Visitors.h` says when it comes. What answers a press opens at once.
#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

struct Visit {
    enum class Kind { ALARM, RESULT, REWARD, SPEECH, NEWS, OFFER, QUESTION };  // the most important first
    std::string Id;  // a new visit replaces one with the same id that still waits
    Kind What;
    Ref<Call> Open;           // opens the dialog at once, or not at all. Dropped when its target is gone
    std::string Notice = {};  // what its notice says; none: it has no notice, or one of its own
    double After = 0;         // seconds before it may open, in which the player can act
    // The server's answer to the last press, such as the box that a reward brings: it comes at once, unless the player
    // has gone on to something else.
    bool IsAnswer = false;
};

}  // namespace qd

namespace qd::doors::Visitors {

inline Slot<void(Visit visit)> Announce;

}  // namespace qd::doors::Visitors

namespace qd {

// Opens a dialog that answers the player, such as a question: at once, or after the battle or the change of view that
// is under way. For a mere message use `doors::Popups::ShowOutcome`, which waits in the same way.
void OpenOnceThere(std::string id, Ref<Call> open);

}  // namespace qd
