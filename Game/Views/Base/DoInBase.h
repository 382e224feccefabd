#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// For what can only be done in the base. Calls at once if the player is there, else once they have agreed to go home.
// During an attack on the base they read that it must wait.
void DoInBase(Ref<Call> call);

// Goes to the base, or opens it again if the player is there already, and calls once they see it.
void ShowBaseAndCall(Ref<Call> call);

}  // namespace qd
