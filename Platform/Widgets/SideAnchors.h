#pragma once
#include "Platform/Base/Describe.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Where one side of a widget or panel lies: at a share of another object's size, plus a number of units.
struct SideAnchor {
    DESCRIBED_RECORD(SideAnchor)
    FIELD(WeakRef<SceneObject>, Target);  // null if the side isn't anchored
    FIELD(float, Relative) = 0;           // 0 is the target's left or bottom side, 1 its right or top side
    FIELD(int, Absolute) = 0;
    DESCRIBED_END
    void Set(SceneObject* target, float relative, int absolute) {
        Target = target;
        Relative = relative;
        Absolute = absolute;
    }
};

struct SideAnchors {
    DESCRIBED_RECORD(SideAnchors)
    FIELD(SideAnchor, Left);
    FIELD(SideAnchor, Right);
    FIELD(SideAnchor, Bottom);
    FIELD(SideAnchor, Top);
    DESCRIBED_END
    bool AreSet() const { return Left.Target || Right.Target || Bottom.Target || Top.Target; }
};

}  // namespace qd
