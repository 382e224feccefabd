#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

// A dashed line on the ground of a map, from a fleet to its goal. The dashes move towards the goal.
class MapRoute : public Disposable {
public:
    static constexpr int MAX_PIECES = 24;
    explicit MapRoute(std::string_view layer = "ground") : mLayer(layer) {}
    void Dispose() override;
    // Call it in each frame, with places from the start to the end. `unit` is the size of an interface unit on the map.
    void Show(std::span<const Vector2> places, float unit);
    void Hide();
    void SetColor(const Color32& value) { mColor = value; }
private:
    const std::string mLayer;
    Color32 mColor{189, 238, 255};
    std::vector<Ref<GfxShape>> mPieces;
};

}  // namespace qd
