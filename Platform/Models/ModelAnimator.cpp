/*
 * Plays a model's clips by writing the value of each track to the scene object made from the
 * track's node.
 */
#include "Platform/Models/ModelAnimator.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(ModelAnimator)

void ModelAnimator::SetModel(Ref<ModelClips> clips, std::vector<WeakRef<SceneObject>> nodes) {
    // Comes before the new clips are set, so that during the call ClipCount and ClipAt still
    // answer for the old model.
    Stop();
    m_Clips = std::move(clips);
    m_Nodes = std::move(nodes);
    const bool hasIdle = m_Clips && !m_Clips->List.empty() && m_Clips->List.front().Loops;
    SetStart(hasIdle ? m_Clips->List.front().Name : "");
}

void ModelAnimator::Show(const AnimationClip& clip, float time) {
    for (const Model::Track& track : static_cast<const Model::Clip&>(clip).Tracks) {
        // `track.Node` is used unchecked, so `m_Nodes` needs an entry for each node that a track
        // names. An object that is gone gives null, and its track is skipped.
        SceneObject* node = m_Nodes[static_cast<size_t>(track.Node)].Get();
        if (!node) continue;
        const Vector4 value = track.At(time);
        switch (track.Moves) {
            case Model::Track::Kind::POSITION: node->SetLocalPosition(Vector3(value)); break;
            case Model::Track::Kind::ROTATION:
                // The track holds x, y, z, w, but GLM's constructor takes w first.
                node->SetLocalRotation(Quaternion(value.w, value.x, value.y, value.z));
                break;
            case Model::Track::Kind::SCALE: node->SetLocalScale(Vector3(value)); break;
        }
    }
}

}  // namespace qd
