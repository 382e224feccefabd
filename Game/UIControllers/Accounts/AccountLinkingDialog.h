#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "QDProto/Enumerations.h"

namespace qd {

// The player links another way to sign in to their base; one such dialog at a time.
struct AccountLinkingInitData : DialogInitProperties {
    // The provider to sign in to at once; none: the player chooses one.
    proto::AuthPlatform Network = proto::AuthPlatform::none;
    bool IsForGoogleOnly = false;  // if signing in fails, `LinkToGoogleInitData` is opened again
    Ref<Call> OnClosed;
};

}  // namespace qd
