#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Reading;

// Calls a method of the components on the animator's object at a certain time of a clip. It is written as [0.5,
// "OnToastShown"], or as [0.5, "PlaySound", "click"] with a parameter.
struct ClipEvent {
    float Time = 0;
    std::string Method;
    Value Argument;
};
bool ReadValue(ClipEvent& field, const Json& json, Reading& reading);

// The values that all animation clips have, no matter what they move.
struct AnimationClip {
    DESCRIBED_RECORD(AnimationClip)
    FIELD(std::string, Name);
    FIELD(float, Length) = 0;  // seconds
    FIELD(bool, Loops) = false;
    FIELD(std::string, Then);               // the name of the clip that plays next
    FIELD(std::vector<ClipEvent>, Events);  // sorted by time
    DESCRIBED_END
};

// Plays one animation clip at a time. Derived classes say what a clip moves.
// - `SetTrigger("Open")` plays the clip "Open".
// - `SetNumber("Open", 1)` plays the clip "Open 1", unless the number was 1 before.
// - After a clip that doesn't loop, the clip that its `Then` names begins. If `Then` is empty, the clip `m_StartsWith`
//   begins, but only if `m_StartsWith` loops.
class Animator : public Component {
    DESCRIBED(Animator, Component)
    FIELD(std::string, m_StartsWith);  // the first clip, unless another one is started earlier
    FIELD(float, m_Speed) = 1;         // 0 pauses the clip
    DESCRIBED_END
public:
    bool Play(std::string_view clip);  // plays a clip from its beginning; returns false if there is no such clip
    void Stop() { mClip = nullptr; }   // leaves everything where it is
    bool IsPlaying() const { return mClip; }
    float Speed() const { return m_Speed; }
    void SetSpeed(float value) { m_Speed = value; }

    std::vector<std::string_view> Triggers() const;  // returns the names of all clips that don't loop
    void SetTrigger(std::string_view name) { Play(name); }
    void SetFlag(std::string_view name, bool value) { SetNumber(name, value ? 1 : 0); }
    void SetNumber(std::string_view name, float value);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void SetStart(std::string_view clip) { m_StartsWith = clip; }
    virtual size_t ClipCount() const = 0;
    virtual const AnimationClip& ClipAt(size_t index) const = 0;  // the clip mustn't move in memory while it plays
    virtual void Show(const AnimationClip& clip, float time) = 0;

private:
    void OnAnimators();
    void Begin(const AnimationClip* clip);
    const AnimationClip* Find(std::string_view name) const;
    const AnimationClip* mClip = nullptr;
    float mTime = 0;
    size_t mNextEvent = 0;
    // How many clips were started so far. If the number changes during an event, a handler has started another clip.
    int mPlays = 0;
    // whether the clip has just begun: its beginning is then shown first, even after a long frame
    bool mIsNew = false;
    std::vector<std::pair<std::string, float>> mNumbers;
};

}  // namespace qd
