#pragma once
#include "Platform/Base/Call.h"
#include "Platform/Base/Slot.h"

namespace qd {

// What blocks the game when it can't go on: no connection, a version that is too old, a refused sign-in.
struct SystemMessage {
    enum class Back { ASKS_TO_QUIT, QUITS, PRESSES_BUTTON };
    std::string Text;         // a key of the texts that come with the client
    std::string Button = {};  // the same; none: there is no button
    Ref<Call> OnButton = nullptr;
    Back BackKey = Back::ASKS_TO_QUIT;
    bool IsReported = false;
};

namespace doors::SystemMessages {

// False when it can't be shown now; then it follows the one that is up.
inline Slot<bool(const SystemMessage& message)> Show;
inline Slot<void()> Remove;  // the one that is up; the next one follows
inline Slot<void()> RemoveAll;
inline Slot<bool()> IsActive;

}  // namespace doors::SystemMessages
}  // namespace qd
