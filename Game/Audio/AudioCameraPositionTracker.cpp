/*
 * Puts its object and the audio listener at the camera's x and y in each late frame, with a z that
 * follows the zoom; without a scroll camera both stay where they are.
 */
#include "Game/Audio/AudioCameraPositionTracker.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(AudioCameraPositionTracker)

void AudioCameraPositionTracker::OnLateFrame() {
    const ISceneView* view = ISceneView::Current();
    const ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr;
    if (!camera) return;
    const Vector3 position = camera->Object().Position();
    // With the default distances, a zoom of 0.5 gives z = 1550.
    const Vector3 ears(
        position.x, position.y, glm::mix(MinDistance, MaxDistance, std::clamp(camera->GetZoom(), 0.0f, 1.0f)));
    Object().SetPosition(ears);
    AudioEngine::Inst().ListenerPosition = ears;
}

}  // namespace qd
