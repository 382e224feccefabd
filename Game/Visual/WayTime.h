#pragma once
#include "Game/Visual/MapLabels.h"

namespace qd {

class GfxShape;

// How long a way takes, on a dark plate above its middle.
class WayTime : public Disposable {
public:
    // The text holds places to fill, which are those of the node.
    WayTime(MapLabels& labels, std::string_view text, Context* node);
    void Dispose() override;
    void Show(const Vector2& middle, float unit);  // in each frame; `unit` is one of the interface on the map
    void Hide();
    Vector2 Size() { return mText->NameArea().Size(); }
private:
    Ref<MapLabel> mText;
    Ref<GfxShape> mPlate;
};

}  // namespace qd
