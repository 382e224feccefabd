#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The strip of ground that a beam will burn, with its edges. It fills while the weapon charges, so that players see how
// much time they have to leave it.
class BeamRectShapeUI : public Disposable {
public:
    // `side` is "shipcombatui" or "shipenemycombatui". `look` has up to three values, separated by colons: the name of
    // the strip's shape, the name of the edge's shape, and the length of the edge at each corner. Without this length,
    // the whole edge is drawn.
    explicit BeamRectShapeUI(std::string_view side, std::string_view look = {});
    void Dispose() override;
    // `half` leads from the strip's middle line to its edge. `charged` and `alpha` go from 0 to 1.
    void Render(const Vector2& from, const Vector2& to, const Vector2& half, float charged, float alpha);
private:
    void Show(GfxShape* shape, const Vector2& from, const Vector2& to, float alpha) const;
    Ref<GfxShape> mFill, mCharge;
    std::array<Ref<GfxShape>, 4> mEdges;
    float mCorner = 0;
};

}  // namespace qd
