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
    enum class Kind { ALARM, RESULT, REWARD, SPEECH, NEWS, OFFER, QUESTION };  // the weightiest first
    std::string Id;  // one that waits already takes the new one's place
    Kind What;
    Ref<Call> Open;           // at once, or not at all. Once its target is gone nobody comes
    std::string Notice = {};  // what its notice says; none: it has no notice, or one of its own
    double After = 0;         // seconds, in which the player may act
    // The server's answer to the last press, such as the box that a reward brings: it comes at once, unless the hand
    // has gone on.
    bool IsAnswer = false;
};

}  // namespace qd

namespace qd::doors::Visitors {

inline Slot<void(Visit visit)> Announce;

}  // namespace qd::doors::Visitors

namespace qd {

// For what answers the player with more than a message, such as a question: opens it at once, but neither in a fight
// nor on the way to another view. Then it comes afterwards. Messages do so by themselves, see `doors::Popups::Answer`.
void OpenOnceThere(std::string id, Ref<Call> open);

}  // namespace qd
