#include "Game/Visual/ViewTransition.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Material.h"
#include "Platform/Graphics/QuadWriter.h"
#include "Platform/Graphics/ScreenCopy.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

ViewTransition::ViewTransition()
    : mPicture(New<RenderTexture>(1, 1, DepthBuffer::NONE, "ViewTransition")), mSheet(New<Mesh>()),
      mLook(New<Material>("Interface")) {
    constexpr float IN_FRONT = 90;  // in front of the game and behind the interface
    mObject = New<SceneObject>("ViewTransition");
    auto& camera = mObject->Add<Camera>();
    camera.SetDepth(IN_FRONT);
    camera.SetSize(0.5f);
    camera.SetNearAndFar(-1, 1);
    camera.SetLayers({0});
    camera.SetClearing(Clearing::DEPTH);
    mObject->SetActive(false);
    camera.OnCull.Add<&ViewTransition::OnGameDrawn>(this);
}

void ViewTransition::Dispose() {
    if (mObject) mObject->Destroy();
    mObject = nullptr;
    mPicture->Release();
    Disposable::Dispose();
}

void ViewTransition::Begin(Way way, const Vector2& place) {
    mWay = way;
    mPlace = place;
    // If the last view never became visible, the player still sees the picture of the view before it.
    if (mState == State::WAITS) return;
    mScale = 1;
    mState = State::WANTED;
    if (mObject) mObject->SetActive(true);
}

// Called once the game's cameras have drawn a frame. Copies the old view, or draws this copy over the new one.
void ViewTransition::OnGameDrawn() {
    if (mState == State::WAITS || mState == State::FADES) return Draw();
    if (mState != State::WANTED || !mObject) return;
    CopyScreen(*mPicture);
    mState = State::WAITS;
    mTime = 0;
}

void ViewTransition::End(const Vector2& place) {
    // The old picture shrinks towards the player's home, which moves on the screen while the camera of the new view
    // moves.
    if (mWay == Way::UP) mPlace = place;
    if (mState != State::WAITS) return;
    mState = State::FADES;
    mTime = 0;
}

// Called when the old view ends. If no picture of it was drawn, for example because the window is hidden, there is no
// transition.
void ViewTransition::CloseOld() {
    if (mState == State::WANTED) Drop();
}

void ViewTransition::Drop() {
    mState = State::NONE;
    // the texture is kept, as making a new one takes longer than the transition
    if (mObject) mObject->SetActive(false);
}

void ViewTransition::Update(float dt) {
    constexpr float SECONDS = 0.4f, LONGEST_FRAME = 0.05f, NEARER = 0.9f, FARTHER = 0.75f;
    if (mState != State::WAITS && mState != State::FADES) return;
    // limited, so that the long frame in which the new view was made doesn't shorten the transition
    mTime += std::min(dt, LONGEST_FRAME);
    const float done = std::min(mTime / SECONDS, 1.f), eased = 1 - (1 - done) * (1 - done);
    if (mState == State::FADES && done >= 1) return Drop();
    if (mState == State::WAITS && mWay == Way::DOWN) mScale = 1 + eased * NEARER;
    if (mState == State::WAITS) {
        mShownScale = mScale;
        mAlpha = 1;
        return;
    }
    mShownScale = mWay == Way::DOWN ? mScale * (1 + eased) : 1 - eased * FARTHER;
    mAlpha = 1 - done;
}

// Once the picture is smaller than the screen, its edges fade out.
void ViewTransition::Draw() {
    static const Property TEXTURE = "_MainTex";
    constexpr float EDGE = 0.15f;  // the share of the picture's width and height in which it fades
    constexpr float LINES[] = {0, EDGE, 1 - EDGE, 1};
    auto& camera = *mObject->Get<Camera>();
    const Vector2 corner = mPlace * (1 - mShownScale) - 0.5f, size(camera.Aspect(), 1);
    const float edgeAlpha = mAlpha * std::clamp(1 - (1 - mShownScale) / EDGE, 0.f, 1.f);
    const auto vertex = [&](int x, int y) {
        const bool isEdge = x % 3 == 0 || y % 3 == 0;
        const Vector2 uv(LINES[x], LINES[y]);
        return SpriteVertex{{(corner + uv * mShownScale) * size, 0}, uv,
            {255, 255, 255, static_cast<uint8_t>((isEdge ? edgeAlpha : mAlpha) * 255)}};
    };
    for (SpriteWriter writer(*mSheet); writer.Quads() < 9;) {
        const int x = static_cast<int>(writer.Quads() % 3), y = static_cast<int>(writer.Quads() / 3);
        writer.Add({vertex(x, y), vertex(x + 1, y), vertex(x, y + 1), vertex(x + 1, y + 1)});
    }
    mLook->Set(TEXTURE, Ref<Texture>(mPicture));
    camera.DrawOnce(mSheet, Matrix4(1), mLook);
}

}  // namespace qd
