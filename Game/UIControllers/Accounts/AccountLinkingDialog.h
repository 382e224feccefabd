#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "QDProto/Enumerations.h"

namespace qd {

// Opens the dialog in which the player links another way to sign in to their base. There is one such dialog at a time.
struct AccountLinkingInitData : DialogInitProperties {
    // The dialog signs in to this provider at once. With none the player chooses one.
    proto::AuthPlatform Network = proto::AuthPlatform::none;
    bool IsForGoogleOnly = false;  // if signing in fails, `LinkToGoogleInitData` is opened again
    Ref<Call> OnClosed;
};

}  // namespace qd
