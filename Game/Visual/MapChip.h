#pragma once
#include "Game/Visual/MapLabels.h"

namespace qd {

class GfxShape;

// A short text on a dark plate: a flight time, or the number of one of the player's fleets.
class MapChip : public Disposable {
public:
    // Placeholders in the text show values of `node`.
    MapChip(
        MapLabels& labels, std::string_view text, Context* node, MapLabel::Importance importance = MapLabel::CHOSEN);
    void Dispose() override;
    // Call this if the chip was put where nothing covers it. Other chips are hidden while something is in their way.
    void SetHasRoom() { mText->SetHasRoom(); }
    enum class Side { BELOW, ABOVE, LEFT, RIGHT };
    // Call it in each frame. `unit` is the size of an interface unit on the map.
    void Show(const Vector2& place, float unit, Side side = Side::BELOW);
    Rect AreaAt(const Vector2& place, float unit, Side side) const;
    void Hide();
private:
    Ref<MapLabel> mText;
    Ref<GfxShape> mPlate;
};

}  // namespace qd
