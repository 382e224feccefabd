#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Color.h"
#include "Platform/Scene/SceneObject.h"
#include <span>

namespace qd {

// Grains on the ground of a map, in rings around a star or a planet: from nearby it would be empty between the things
// that stand there. They are the same in every run. Main thread.
class RingDust : public Disposable {
public:
    struct Lane {
        float From, To;  // radiuses
        float Room;      // one grain in a square with that side
    };
    RingDust(SceneObject& scene, std::string_view layer, std::span<const Lane> lanes, float size, Color32 brightest);
    void Dispose() override;
    void Show(const Vector2& middle, float turn);  // radians
private:
    Ref<SceneObject> mGrains;
};

}  // namespace qd
