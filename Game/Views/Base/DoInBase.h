#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// For actions that are only possible in the base. Processes `call` at once if the player is there. Otherwise asks the
// player whether to go there first. If the base is being attacked, tells them to wait instead.
void DoInBase(Ref<Call> call);

// Goes to the base, or loads it again if the player is there already, and processes `call` once the base is shown.
void ShowBaseAndCall(Ref<Call> call);

}  // namespace qd
