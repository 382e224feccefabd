#include "Game/Visual/ViewPassage.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/ScreenCopy.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

ViewPassage::ViewPassage() : mPicture(New<RenderTexture>(1, 1, DepthBuffer::NONE, "ViewPassage")), mSheet(New<Mesh>()), mLook(New<Material>("Interface")) {
    constexpr float IN_FRONT = 90;                      // of the game, behind the interface
    mObject = New<SceneObject>("ViewPassage");
    auto& camera = mObject->Add<Camera>();
    camera.SetDepth(IN_FRONT);
    camera.SetSize(0.5f);
    camera.SetNearAndFar(-1, 1);
    camera.SetLayers({0});
    camera.SetClearing(Clearing::DEPTH);
    mObject->SetActive(false);
    camera.OnCull.Add<&ViewPassage::OnGameDrawn>(this);
}
void ViewPassage::Dispose() {
    if (mObject) mObject->Destroy();
    mObject = nullptr;
    mPicture->Release();
    Disposable::Dispose();
}

void ViewPassage::Begin(Way way, const Vector2& place) {
    mWay = way;
    mPlace = place;
    if (mState == State::WAITS) return;                 // nobody has seen the view that came after that picture
    mScale = 1;
    mState = State::WANTED;
    if (mObject) mObject->SetActive(true);
}
// By now all cameras behind this one have drawn.
void ViewPassage::OnGameDrawn() {
    if (mState != State::WANTED || !mObject) return;
    CopyScreen(*mPicture);
    mState = State::WAITS;
    mTime = 0;
}
void ViewPassage::End(const Vector2& place) {
    if (mState != State::WAITS) return;
    if (mWay == Way::UP) mPlace = place;
    mState = State::FADES;
    mTime = 0;
}
// Nobody draws while the window isn't seen: then there is no picture of the old view.
void ViewPassage::CloseOld() { if (mState == State::WANTED) Drop(); }
void ViewPassage::Drop() {
    mState = State::NONE;
    if (mObject) mObject->SetActive(false);
    mPicture->Release();
}

void ViewPassage::Update(float dt) {
    constexpr float SECONDS = 0.4f, LONGEST_FRAME = 0.05f, NEARER = 0.9f, FARTHER = 0.75f;
    if (mState != State::WAITS && mState != State::FADES) return;
    mTime += std::min(dt, LONGEST_FRAME);               // the frame that made the new view is no part of the way
    const float done = std::min(mTime / SECONDS, 1.f), eased = 1 - (1 - done) * (1 - done);
    if (mState == State::WAITS) return Draw(mWay == Way::DOWN ? mScale = 1 + eased * NEARER : 1, 1);
    if (done >= 1) return Drop();
    Draw(mWay == Way::DOWN ? mScale * (1 + eased) : 1 - eased * FARTHER, 1 - done);
}
void ViewPassage::Draw(float scale, float alpha) {
    static const Property TEXTURE = "_MainTex";
    auto& camera = *mObject->Get<Camera>();
    const Vector2 corner = mPlace * (1 - scale) - 0.5f, size(camera.Aspect(), 1);
    SpriteWriter(*mSheet).Add({corner.x * size.x, corner.y, scale * size.x, scale}, {0, 0, 1, 1}, {255, 255, 255, static_cast<uint8_t>(alpha * 255)});
    mLook->Set(TEXTURE, Ref<Texture>(mPicture));
    camera.DrawOnce(mSheet, Matrix4(1), mLook);
}

}  // namespace qd
