#include "Game/Entity/Footprint.h"
#include "Game/Entity/BaseObject.h"
#include "Game/Entity/TutorialBuildingRestrictions.h"

namespace qd {

bool Footprint::SetToGridPositionFromWorld(const Vector2& point) {
    const Vector2 cell = mIso->getCartesianGridCoordinatesAt(
        point - mIso->getIsoOffsetFromSize(mObject->OnGrid()->GridSize()));
    if (cell == mGridPos && !mGridPosDirty) return false;
    mGridPos = cell;
    mGridPosDirty = false;
    mLegal = IsPlacementLegal();
    return true;
}

std::array<Vector2, 4> Footprint::Corners() const {
    return BaseObject::CornersOf(*mIso, mGridPos, mObject->OnGrid()->GridSize());
}

bool Footprint::IsPlacementLegal() const {
    const Vector2 size = mObject->OnGrid()->GridSize(), end = mGridPos + size;
    const TutorialBuildingRestrictions& rules = TutorialBuildingRestrictions::Current();
    if (!rules.CanPlace
        || (rules.OnlyPlace
            && (trunc(rules.OnlyPlace->Min()) != trunc(mGridPos) || trunc(rules.OnlyPlace->Size()) != trunc(size))))
        return false;
    if (mGridPos.x < 0 || mGridPos.y < 0 || end.x > GRID_SIZE || end.y > GRID_SIZE) return false;
    const Entity* layer = mObject->Parent();
    return !layer || std::ranges::none_of(layer->Children(), [&](const Ref<Entity>& child) {
        const auto* other = dynamic_cast<const BaseObject*>(child.Get());
        const IGridPositionableController* place = other && other != mObject ? other->OnGrid() : nullptr;
        if (!place) return false;
        const Vector2 from = place->GridPos(), to = from + place->GridSize();
        return from.x < end.x && mGridPos.x < to.x && from.y < end.y && mGridPos.y < to.y;
    });
}

}  // namespace qd
