#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class ScrollCamera;

// Keeps all ships in the picture until the player moves the camera; from then on it is theirs.
class BattleCamera : public Disposable {
public:
    explicit BattleCamera(ScrollCamera& camera) : mCamera(&camera) {}
    void Follow(const Rect& ships, float dt);           // once a frame; no time: at once
private:
    float ZoomFor(const Vector2& size) const;
    WeakRef<ScrollCamera> mCamera;
    Vector2 mPlace{0};                                  // where this has put it
    float mZoom = 0;
    bool mIsFirst = true, mIsTaken = false;
};

}  // namespace qd
