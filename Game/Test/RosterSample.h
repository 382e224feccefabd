#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct RosterSampleInitData : DialogInitProperties {};

}  // namespace qd
