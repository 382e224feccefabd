#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Decides when to tell the player that a ship, building or fleet is too heavy: once, and again only after the mass was
// within the limit.
class OverweightWarningState {
public:
    // Returns true if the player should be told now. `hasListeners` is false if no dialog or view could show the
    // message.
    bool MustTell(bool isOverweight, bool hasListeners = true) {
        if (!isOverweight) mIsOverweight = false;
        return isOverweight && hasListeners && !std::exchange(mIsOverweight, true);
    }
private:
    bool mIsOverweight = false;  // the player has been told, and the mass is still above the limit
};

// Returns false if the server hasn't sent the "mass" yet.
inline bool IsMassWithinLimit(const Context* object) {
    const int mass = object ? object->GetValueOrElse("mass", -1) : -1;
    return mass >= 0 && mass <= object->GetValueOrElse("type.maxMass", -1);
}

}  // namespace qd
