#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// A message that blocks the game because it can't go on: there is no connection, the client is too old, or the login
// was refused.
struct SystemMessage {
    enum class Back { ASKS_TO_QUIT, QUITS, PRESSES_BUTTON };
    std::string Text;         // a key in the texts that come with the client
    std::string Button = {};  // the key of the button's text; empty: there is no button
    Ref<Call> OnButton = nullptr;
    Back BackKey = Back::ASKS_TO_QUIT;
    bool IsReported = false;
};

namespace doors::SystemMessages {

// Shows the message. If another message is open, returns false and shows this one after it.
inline Slot<bool(const SystemMessage& message)> Show;
inline Slot<void()> Remove;  // removes the message that is shown, and shows the next one if there is one
inline Slot<void()> RemoveAll;
inline Slot<bool()> IsActive;

}  // namespace doors::SystemMessages
}  // namespace qd
