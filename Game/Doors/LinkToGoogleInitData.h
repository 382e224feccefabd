#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// For what works only with a Google account; the call comes once the player has signed in with one, and may be null.
struct LinkToGoogleInitData : DialogInitProperties {
    explicit LinkToGoogleInitData(Ref<Call> onLoginComplete = nullptr) : OnLoginComplete(std::move(onLoginComplete)) {}
    const Ref<Call> OnLoginComplete;
};

}  // namespace qd
