#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

class Camera;
class Material;
class SceneObject;

// The transition between two views. The last picture of the old view covers the game, but not the interface, until the
// new view is ready, and then fades. It shrinks towards the player's home or grows around it, to show where the player
// has gone.
class ViewTransition : public Disposable {
public:
    enum class Way { DOWN, UP };
    ViewTransition();
    void Dispose() override;
    // Keeps a picture of this frame. `place` is where the player's home is in it, from (0, 0) to (1, 1).
    void Begin(Way way, const Vector2& place);
    void CloseOld();                 // call it when the old view ends
    void End(const Vector2& place);  // call it in each frame once the new view is ready
    void Drop();
    void Update(float dt);
private:
    enum class State { NONE, WANTED, WAITS, FADES };
    void OnGameDrawn();
    void Draw();
    const Ref<RenderTexture> mPicture;
    const Ref<Mesh> mSheet;
    const Ref<Material> mLook;
    Ref<SceneObject> mObject;
    State mState = State::NONE;
    Way mWay = Way::UP;
    Vector2 mPlace{0.5f};
    float mTime = 0;   // seconds since the old view was copied, or since its picture began to fade
    float mScale = 1;  // the picture's scale when it begins to fade
    float mShownScale = 1, mAlpha = 1;
};

}  // namespace qd
