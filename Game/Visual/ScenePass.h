#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class Camera;
class GfxRenderAction;
class GfxViewport;
class Material;
class RenderTexture;
class SceneObject;

// An additional camera of a view. It draws all objects of one culling layer, and the game's own camera no longer draws
// them.
class ScenePass : public Disposable {
public:
    ScenePass(Camera& gameCamera, std::string_view name, int cullingLayer);
    void Dispose() override;
    Camera& GetCamera() const { return *mCamera; }
    GfxRenderAction& Pass() const { return *mPass; }
protected:
    GfxViewport& AddViewport(std::string_view name, int refreshFrequency = 1);
    WeakRef<Camera> mGameCamera;
private:
    const int mCullingLayer;
    WeakRef<Camera> mCamera;
    WeakRef<GfxRenderAction> mPass;
};

// The layers "uifx" and "uifxadd": effects with a position on the screen, in front of the game.
class UIEffectsPass : public ScenePass {
public:
    explicit UIEffectsPass(Camera& gameCamera);
    // In the coordinates of these layers, the middle of the screen is (0, 0), y grows downwards, and the screen is this
    // high.
    static constexpr float HEIGHT = 800;
    static Vector2 FromViewport(const Vector2& part, float aspect) {
        return Vector2((part.x - 0.5f) * aspect, 0.5f - part.y) * HEIGHT;
    }
    static Vector2 FromGame(const Vector2& point, const Camera& gameCamera);
    // The length of an interface unit in the coordinates of the game's camera.
    static float InterfaceUnit(const Camera& gameCamera);
};

// Draws a layer to a texture instead of the screen. Ask for the texture in each frame, as it can be replaced.
class TexturePass : public ScenePass {
public:
    using ScenePass::ScenePass;
    void Dispose() override;
    const Ref<RenderTexture>& Texture() const { return mTexture; }
protected:
    void NewTexture(int width, int height);
    void ReleaseRTs();
private:
    Ref<RenderTexture> mTexture;
};

// Distorts the picture of the game while there is anything on the layer "postmask". The game's camera then draws to a
// texture, which the render pass `inFront` distorts and draws to the screen.
class Postprocess : public TexturePass {
public:
    // Null on devices that are too slow for it.
    static Ref<Postprocess> Create(Camera& gameCamera, GfxRenderAction& inFront);
    Postprocess(Camera& gameCamera, GfxRenderAction& inFront, int divider);
    void GfxUpdate();
    void Dispose() override;
    const Ref<Material>& GetMaterial() const { return mMaterial; }
private:
    void ShowPlain();
    const int mDivider;
    const Ref<Material> mMaterial;
    const WeakRef<GfxRenderAction> mInFront;
    const Ref<RenderTexture> mPicture;
};

// Draws the radar of a battle, which consists of the layer "radarships".
class RadarDisplay : public TexturePass {
public:
    explicit RadarDisplay(Camera& gameCamera);
    void SetHalf(const Vector2& size);  // half the size of the area that the radar shows
    void Update();
};

// Draws the layer "volumeshadowadd" to a texture: the shadows on the visible ground of a map.
class VolumeShadow : public TexturePass {
public:
    VolumeShadow(Camera& gameCamera, const Plane& ground);
    void Update();
    Matrix4 GetCameraMatrix() const;  // from the world to the texture
private:
    const Plane mGround;
};

}  // namespace qd
