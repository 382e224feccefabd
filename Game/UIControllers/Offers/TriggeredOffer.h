#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The pack that the server promotes, once its price is known.
struct TriggeredOfferInitData : DialogInitProperties {};

}  // namespace qd
