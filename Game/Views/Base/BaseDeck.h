#pragma once
#include "Game/Views/Base/GridMarks.h"

namespace qd {

class BaseModule;
class DeckLights;
class GameView;
class GfxDisplay;
class GfxTextureAtlas;
class PowerLines;

// The platform of a base, on which its buildings stand: its ground with blocks and roads, its light, what is marked on
// it, and the lines that hand on power. A part of the view that shows the base, at peace or attacked. Main thread.
class BaseDeck : public Disposable {
public:
    explicit BaseDeck(GameView& view);  // which owns this
    void Dispose() override;
    void Update(float dt);
    void SetPoweredDistance(int cells);
    static Rect Extent(const IsoCartXForms& iso);  // as it is seen
private:
    void Draw();  // what has changed on it
    void DrawGround();
    void FindPowerLines();
    struct Power;
    Power FindPower() const;
    bool MarkPower(const BaseModule& held, std::vector<GridMarks::Mark>& marks) const;
    void ShowPlatform(Ref<GfxTextureAtlas> atlas);
    void ShowBlocks(Ref<GfxTextureAtlas> atlas);
    Ref<GfxDisplay> LayOnGround(
        const Ref<GfxTextureAtlas>& atlas, std::string_view name, float tileSize, const Vector2& cell) const;
    GameView& mView;
    const IsoCartXForms& mIso;
    std::vector<Ref<GfxDisplay>> mGround;
    Ref<DeckLights> mLights;
    Ref<GridMarks> mMarks;
    Ref<PowerLines> mPowerLines;
    int mPoweredDistance = 2;  // cells; the server may say another one
    bool mIsAnyHeld = false;   // a building, by the player
};

}  // namespace qd
