#pragma once
#include "Game/Visual/SimpleCameraKeyframes.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class Layer;

// A map with some hundred ships, for testing input by hand: drag, fling, pinch, turn the wheel, tap. A tap on empty
// space draws a cross. The camera's movements can be recorded: M begins, and `SimpleCameraKeyframes` explains the other
// keys.
class MapTestScene : public ZelBehaviour, public ISceneView {
    DESCRIBED(MapTestScene, ZelBehaviour)
    DESCRIBED_END
public:
    static constexpr Rect BOUNDS{0, 0, 4000, 4000};

    ScrollCamera* GetScrollCamera() const override { return mScroll.Get(); }
    void InitCameraPosition(SceneObject& camera) override;
    void SetScrollPos(Vector2& position, SceneObject& camera) override;
    Vector2 ScreenToGamePos(const Vector2& screen, const Camera& camera) const override;

protected:
    void OnCreated() override;
    void OnFrame() override;
    void OnZelDestroy() override;

private:
    ISceneView* CurrentView() { return this; }
    Ref<Mesh> AddMesh(int queue);
    void DrawGround();
    void AddShips();
    void OnBackgroundRelease();
    WeakRef<ScrollCamera> mScroll;
    WeakRef<Camera> mCamera;
    Ref<Layer> mLayer;
    Ref<Mesh> mShips;
    SimpleCameraKeyframes mFlight;
};

}  // namespace qd
