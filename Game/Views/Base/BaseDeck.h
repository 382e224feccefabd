#pragma once
#include "Game/Views/Base/GridMarks.h"

namespace qd {

class BaseModule;
class DeckLights;
class GameView;
class GfxDisplay;
class GfxTextureAtlas;
class PowerLines;

// A picture of what lies on the ground, drawn for cells of that size.
struct GroundPicture {
    std::string_view Name;
    float TileSize;
};
// Null if the atlas doesn't have the picture.
Ref<GfxDisplay> LayOnGround(
    const IsoCartXForms& iso, const Ref<GfxTextureAtlas>& atlas, const GroundPicture& picture, const Vector2& cell);

// The platform of a base, on which its buildings stand: its ground with blocks and roads, its light, what is marked on
// it, and the lines that hand on power. A part of the view that shows the base, at peace or attacked. Main thread.
class BaseDeck : public Disposable {
public:
    explicit BaseDeck(GameView& view);  // which owns this
    void Dispose() override;
    void Update(float dt);
    void SetPoweredDistance(int cells);
    bool HasRoads() const { return mHasRoads; }    // once their pictures are loaded
    static Rect Extent(const IsoCartXForms& iso);  // the area that it covers on the display
private:
    void Draw();
    void DrawGround();
    void FindPowerLines();
    struct Power;
    Power FindPower() const;
    bool MarkPower(const BaseModule& held, std::vector<GridMarks::Mark>& marks) const;
    void ShowPlatform(Ref<GfxTextureAtlas> atlas);
    void ShowBlocks(Ref<GfxTextureAtlas> atlas);
    void Lay(const Ref<GfxTextureAtlas>& atlas, const GroundPicture& picture, const Vector2& cell);
    GameView& mView;
    const IsoCartXForms& mIso;
    std::vector<Ref<GfxDisplay>> mGround;
    Ref<DeckLights> mLights;
    Ref<GridMarks> mMarks;
    Ref<PowerLines> mPowerLines;
    int mPoweredDistance = 2;  // cells; the server may say another one
    bool mHasRoads = false;
    bool mIsAnyHeld = false;  // whether the player is moving a building
};

}  // namespace qd
