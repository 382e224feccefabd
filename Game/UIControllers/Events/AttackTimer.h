#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the panel for events in which fleets attack the base. With a button the player can call the fleets.
struct AttackTimerInitData : DialogInitProperties {};

}  // namespace qd
