#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the panel for events in which enemy fleets attack the base. It has a button that makes them attack at once.
struct AttackTimerInitData : DialogInitProperties {};

}  // namespace qd
