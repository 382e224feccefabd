#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class ScrollCamera;

// Keeps all ships in the picture until the player moves the camera; from then on it is theirs.
class BattleCamera : public Disposable {
public:
    explicit BattleCamera(ScrollCamera& camera);
    void Follow(const Rect& ships, float dt);  // once a frame
    void Release() { mIsTaken = true; }        // the player moves it
private:
    float ZoomFor(const Vector2& size) const;
    WeakRef<ScrollCamera> mCamera;
    float mZoom = 0;  // as this has set it
    bool mIsFirst = true, mIsTaken = false;
};

}  // namespace qd
