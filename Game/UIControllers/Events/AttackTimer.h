#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the panel above the base for events in which fleets attack it. A button on the panel calls the fleets.
struct AttackTimerInitData : DialogInitProperties {};

}  // namespace qd
