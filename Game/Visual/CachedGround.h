#pragma once
#include "Game/Visual/ScenePass.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Math/Vector.h"

namespace qd {

// Draws the ground of a scene once to a texture that is larger than the window, and shows this picture until the camera
// reaches its edge. While the camera zooms or the ground changes, the game's camera draws the ground itself. Main
// thread.
class CachedGround : public ScenePass {
public:
    // `layer` is the layer of the game's camera in which the picture of the ground is shown.
    CachedGround(Camera& gameCamera, std::string_view layer);
    void Dispose() override;
    void Update();  // call it in each frame, after the camera's own update
private:
    struct View {
        Vector2 Middle{}, Pixels{};  // the middle and the size of the window
        float Size = 0;              // half of the visible height
        float PixelSize() const { return 2 * Size / Pixels.y; }
        bool IsAsLargeAs(const View& other) const { return Size == other.Size && Pixels == other.Pixels; }
    };
    bool IsStill(const View& seen, const View& before);
    bool IsPictureGood(const View& seen, const View& before) const;
    Vector2 PixelsMoved(const View& seen) const { return (seen.Middle - mDrawn.Middle) / seen.PixelSize(); }
    bool IsOnPixels(const View& seen) const;  // whether the window's pixels lie exactly on those of the picture
    void PlaceCamera(const View& seen);
    void Show(bool isPicture);
    void ResponseOnDrawn() { mHasPicture = true; }
    const Ref<RenderTexture> mPicture;
    const Ref<Mesh> mQuad = New<Mesh>();
    Ref<SceneObject> mShown;
    View mSeen, mDrawn;
    int mFramesAtRest = 0;
    bool mHasPicture = false;  // whether the ground was drawn since the camera was placed
};

}  // namespace qd
