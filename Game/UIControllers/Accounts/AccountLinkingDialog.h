#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"
#include "QDProto/Enumerations.h"

namespace qd {

// The player links another way to sign in to their base; one such dialog at a time.
struct AccountLinkingInitData : DialogInitProperties {
    // Where it begins to sign in; none: the player chooses.
    proto::AuthPlatform Network = proto::AuthPlatform::none;
    bool IsForGoogleOnly = false;  // what goes wrong leads back to the dialog below
    Ref<Call> OnClosed;
};

}  // namespace qd
