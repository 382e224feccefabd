#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Platform/Math/Color.h"

namespace qd {

// A circle around a ship that glides to where the server says, for developers. Times are the server's milliseconds.
class DebugCircle {
public:
    explicit DebugCircle(Color32 color) : mColor(color) {}
    void SetVisible(bool value) { mVisible = value; }
    void SetRadius(float radius, uint32_t animTime);
    void SetPosition(const Vector2& position, uint32_t targetTime);
    void Update(uint32_t currTime, uint32_t dt, const IsoCartXForms& iso);
    const Vector2& Pos() const { return mPos; }  // on the display
    float Radius() const { return mRadius; }     // server units
private:
    Color32 mColor;
    bool mVisible = false;
    float mTargetRadius = 0, mRadius = -1;
    uint32_t mRadiusAnimTime = 0, mTargetPosTime = 0;
    Vector2 mTargetPos{0}, mPos{0};
};

}  // namespace qd
