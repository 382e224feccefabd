#pragma once
#include "Game/Views/Base/GridMarks.h"

namespace qd {

class BaseModule;
class BaseGroundLights;
class GameView;
class GfxDisplay;
class GfxTextureAtlas;
class PowerLines;

// A picture that lies on the ground, and the tile size for which it is drawn.
struct GroundPicture {
    std::string_view Name;
    float TileSize;
};
// Null if the atlas doesn't have the picture.
Ref<GfxDisplay> LayOnGround(
    const IsoCartXForms& iso, const Ref<GfxTextureAtlas>& atlas, const GroundPicture& picture, const Vector2& cell);

// The platform on which the buildings of a base stand, with its roads, lights, marked cells and power lines. The views
// of the player's base and of attacked bases have one. Main thread.
class BaseGround : public Disposable {
public:
    explicit BaseGround(GameView& view);
    void Dispose() override;
    void Update(float dt);
    void SetPoweredDistance(int cells);
    bool HasRoads() const { return mHasRoads; }  // true once the pictures of the roads are loaded
    static Rect Extent(const IsoCartXForms& iso);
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
    Ref<BaseGroundLights> mLights;
    Ref<GridMarks> mMarks;
    Ref<PowerLines> mPowerLines;
    // how many cells power reaches from one building to the next; the server may send another value
    int mPoweredDistance = 2;
    bool mHasRoads = false;
    bool mIsAnyHeld = false;
};

}  // namespace qd
