#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// A message that blocks the game when it can't go on: no connection, a version that is too old, a refused sign-in.
struct SystemMessage {
    enum class Back { ASKS_TO_QUIT, QUITS, PRESSES_BUTTON };
    std::string Text;         // a key of the texts that come with the client
    std::string Button = {};  // the key of the button's text; empty: there is no button
    Ref<Call> OnButton = nullptr;
    Back BackKey = Back::ASKS_TO_QUIT;
    bool IsReported = false;
};

namespace doors::SystemMessages {

// Shows the message. False if another one is shown now: then it follows that one.
inline Slot<bool(const SystemMessage& message)> Show;
inline Slot<void()> Remove;  // removes the message that is shown; the next one follows
inline Slot<void()> RemoveAll;
inline Slot<bool()> IsActive;

}  // namespace doors::SystemMessages
}  // namespace qd
