#pragma once
#include "Platform/Models/Model.h"
#include "Platform/Scene/Component.h"

namespace qd {

class SceneObject;

struct ModelClips : ZelObject {                         // shared by all copies of a model
    std::vector<Model::Clip> List;
};

// Moves the objects below it as the clips of a model say. The model's first clip begins by itself when it loops.
class ModelAnimator : public Component {
    DESCRIBED(ModelAnimator, Component)
    FIELD(Ref<ModelClips>, m_Clips);
    FIELD(std::vector<WeakRef<SceneObject>>, m_Nodes);  // in the model's order
    DESCRIBED_END
public:
    void SetModel(Ref<ModelClips> clips, std::vector<WeakRef<SceneObject>> nodes);
    std::vector<std::string_view> ClipNames() const;
    bool Play(std::string_view clip);                   // from its beginning; false when there is no such clip
    void Stop() { mClip = nullptr; }                    // where it is
    bool IsPlaying() const { return mClip; }
    float Speed() const { return mSpeed; }
    void SetSpeed(float value) { mSpeed = value; }      // 0 holds it

private:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnAnimators();
    const Model::Clip* mClip = nullptr;
    float mTime = 0;
    float mSpeed = 1;
};

}  // namespace qd
