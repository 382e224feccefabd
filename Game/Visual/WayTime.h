#pragma once
#include "Game/Visual/MapLabels.h"

namespace qd {

class GfxShape;

// How long a way takes, on a dark plate beside it.
class WayTime : public Disposable {
public:
    // The text holds places to fill, which are those of the node.
    WayTime(MapLabels& labels, std::string_view text, Context* node);
    void Dispose() override;
    enum class Side { BELOW, ABOVE };
    // In each frame, beside that place of the way; `unit` is one of the interface on the map.
    void Show(const Vector2& place, float unit, Side side = Side::BELOW);
    Rect AreaAt(const Vector2& place, float unit, Side side) const;  // where it would be
    void Hide();
private:
    Ref<MapLabel> mText;
    Ref<GfxShape> mPlate;
};

}  // namespace qd
