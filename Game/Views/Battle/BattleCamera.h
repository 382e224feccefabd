#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class ScrollCamera;

// Keeps all ships in the picture until the player moves the camera. Then it stays where they move it, as long as they
// look at the fight.
class BattleCamera : public Disposable {
public:
    explicit BattleCamera(ScrollCamera& camera);
    enum class Radar { HIDDEN, SHOWN };
    void Follow(const Rect& ships, Radar radar, float dt);  // once a frame
    void Release() { mIsTaken = true; }                     // the player moves it
    void BeginAgain() { mIsFirst = true; }                  // jumps to the ships, which are elsewhere now
    bool Sees(const Vector2& place) const;  // whether this place is in the picture and not behind the HUD
    // Once a frame. After a while without a fight in view, the camera follows the ships again.
    void LookForFight(bool isSeen, float dt);
private:
    Vector2 FreeHalf() const;
    Vector2 PlaceFor(const Rect& ships) const;
    float Hurry(const Rect& ships) const;
    float ZoomFor(const Vector2& size) const;
    WeakRef<ScrollCamera> mCamera;
    float mZoom = 0;    // that this class has set last; another one was set by the player
    float mBeside = 0;  // how much of the picture's width the radar covers, in parts of its height
    float mMissed = 0;  // for how long none of the fight was seen
    bool mIsFirst = true, mIsTaken = false;
};

}  // namespace qd
