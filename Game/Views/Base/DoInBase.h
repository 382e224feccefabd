#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// For actions that are only possible in the base. Processes `call` at once if the player is there, otherwise once they
// have agreed to go there. While the base is attacked, the player is told to wait.
void DoInBase(Ref<Call> call);

// Goes to the base, or loads it again if the player is there already, and processes `call` once the base is shown.
void ShowBaseAndCall(Ref<Call> call);

}  // namespace qd
