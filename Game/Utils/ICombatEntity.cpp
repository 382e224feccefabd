#include "Game/Utils/ICombatEntity.h"
#include "Lib/Core/Utils/IntersectUtils.h"

namespace qd {

// Whatever has no shape of its own is round.
bool ICombatEntity::CheckInFireArc(const FireArc& arc) const {
    return IntersectUtils::CircleIntersectArc(GetServerPos(), GetServerRadius(), arc);
}

}  // namespace qd
