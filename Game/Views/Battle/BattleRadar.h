#pragma once
#include "Lib/Engine/Graphics/GfxShape.h"

namespace qd {

class CombatView;
class RadarDisplay;
class RenderTexture;

// A small picture of the whole battle: its edge, and a dot for each ship and building in the colour of its side. It is
// only drawn if many ships take part, or if some are out of the player's sight. Positions in the picture go from (0, 0)
// at the upper left to (1, 1) at the lower right.
class BattleRadar : public Disposable {
public:
    explicit BattleRadar(CombatView& view);
    void Dispose() override;
    void Update(float dt);
    bool IsNeeded() const { return mDisplay != nullptr; }
    Ref<RenderTexture> Texture() const;  // a new texture in each frame
    Rect CameraAreaOnRadar()
        const;  // the area that the game's camera shows, as far as it lies within the radar's picture
    void LookAt(const Vector2& place);
    void Zoom(int steps);  // positive steps: the radar shows more
private:
    bool HidesShips() const;
    void ShowDots();
    void AddDot(const Vector2& place, float radius, const Color32& color);
    Vector2 HalfSize() const;
    void KeepSeenPart();

    CombatView& mView;
    Ref<RadarDisplay> mDisplay;
    Ref<GfxShape> mEdge;
    std::vector<Ref<GfxShape>> mDots;
    size_t mNumDots = 0;  // how many of the dots are in use
    int mZoom = 0;
};

}  // namespace qd
