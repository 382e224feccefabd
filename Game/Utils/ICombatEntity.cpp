#include "Game/Utils/ICombatEntity.h"
#include "Lib/Core/Utils/IntersectUtils.h"

namespace qd {

// Takes the entity for a circle. Buildings, which are rectangles, override this.
bool ICombatEntity::CheckInFireArc(const FireArc& arc) const {
    return IntersectUtils::CircleIntersectArc(GetServerPos(), GetServerRadius(), arc);
}

}  // namespace qd
