#pragma once
#include "Game/Visual/MapLabels.h"

namespace qd {

class GfxShape;

// A short text on a dark plate: how long a way takes, or which of the player's fleets it is.
class MapChip : public Disposable {
public:
    // The node fills in the placeholders of the text.
    MapChip(
        MapLabels& labels, std::string_view text, Context* node, MapLabel::Importance importance = MapLabel::CHOSEN);
    void Dispose() override;
    // the caller has found a free place: without this, the text hides where something is in its way
    void SetHasRoom() { mText->SetHasRoom(); }
    enum class Side { BELOW, ABOVE, LEFT, RIGHT };
    // Call it in each frame. Draws the chip beside that place; `unit` is the size of an interface unit on the map.
    void Show(const Vector2& place, float unit, Side side = Side::BELOW);
    Rect AreaAt(const Vector2& place, float unit, Side side) const;  // the area that it would cover there
    void Hide();
private:
    Ref<MapLabel> mText;
    Ref<GfxShape> mPlate;
};

}  // namespace qd
