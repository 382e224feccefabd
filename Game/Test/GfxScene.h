#pragma once
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxDisplay;
class SceneShapes;

// Shows everything that can be drawn on one screen. If there is something new to draw, add it here. The screen is 800
// units high, (0, 0) is its middle, and y grows downwards.
class GfxScene : public ZelBehaviour {
    DESCRIBED(GfxScene, ZelBehaviour)
    DESCRIBED_END
public:
    virtual bool IsMirrored() const { return true; }

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;

private:
    static constexpr int CROWD = 400;
    struct Wanted {
        std::string Picture, Viewport;
        Vector2 Place{};
        float Depth = 0;
        Color32 Color{255, 255, 255};
    };
    void Show(const Wanted& wanted);
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, int index);
    void Make(const Wanted& wanted, const Ref<GfxTextureAtlas>& atlas);
    void ShowTexts();
    void AddDebugDrawing();

    WeakRef<GfxRenderAction> mAction;
    std::vector<Wanted> mWanted;
    std::vector<Ref<GfxTextureAtlas>> mAtlases;  // the atlases of `mWanted`; null until they are loaded
    size_t mMade = 0;
    std::vector<Ref<GfxDisplay>> mShown;
    Ref<SceneShapes> mShapes;
    // sprites that fly in circles, each with the number of circles that it has flown
    std::vector<std::pair<Ref<GfxDisplay>, float>> mCrowd;
};

// The same scene with a camera that doesn't invert the y axis, so the scene is upside down.
class UnmirroredGfxScene : public GfxScene {
    DESCRIBED(UnmirroredGfxScene, GfxScene)
    DESCRIBED_END
public:
    bool IsMirrored() const override { return false; }
};

}  // namespace qd
