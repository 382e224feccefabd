#pragma once
#include "Lib/Engine/GameData/Context.h"

namespace qd {

// Remembers that the player was told that a ship, building or fleet is too heavy, so that they are told only once.
class OverweightFlag {
public:
    // True if the player has to be told now. `hasListeners` is false if no dialog or view could show the message.
    bool MustTell(bool isOverweight, bool hasListeners = true) {
        if (!isOverweight) mIsTold = false;
        return isOverweight && hasListeners && !std::exchange(mIsTold, true);
    }
private:
    bool mIsTold = false;
};

// Whether the "mass" of a ship or building is known and no more than its type allows.
inline bool IsMassWithinLimit(const Context* object) {
    const int mass = object ? object->GetValueOrElse("mass", -1) : -1;
    return mass >= 0 && mass <= object->GetValueOrElse("type.maxMass", -1);
}

}  // namespace qd
