#pragma once
#include "Game/Visual/ShieldMesh.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Graphics/Fx/FxHandle.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Vector.h"

namespace qd {

class BackgroundList;
class GfxDisplay;
class GfxTextureAtlas;
class FlyingShip;
class GfxRenderAction;
class GfxText;

// Shows all effects of the game: first in a battle of two ships, then in pages with all other effects and their names.
// `./run --scene FxGallery` starts it; `FxGalleryPages` begins with the pages.
class FxGallery : public ZelBehaviour {
    DESCRIBED(FxGallery, ZelBehaviour)
    DESCRIBED_END
public:
    virtual float Start() const { return 0; }  // how many seconds of the show are skipped at the beginning

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;

private:
    struct Act;
    static const Act BATTLE[];
    static constexpr float BATTLE_TIME = 13, PAGE_TIME = 4;  // seconds
    static constexpr int COLUMNS = 6, ROWS = 3;

    void AddBuilding();
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas);
    void PlayBattle(float from, float to);
    void Shoot(std::string_view effect, float time);
    void ShowPage(int page);
    void PlayPage();
    Vector2 PlaceOnPage(int index) const;

    WeakRef<GfxRenderAction> mAction;
    Ref<BackgroundList> mBackground;
    Ref<FlyingShip> mAttacker, mTarget;
    Vector2 mAttackerPlace{0}, mTargetPlace{0};
    Ref<GfxDisplay> mBuilding;
    Ref<ShieldMesh::Instance> mShield;
    std::vector<std::string> mEffects;
    struct Shown {
        std::string Effect;
        FxHandle Fx;
        Ref<GfxText> Name;
    };
    std::vector<Shown> mShown;
    int mPage = -1;
    float mTime = 0;
};
class FxGalleryPages : public FxGallery {
    DESCRIBED(FxGalleryPages, FxGallery)
    DESCRIBED_END
public:
    float Start() const override { return 13; }
};

}  // namespace qd
