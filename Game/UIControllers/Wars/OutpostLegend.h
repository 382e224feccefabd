#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// What the states of outposts mean that alliances fight for.
struct MiningOutpostLegendInitData : DialogInitProperties {};

}  // namespace qd
