#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Stands over the base during an event in which fleets come to it: the player lets them come.
struct AttackTimerInitData : DialogInitProperties {};

}  // namespace qd
