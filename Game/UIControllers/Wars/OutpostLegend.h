#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

struct MiningOutpostLegendInitData : DialogInitProperties {};

}  // namespace qd
