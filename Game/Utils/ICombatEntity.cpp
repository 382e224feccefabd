#include "Game/Utils/ICombatEntity.h"
#include "Lib/Core/Utils/IntersectUtils.h"

namespace qd {

// Treats the entity as a circle. Buildings are rectangles, so they override this.
bool ICombatEntity::CheckInFireArc(const FireArc& arc) const {
    return IntersectUtils::CircleIntersectArc(GetServerPos(), GetServerRadius(), arc);
}

}  // namespace qd
