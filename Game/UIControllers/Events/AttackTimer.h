#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the HUD above the base for events in which fleets attack it. Its button lets them come.
struct AttackTimerInitData : DialogInitProperties {};

}  // namespace qd
