#pragma once
#include "Platform/Models/Model.h"
#include "Platform/Scene/Animator.h"

namespace qd {

class SceneObject;

struct ModelClips : ZelObject {  // all copies of a model share one object
    std::vector<Model::Clip> List;
};

// Plays a model's animations ("clips"). They move the scene objects that were made from the model's nodes. The first
// clip starts by itself if it loops.
class ModelAnimator : public Animator {
    DESCRIBED(ModelAnimator, Animator)
    FIELD(Ref<ModelClips>, m_Clips);
    FIELD(std::vector<WeakRef<SceneObject>>, m_Nodes);  // in the order of `Model::Nodes`
    DESCRIBED_END
public:
    void SetModel(Ref<ModelClips> clips, std::vector<WeakRef<SceneObject>> nodes);
private:
    size_t ClipCount() const override { return m_Clips ? m_Clips->List.size() : 0; }
    const AnimationClip& ClipAt(size_t index) const override { return m_Clips->List[index]; }
    void Show(const AnimationClip& clip, float time) override;
};

}  // namespace qd
