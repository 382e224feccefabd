#pragma once
#include "Game/Visual/BackgroundList.h"
#include "Game/Visual/HomePlanet.h"
#include "Game/Visual/PassingShips.h"
#include "Game/Visual/SceneSun.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"

namespace qd {

class MeshRenderer;

// The sky behind a scene. It has a camera of its own, which moves like the game's camera but much slower, so that the
// stars seem far away.
class SceneBackground : public Disposable {
public:
    static constexpr int CULLING_LAYER = 15, PLANET_LAYER = 12;
    // `resourceName` is the name of the background's settings, such as "GameAssets/Background/Params/base_1".
    SceneBackground(std::string_view resourceName, SceneObject& scene, Camera& gameCamera, float scrollSpeed = 0.03f);
    void Dispose() override;
    enum class Corner { UPPER_RIGHT, LOWER_RIGHT, NONE };
    // `corner` is where the planet is shown; with `NONE`, `PlacePlanet` decides that. `UPPER_RIGHT` also adds a sun,
    // and ships that fly past the planet.
    void ShowPlanet(const HomePlanet::Look& look, Corner corner = Corner::UPPER_RIGHT);
    // Places a planet that isn't shown in a corner. `middle` is a share of the picture's size, `radius` a share of its
    // height.
    void PlacePlanet(const Vector2& middle, float radius, float roll);
    void Update();  // call it in each frame, after the update of the game's camera
    // Sets the corners of an area that the game's own picture covers completely, so that no sky is drawn there. The
    // corners are in order around the area.
    void SetCover(const std::array<Vector2, 4>& corners);
    const BackgroundParams* Look() const { return mLook.Get(); }  // null if the content has no such background
    // what the hulls of ships reflect in this scene, or null for the usual sky
    const Ref<Texture>& Mirrored() const { return mMirrored; }
    bool IsLoaded() const { return (!mList || mList->IsLoaded()) && (!mPlanet || mPlanet->IsLoaded()); }
private:
    void ChooseTarget();
    void PlaceCover();
    void PutPlanet(const Vector2& half, const Vector2& nearer);
    Vector2 PlaceOfSun(const Vector2& half, const Vector2& nearer) const;
    void ShowBackdrop() { Graphics::Blit(mBackdrop, mGameCamera->Target()); }
    const float mScrollSpeed;  // relative to the speed of the game's camera
    WeakRef<Camera> mGameCamera, mCamera;
    WeakRef<GfxRenderAction> mPass;
    Ref<const BackgroundParams> mLook;
    Ref<Texture> mMirrored;
    Ref<BackgroundList> mList;  // null if the content has no such background
    std::array<Vector2, 4> mCoverCorners{};
    WeakRef<MeshRenderer> mCover;
    Ref<SceneSun> mSun;
    Ref<HomePlanet> mPlanet;
    Corner mCorner = Corner::UPPER_RIGHT;
    struct {
        Vector2 Middle{0.5f};
        float Radius = 0.5f;
    } mPlace;  // set by `PlacePlanet`
    Ref<PassingShips> mShips;
    // On screens with small pixels, the background is drawn to this smaller texture and then enlarged.
    Ref<RenderTexture> mBackdrop;
};

}  // namespace qd
