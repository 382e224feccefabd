#pragma once
#include "Game/Visual/BackgroundList.h"
#include "Game/Visual/HomePlanet.h"
#include "Game/Visual/HomeSun.h"
#include "Game/Visual/PassingShips.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"

namespace qd {

class MeshRenderer;

// The space behind a scene. It has a camera of its own, behind the game's, which follows that slowly, as what is far
// away does.
class SceneBackground : public Disposable {
public:
    static constexpr int CULLING_LAYER = 15, PLANET_LAYER = 12;
    // Its record is a file, such as "GameAssets/Background/Params/base_1". The game's camera then draws over its
    // picture.
    SceneBackground(std::string_view resourceName, SceneObject& scene, Camera& gameCamera, float scrollSpeed = 0.03f);
    void Dispose() override;
    enum class Corner { UPPER_RIGHT, LOWER_RIGHT, NONE };
    // In the upper corner, the planet comes with a sun, and with ships that fly past.
    void ShowPlanet(const HomePlanet::Look& look, Corner corner = Corner::UPPER_RIGHT);
    // Places a planet with `Corner::NONE`: its middle as shares of the picture, its radius as a share of the picture's
    // height.
    void PlacePlanet(const Vector2& middle, float radius, float roll);
    void Update();  // once a frame, when the game's camera has moved
    // The four sides of something in the game that hides what is behind it, in order around it: no sky is drawn there.
    void SetCover(const std::array<Vector2, 4>& corners);
    const BackgroundParams* Look() const { return mLook.Get(); }  // null when there is no such record
    const Ref<Texture>& Mirrored() const { return mMirrored; }  // what ships mirror in this scene; null: the usual sky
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
    Ref<BackgroundList> mList;  // null when there is no such record
    std::array<Vector2, 4> mCoverCorners{};
    WeakRef<MeshRenderer> mCover;  // lies in front of everything that the pass draws
    Ref<HomeSun> mSun;
    Ref<HomePlanet> mPlanet;
    Corner mCorner = Corner::UPPER_RIGHT;
    struct {
        Vector2 Middle{0.5f};
        float Radius = 0.5f;
    } mPlace;  // of a planet with `Corner::NONE`
    Ref<PassingShips> mShips;
    // On screens with small pixels, the background is drawn smaller and then stretched.
    Ref<RenderTexture> mBackdrop;
};

}  // namespace qd
