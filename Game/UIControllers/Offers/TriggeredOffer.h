#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Opens the pack that the server recommends, as soon as its price is known.
struct TriggeredOfferInitData : DialogInitProperties {};

}  // namespace qd
