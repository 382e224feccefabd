#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// What the unsaved design of a ship or module costs, from its node. A design ends with its order, so one that the server would refuse
// must not be ordered.
namespace DesignPrice {
    bool CanPay(const Context& design);                 // its resources
    int Coins(const Context& design);                   // to have it at once; -1 while the server counts anew
    bool CanPayCoins(const Context& design);
}

}  // namespace qd
