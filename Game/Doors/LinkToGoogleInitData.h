#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Asks the player to sign in with a Google account, for features that need one. The call is processed after the player
// has signed in; it may be null.
struct LinkToGoogleInitData : DialogInitProperties {
    explicit LinkToGoogleInitData(Ref<Call> onLoginComplete = nullptr) : OnLoginComplete(std::move(onLoginComplete)) {}
    const Ref<Call> OnLoginComplete;
};

}  // namespace qd
