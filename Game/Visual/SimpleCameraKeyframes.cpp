#include "Game/Visual/SimpleCameraKeyframes.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Platform/Input/Input.h"
#include "Platform/Input/KeyCode.h"

namespace qd {

// ---- The path ----

// A point of a smooth curve through all keyframes. An `at` of 1.5 lies between the second and the third one.
static Vector3 OnCurve(const std::vector<Vector3>& keys, float at) {
    const auto last = static_cast<int>(keys.size()) - 1, from = std::min(static_cast<int>(at), std::max(last - 1, 0));
    const auto key = [&](int index) { return keys[static_cast<size_t>(std::clamp(index, 0, last))]; };
    const Vector3 a = key(from - 1), b = key(from), c = key(from + 1), d = key(from + 2);
    const float t = at - static_cast<float>(from);
    return 0.5f
        * (2.0f * b + (c - a) * t + (2.0f * a - 5.0f * b + 4.0f * c - d) * t * t
            + (3.0f * b - a - 3.0f * c + d) * t * t * t);
}

void SimpleCameraKeyframes::PathChanged() {
    mPath.clear();
    for (int i = 0; i <= SAMPLES && !mKeys.empty(); ++i) {
        const Vector3 point = OnCurve(mKeys, static_cast<float>(i) / SAMPLES * static_cast<float>(mKeys.size() - 1));
        mPath.emplace_back(mPath.empty() ? 0 : mPath.back().first + distance(mPath.back().second, point), point);
    }
}

Vector3 SimpleCameraKeyframes::PositionAt(float part) const {
    const float way = part * mPath.back().first;
    const auto next = std::ranges::lower_bound(mPath, way, {}, &std::pair<float, Vector3>::first);
    if (next == mPath.begin() || next == mPath.end()) return next == mPath.end() ? mPath.back().second : next->second;
    const auto& [before, from] = *std::prev(next);
    return mix(from, next->second, (way - before) / (next->first - before));
}

// ---- The keyboard ----

void SimpleCameraKeyframes::SelectKey(int index) {
    mIsPlaying = false;
    mIsSelected = mIsJustSelected = true;
    if (!mKeys.empty()) mSelected = static_cast<size_t>(std::clamp(index, 0, static_cast<int>(mKeys.size()) - 1));
}

void SimpleCameraKeyframes::AdjustDuration(float seconds) {
    constexpr float SHORTEST = 0.2f;
    const float before = std::exchange(mDuration, std::max(mDuration + seconds, SHORTEST));
    mTime *= mDuration / before;
}

void SimpleCameraKeyframes::HandleInput(const ScrollCamera& camera, const Input& input) {
    constexpr float STEP = 0.03f;
    const int selected = static_cast<int>(mSelected);
    if (input.WasKeyPressed(' ')) {
        mIsPlaying = !mIsPlaying;
        if (mIsPlaying) mIsSelected = false;
    }
    if (input.WasKeyPressed(KeyCode::LEFT)) SelectKey(selected - 1);
    if (input.WasKeyPressed(KeyCode::RIGHT)) SelectKey(selected + 1);
    if (input.IsKeyHeld(KeyCode::UP)) AdjustDuration(STEP);
    if (input.IsKeyHeld(KeyCode::DOWN)) AdjustDuration(-STEP);
    if (input.WasKeyPressed('d') && mIsSelected && !mKeys.empty()) {
        mKeys.erase(mKeys.begin() + selected);
        PathChanged();
        SelectKey(selected);
    }
    if (input.WasKeyPressed('i')) {
        mKeys.emplace_back(camera.CurrentGamePos(), camera.GetZoom());
        PathChanged();
        SelectKey(static_cast<int>(mKeys.size()) - 1);
    }
    if (input.WasKeyPressed('s')) {
        mTime = 0;
        mIsPlaying = mIsSelected = false;
    }
}

// ---- Updates in each frame ----

void SimpleCameraKeyframes::Update(ScrollCamera& camera, const ISceneView& view, const Input& input) {
    mDebugInfo.clear();
    if (input.WasKeyPressed('m')) mMode = mMode == Mode::Record ? Mode::Play : Mode::Record;
    if (mMode == Mode::Off) return;
    HandleInput(camera, input);
    if (mIsPlaying) mTime += TimeManager::GetDtScaled();
    mTime = std::fmod(mTime, mDuration);
    mDebugInfo = fmt::format(
        "Mode: {}  Playing: {}  Time: {:.1f} of {:.1f}", EnumName(mMode), ToText(mIsPlaying), mTime, mDuration);
    if (!mKeys.empty()) FlyOrFollow(camera);
    GfxRenderAction* pass = mMode == Mode::Record ? Gfx::Inst().GetRenderAction("Game") : nullptr;
    if (pass && !mKeys.empty()) Draw(view, *pass);
}

void SimpleCameraKeyframes::FlyOrFollow(ScrollCamera& camera) {
    mPoint = mIsSelected ? mKeys[mSelected] : PositionAt(mTime / mDuration);
    if (!mIsSelected || mIsJustSelected) {
        camera.SetPos(Vector2(mPoint));
        camera.SetZoom(mPoint.z);
    } else {
        mKeys[mSelected] = {camera.CurrentGamePos(), camera.GetZoom()};
        PathChanged();
    }
    mIsJustSelected = false;
    mDebugInfo += fmt::format("  Pos: x = {:.1f} y = {:.1f}  zoom: {:.2f}", mPoint.x, mPoint.y, mPoint.z);
}

void SimpleCameraKeyframes::Draw(const ISceneView& view, GfxRenderAction& pass) const {
    constexpr Color32 GREEN(0, 255, 0), WHITE(255, 255, 255), RED(255, 0, 0);
    GfxRenderActionDebug& debug = pass.Debug();
    const auto place = [&](const Vector3& point) { return view.ToDisplayPos(Vector2(point)); };
    for (size_t i = 1; i < mPath.size(); ++i)
        debug.AddLine2D(place(mPath[i - 1].second), place(mPath[i].second), GREEN);
    for (size_t i = 0; i < mKeys.size(); ++i)
        debug.AddCircle(place(mKeys[i]), mKeys[i].z * 30 + 15, 4, mIsSelected && i == mSelected ? WHITE : GREEN);
    debug.AddCircle(place(mPoint), mPoint.z * 20 + 15, 20, RED);
}

}  // namespace qd
