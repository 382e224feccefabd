#pragma once
#include "Platform/Base/JsonForward.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct Reading;

// Calls a method of the components beside the animator: [0.5, "OnToastShown"], or [0.5, "PlaySound", "click"].
struct ClipEvent {
    float Time = 0;
    std::string Method;
    Value Argument;
};
bool ReadValue(ClipEvent& field, const Json& json, Reading& reading);

// What all animations have, whatever they move.
struct AnimationClip {
    DESCRIBED_RECORD(AnimationClip)
    FIELD(std::string, Name);
    FIELD(float, Length) = 0;  // seconds
    FIELD(bool, Loops) = false;
    FIELD(std::string, Then);               // the clip that follows
    FIELD(std::vector<ClipEvent>, Events);  // sorted by time
    DESCRIBED_END
};

// Plays one clip at a time; what a clip moves is the business of the derived classes. A trigger plays the clip of its
// name. A number that changes plays the clip that is called as the number and its new value: "Open 1". A clip that ends
// leaves everything where it is, or goes on with the one that it names, or with the one that the animator starts with
// if that loops. Events may call anything.
class Animator : public Component {
    DESCRIBED(Animator, Component)
    FIELD(std::string, m_StartsWith);  // the clip that plays by itself, unless another one does already
    FIELD(float, m_Speed) = 1;         // 0: it stands still
    DESCRIBED_END
public:
    bool Play(std::string_view clip);  // plays it from its start; false when there is no such clip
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
    int mPlays = 0;       // clips begun so far, by which a change is seen: an event's handler may begin another clip
    bool mIsNew = false;  // true: shows the clip's start first, however long the last frame took
    std::vector<std::pair<std::string, float>> mNumbers;
};

}  // namespace qd
