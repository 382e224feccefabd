#pragma once
#include "Platform/Base/Call.h"
#include "QDProto/Forward.h"

namespace qd {

// The player links another way to sign in to their base; one such dialog at a time.
void SpawnAccountLinkingDialog();
void SpawnAccountLinkingDialog(proto::AuthPlatform network, Ref<Call> onClosed);        // begins with the sign-in there
void SpawnGoogleLinkingDialog();                        // begins with the sign-in at Google, and leads back to the dialog below
// For what works only with a Google account; the call may be null.
void ShowLinkToGoogleDialog(Ref<Call> callbackAfterGoogleIsPrimaryAccount);

}  // namespace qd
