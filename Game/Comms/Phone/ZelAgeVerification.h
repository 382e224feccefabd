#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// Asks the phone whether the player is old enough, or has a parent's permission. Main thread.
struct ZelAgeVerification {
    // Calls either `onAllowed` or `onRefused`, and only once. `onRefused` gets the key of the text that says why the
    // player may not play. If the phone doesn't answer, `onAllowed` is called.
    static void ValidateUserAgeRangeAsync(Ref<Call> onAllowed, Ref<CallWith<std::string_view>> onRefused);
    static constexpr double ANSWER_SECONDS = 10;
};

}  // namespace qd
