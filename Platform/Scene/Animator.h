#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Reading;

// Calls a method of the components on the animator's object: [0.5, "OnToastShown"], or [0.5, "PlaySound", "click"].
struct ClipEvent {
    float Time = 0;
    std::string Method;
    Value Argument;
};
bool ReadValue(ClipEvent& field, const Json& json, Reading& reading);

// The values that all animation clips have, whatever they move.
struct AnimationClip {
    DESCRIBED_RECORD(AnimationClip)
    FIELD(std::string, Name);
    FIELD(float, Length) = 0;  // seconds
    FIELD(bool, Loops) = false;
    FIELD(std::string, Then);               // the name of the clip that plays next
    FIELD(std::vector<ClipEvent>, Events);  // sorted by time
    DESCRIBED_END
};

// Plays one clip at a time. Derived classes say what a clip moves. A trigger plays the clip with its name. When a
// number changes, the clip named after the number and its new value plays: "Open 1". When a clip ends, its `Then`
// follows, or else the clip with which the animator starts, if that loops. If there is neither, everything stays as it
// is. Event handlers can call any function.
class Animator : public Component {
    DESCRIBED(Animator, Component)
    FIELD(std::string, m_StartsWith);  // the clip that plays at first, unless another one has been started already
    FIELD(float, m_Speed) = 1;         // 0: the clip is paused
    DESCRIBED_END
public:
    bool Play(std::string_view clip);  // plays a clip from its start; returns false if there is no such clip
    void Stop() { mClip = nullptr; }   // everything stays where it is
    bool IsPlaying() const { return mClip; }
    float Speed() const { return m_Speed; }
    void SetSpeed(float value) { m_Speed = value; }

    std::vector<std::string_view> Triggers() const;  // the names of the clips that end by themselves
    void SetTrigger(std::string_view name) { Play(name); }
    void SetFlag(std::string_view name, bool value) { SetNumber(name, value ? 1 : 0); }
    void SetNumber(std::string_view name, float value);

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void SetStart(std::string_view clip) { m_StartsWith = clip; }
    virtual size_t ClipCount() const = 0;
    virtual const AnimationClip& ClipAt(size_t index) const = 0;  // the clip must not move in memory while it plays
    virtual void Show(const AnimationClip& clip, float time) = 0;

private:
    void OnAnimators();
    void Begin(const AnimationClip* clip);
    const AnimationClip* Find(std::string_view name) const;
    const AnimationClip* mClip = nullptr;
    float mTime = 0;
    size_t mNextEvent = 0;
    // The number of clips started so far; it shows whether an event's handler has started another clip.
    int mPlays = 0;
    bool mIsNew = false;  // true: the clip's start is shown first, however long the last frame took
    std::vector<std::pair<std::string, float>> mNumbers;
};

}  // namespace qd
