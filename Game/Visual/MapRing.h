#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// A ring on the ground of a map. Its colour shows whether its object belongs to the player, a friend or an enemy. White
// arcs turn around a selected object.
class MapRing : public Disposable {
public:
    MapRing();
    void Dispose() override;
    void SetColor(Color32 color);
    void SetChosen(bool value);
    void SetVisible(bool value);  // shows the coloured ring; the arcs are shown by `SetChosen`
    // Call it in each frame. `unit` is the size of an interface unit on the map.
    void Show(const Vector2& place, float radius, float unit);
private:
    static constexpr size_t ARCS = 4;
    void SetLine(GfxShape& shape, const Vector2& place, float radius, float width) const;
    Ref<GfxShape> mFill, mEdge;
    std::array<Ref<GfxShape>, ARCS> mArcs;
    bool mIsChosen = false;
};

}  // namespace qd
