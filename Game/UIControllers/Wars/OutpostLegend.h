#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Explains the states of the outposts that alliances fight for.
struct MiningOutpostLegendInitData : DialogInitProperties {};

}  // namespace qd
