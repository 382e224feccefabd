#pragma once
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

class GfxDisplay;
class SceneShapes;

// Every kind of batch on one screen: sprites over each other and in a crowd, what glows, texts and lines for
// developers. What a new kind draws belongs here, too. 800 units high, (0, 0) is the middle, and y grows downwards as
// in all of the game's views.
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
    std::vector<Ref<GfxTextureAtlas>> mAtlases;  // of `mWanted`; null until they are loaded
    size_t mMade = 0;
    std::vector<Ref<GfxDisplay>> mShown;
    Ref<SceneShapes> mShapes;
    std::vector<std::pair<Ref<GfxDisplay>, float>> mCrowd;  // and where on its way each is
};

// The same through a camera that doesn't turn the picture over: the scene stands on its head.
class GfxScenePlain : public GfxScene {
    DESCRIBED(GfxScenePlain, GfxScene)
    DESCRIBED_END
public:
    bool IsMirrored() const override { return false; }
};

}  // namespace qd
