#include "Platform/Models/ModelAnimator.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"

namespace qd {

void ModelAnimator::SetModel(Ref<ModelClips> clips, std::vector<WeakRef<SceneObject>> nodes) {
    mClip = nullptr;
    m_Clips = std::move(clips);
    m_Nodes = std::move(nodes);
}

std::vector<std::string_view> ModelAnimator::ClipNames() const {
    std::vector<std::string_view> names;
    if (m_Clips) for (const Model::Clip& clip : m_Clips->List) names.push_back(clip.Name);
    return names;
}

bool ModelAnimator::Play(std::string_view name) {
    if (!m_Clips) return false;
    const auto clip = std::ranges::find(m_Clips->List, name, &Model::Clip::Name);
    if (clip == m_Clips->List.end()) return false;
    mClip = &*clip;
    mTime = 0;
    return true;
}

void ModelAnimator::OnEnabled() {
    World::Current().During(FramePhase::ANIMATORS).Add<&ModelAnimator::OnAnimators>(this);
    if (!mClip && m_Clips && !m_Clips->List.empty() && m_Clips->List.front().Loops) Play(m_Clips->List.front().Name);
}
void ModelAnimator::OnDisabled() { World::Current().During(FramePhase::ANIMATORS).Remove<&ModelAnimator::OnAnimators>(this); }

void ModelAnimator::OnAnimators() {
    if (!mClip) return;
    mTime += mSpeed * static_cast<float>(World::Current().FrameTime());
    const Model::Clip& clip = *mClip;
    if (clip.Loops && clip.Length > 0) mTime -= clip.Length * std::floor(mTime / clip.Length);
    else if (mTime >= clip.Length) mClip = nullptr;
    for (const Model::Track& track : clip.Tracks) {
        SceneObject* node = m_Nodes[static_cast<size_t>(track.Node)].Get();
        if (!node) continue;                            // the game may have taken it away
        const Vector4 value = track.At(mTime);
        switch (track.Moves) {
            case Model::Track::Kind::POSITION: node->SetLocalPosition(Vector3(value)); break;
            case Model::Track::Kind::ROTATION: node->SetLocalRotation(Quaternion(value.w, value.x, value.y, value.z)); break;
            case Model::Track::Kind::SCALE: node->SetLocalScale(Vector3(value)); break;
        }
    }
}

DESCRIBE(ModelAnimator)

}  // namespace qd
