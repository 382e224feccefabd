#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Graphics/Mesh.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

class Camera;
class Material;
class SceneObject;

// The way from one view to the next: the last picture of the old one stays until the new one is there. Then it sinks
// into the player's place, or opens around it, so that one sees where one has gone. It lies below the interface.
class ViewPassage : public Disposable {
public:
    enum class Way { DOWN, UP };
    ViewPassage();
    void Dispose() override;
    // keeps the picture of this frame. A place is a part of the picture
    void Begin(Way way, const Vector2& place);
    void CloseOld();                 // the old view ends now
    void End(const Vector2& place);  // the new view is there; told in each frame
    void Drop();                     // at once
    void Update(float dt);           // once a frame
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
    float mTime = 0;   // seconds in this state
    float mScale = 1;  // when the new view came
    float mShownScale = 1, mAlpha = 1;
};

}  // namespace qd
