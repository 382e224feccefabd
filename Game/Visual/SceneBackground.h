#pragma once
#include "Game/Visual/BackgroundList.h"

namespace qd {

class Camera;

// The space behind a scene. It has a camera of its own, behind the game's, which follows that slowly, as what is far away does.
class SceneBackground : public Disposable {
public:
    static constexpr int CULLING_LAYER = 15;
    // Its record is a file, such as "GameAssets/Background/Params/base_1". The game's camera then draws over its picture.
    SceneBackground(std::string_view resourceName, SceneObject& scene, Camera& gameCamera);
    void Dispose() override;
    void Update();                                      // once a frame, when the game's camera has moved
    bool IsLoaded() const { return !mList || mList->IsLoaded(); }
private:
    WeakRef<Camera> mGameCamera, mCamera;
    WeakRef<GfxRenderAction> mPass;
    Ref<BackgroundList> mList;                          // null when there is no such record
};

}  // namespace qd
