#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// Asks the phone whether the player is old enough, or has a parent's permission. Main thread.
struct ZelAgeVerification {
    // Exactly one of the calls is processed, once: `onRefused` with the key of the text that tells why. Without an
    // answer the player may go on.
    static void ValidateUserAgeRangeAsync(Ref<Call> onAllowed, Ref<CallWith<std::string_view>> onRefused);
    static constexpr double ANSWER_SECONDS = 10;
};

}  // namespace qd
