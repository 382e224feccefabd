#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Color.h"
#include "Platform/Scene/SceneObject.h"
#include <span>

namespace qd {

// Grains of dust on the ground of a map, in rings around a star or a planet. They keep the ground from looking empty
// when the camera is near. Main thread.
class RingDust : public Disposable {
public:
    struct Lane {
        float From, To;  // radiuses
        float Room;      // the side of a square that contains one grain on average
    };
    RingDust(SceneObject& scene, std::string_view layer, std::span<const Lane> lanes, float size, Color32 brightest);
    void Dispose() override;
    void Show(const Vector2& middle, float turn);  // `turn` is in radians
private:
    Ref<SceneObject> mGrains;
};

}  // namespace qd
