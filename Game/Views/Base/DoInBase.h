#pragma once
#include "Platform/Base/Call.h"

namespace qd {

// For what can only be done in the base: there at once, from elsewhere once the player has agreed to go home. During an
// attack on the base they read that it must wait.
void DoInBase(Ref<Call> call);

// Goes to the base, anew if it is there, and calls when the player sees it.
void ShowBaseAndCall(Ref<Call> call);

}  // namespace qd
