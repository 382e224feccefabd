#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "QDProto/Enumerations.h"

namespace qd {

// Opens the dialog in which the player links another way to sign in to their base. Only one such dialog can be open.
struct AccountLinkingInitData : DialogInitProperties {
    // The dialog signs in to this provider at once. If it is `none`, the player chooses one.
    proto::AuthPlatform Network = proto::AuthPlatform::none;
    // if true and signing in fails, the player is asked once more to link a Google account
    bool IsForGoogleOnly = false;
    Ref<Call> OnClosed;
};

}  // namespace qd
