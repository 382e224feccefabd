#include "Platform/Scene/Animator.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"

namespace qd {

DESCRIBE_RECORD(AnimationClip)
DESCRIBE(Animator)

bool ReadValue(ClipEvent& field, const Json& json, Reading& reading) {
    if (!json.is_array() || json.size() < 2 || json.size() > 3 || !json[0].is_number() || !json[1].is_string())
        return Expected("an event as [time, method] or [time, method, argument]", json, reading);
    field = {json[0].get<float>(), json[1].get<std::string>(), json.size() > 2 ? ToValue(json[2]) : Value()};
    return true;
}

const AnimationClip* Animator::Find(std::string_view name) const {
    for (size_t i = 0; i < ClipCount(); ++i)
        if (const AnimationClip& clip = ClipAt(i); clip.Name == name) return &clip;
    return nullptr;
}

void Animator::Begin(const AnimationClip* clip) {
    mClip = clip;
    mTime = 0;
    mNextEvent = 0;
    mIsNew = true;
    ++mPlays;
}

bool Animator::Play(std::string_view name) {
    const AnimationClip* clip = Find(name);
    if (clip) Begin(clip);
    return clip;
}

std::vector<std::string_view> Animator::Triggers() const {
    std::vector<std::string_view> names;
    for (size_t i = 0; i < ClipCount(); ++i)
        if (!ClipAt(i).Loops) names.push_back(ClipAt(i).Name);
    return names;
}

void Animator::SetNumber(std::string_view name, float value) {
    auto known = std::ranges::find(mNumbers, name, &std::pair<std::string, float>::first);
    if (known == mNumbers.end()) known = mNumbers.emplace(known, name, value);
    else if (std::exchange(known->second, value) == value) return;
    Play(known->first + " " + ToText(value));
}

void Animator::OnEnabled() {
    World::Current().During(FramePhase::ANIMATORS).Add<&Animator::OnAnimators>(this);
    if (!mClip) Play(m_StartsWith);
}

void Animator::OnDisabled() { World::Current().During(FramePhase::ANIMATORS).Remove<&Animator::OnAnimators>(this); }

void Animator::OnAnimators() {
    if (!mClip) return;
    const AnimationClip& clip = *mClip;
    if (!std::exchange(mIsNew, false)) mTime += m_Speed * static_cast<float>(World::Current().FrameTime());
    const bool isOver = mTime >= clip.Length;
    const float rounds = clip.Loops && clip.Length > 0 ? std::floor(mTime / clip.Length) : 0;
    const float time = isOver && !clip.Loops ? clip.Length : mTime - rounds * clip.Length;
    Show(clip, time);

    const int plays = mPlays;
    const auto tellUntil = [&](float until) {
        while (plays == mPlays && mNextEvent < clip.Events.size() && clip.Events[mNextEvent].Time <= until) {
            const ClipEvent& event = clip.Events[mNextEvent];
            ++mNextEvent;
            Object().CallByName(event.Method, std::span(&event.Argument, event.Argument.IsNone() ? 0 : 1));
        }
        return plays == mPlays;
    };
    if (rounds != 0) {
        if (!tellUntil(clip.Length)) return;
        mNextEvent = 0;  // if a very long frame skips whole repetitions of the clip, their events aren't raised
        mTime = time;
    }
    if (!tellUntil(time) || !isOver || clip.Loops) return;
    if (!clip.Then.empty()) return Begin(Find(clip.Then));
    const AnimationClip* first = Find(m_StartsWith);
    Begin(first && first->Loops ? first : nullptr);
}

}  // namespace qd
