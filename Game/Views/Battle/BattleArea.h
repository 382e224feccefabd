#pragma once
#include "Lib/Core/Math/IsoCartXForms.h"
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// Where a battle is fought: a circle on the ground, seen as an ellipse. The camera can't leave it. Ships can only leave
// it if the edge allows that.
class BattleArea : public Disposable {
public:
    enum class Edge { HOLDS_SHIPS, LETS_ESCAPE };
    // Middle and radius are in the server's units.
    BattleArea(const IsoCartXForms& iso, const Vector2& middle, float radius, Edge edge);
    void Dispose() override;
    Rect Bounds() const { return Rect::Between(mMiddle - mHalf, mMiddle + mHalf); }
    void ShowEdge(bool isShown);
    void Update(float dt);
    bool Contains(const Vector2& place) const;  // always true where the battle has no edge
    // The last point on the way from `from` to `to` that lies in the area. If `from` lies outside, the nearest point of
    // the edge.
    Vector2 ClampPosition(const Vector2& from, const Vector2& to) const;
private:
    const Vector2 mMiddle, mHalf;  // on the display; `mHalf` is half the size
    Ref<GfxShape> mEdge, mBeyond;
};

}  // namespace qd
