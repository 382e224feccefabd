#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// The strip of ground that a beam will burn, with its edges. It fills while the weapon charges, so that players see how
// much time they have to leave it.
class BeamRectShapeUI : public Disposable {
public:
    // `side` is the folder of the shapes: "shipcombatui" or "shipenemycombatui". `look` is "STRIP:EDGE:LENGTH": the
    // shape of the strip, the shape of its edges, and how much of the edges is drawn at each corner. Each part may be
    // missing. Without a length, the edges are drawn as a whole.
    explicit BeamRectShapeUI(std::string_view side, std::string_view look = {});
    void Dispose() override;
    // `half` is the way from the strip's middle line to its edge. `charged` and `alpha` go from 0 to 1.
    void Render(const Vector2& from, const Vector2& to, const Vector2& half, float charged, float alpha);
private:
    void Show(GfxShape* shape, const Vector2& from, const Vector2& to, float alpha) const;
    Ref<GfxShape> mFill, mCharge;
    std::array<Ref<GfxShape>, 4> mEdges;
    float mCorner = 0;
};

}  // namespace qd
