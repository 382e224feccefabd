#pragma once
#include "Game/Visual/MapLabels.h"

namespace qd {

class GfxShape;

// A short text on a dark plate: how long a way takes, or which of the player's fleets it is.
class MapChip : public Disposable {
public:
    // The text holds places to fill, which are those of the node.
    MapChip(
        MapLabels& labels, std::string_view text, Context* node, MapLabel::Importance importance = MapLabel::CHOSEN);
    void Dispose() override;
    void SetHasRoom() { mText->SetHasRoom(); }  // without this the text hides where something is in its way
    enum class Side { BELOW, ABOVE, LEFT, RIGHT };
    // In each frame, beside that place; `unit` is one of the interface on the map.
    void Show(const Vector2& place, float unit, Side side = Side::BELOW);
    Rect AreaAt(const Vector2& place, float unit, Side side) const;  // where it would be
    void Hide();
private:
    Ref<MapLabel> mText;
    Ref<GfxShape> mPlate;
};

}  // namespace qd
