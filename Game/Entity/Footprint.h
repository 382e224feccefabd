#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

class BaseObject;

// The cells on which an object of a base would be placed if the player let go of it now, and whether there is room for
// it. An object may not overlap its siblings in the scene.
class Footprint {
public:
    static constexpr float GRID_SIZE = 20;  // the size of the placement grid, in cells
    Footprint(const IsoCartXForms& iso, const BaseObject& object) : mIso(&iso), mObject(&object) {}
    // Moves the footprint's middle to `point`. Returns true if the footprint then covers other cells than before.
    bool SetToGridPositionFromWorld(const Vector2& point);
    void Refresh() { mGridPosDirty = true; }  // call it when the object was turned
    const Vector2& GridPos() const { return mGridPos; }
    bool Legal() const { return mLegal; }
    std::array<Vector2, 4> Corners() const;  // on the display: left, top, bottom, right
private:
    bool IsPlacementLegal() const;
    const IsoCartXForms* mIso;
    const BaseObject* mObject;
    Vector2 mGridPos{0};
    bool mLegal = true, mGridPosDirty = true;
};

}  // namespace qd
