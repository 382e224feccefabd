#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class ScrollCamera;

// Keeps all ships in the picture until the player moves the camera. It does so again once no part of the fight has been
// in view for a while.
class BattleCamera : public Disposable {
public:
    explicit BattleCamera(ScrollCamera& camera);
    enum class Radar { HIDDEN, SHOWN };
    void Follow(const Rect& ships, Radar radar, float dt);
    void Release() { mIsMovedByPlayer = true; }  // call it when the player moves the camera
    void JumpToShips() { mIsFirst = true; }      // lets the camera jump to the ships instead of following them slowly
    bool Sees(const Vector2& place) const;       // whether this place is in the picture and not behind the HUD
    // Call it once a frame. After a while without a fight in view, the camera follows the ships again.
    void LookForFight(bool isSeen, float dt);
private:
    Vector2 FreeHalf() const;
    Vector2 PlaceFor(const Rect& ships) const;
    float Urgency(const Rect& ships) const;
    float ZoomFor(const Vector2& size) const;
    WeakRef<ScrollCamera> mCamera;
    // the last zoom that this class has set; if the camera has another one, the player has changed it
    float mZoom = 0;
    float mRadarWidth = 0;  // the width that the radar covers, as a share of the picture's height
    float mSecondsOutOfView = 0;
    bool mIsFirst = true, mIsMovedByPlayer = false;
};

}  // namespace qd
