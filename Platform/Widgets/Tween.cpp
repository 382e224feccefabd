#include "Platform/Widgets/Tween.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

template <class T> const TypeInfo& TweenOf<T>::StaticType() { return TYPE<TweenOf>; }
DESCRIBE_RECORD(Tween)
DESCRIBE(PositionTween)
DESCRIBE(ScaleTween)
DESCRIBE(AlphaTween)
DESCRIBE(WidthTween)
DESCRIBE(HeightTween)

// ---- Progress of a tween ----

void Tween::OnEnabled() {
    mWait = m_Delay;
    mIsNew = true;  // so that the time before this frame doesn't count
}

void Tween::Play(bool forward) {
    mIsForward = forward;
    SetEnabled(true);
}

void Tween::ResetToBeginning() { SetFactor(mIsForward ? 0.0f : 1.0f); }

void Tween::SetFactor(float factor) {
    mFactor = std::clamp(factor, 0.0f, 1.0f);
    Show(m_Curve.Keys.empty() ? mFactor : m_Curve.Evaluate(mFactor));
    OnUpdated.Raise();
}

void Tween::OnFrame() {
    if (m_Repeat != TweenRepeat::ONCE && !Motion::AreOn()) return;
    float time = std::exchange(mIsNew, false) ? 0 : static_cast<float>(World::Current().FrameTime());
    const float waited = std::min(time, mWait);
    mWait -= waited;
    time -= waited;
    if (mWait > 0) return;
    const float end = mIsForward ? 1 : 0, step = m_Duration > 0 ? time / m_Duration : 1;
    SetFactor(mIsForward ? mFactor + step : mFactor - step);
    if (m_Repeat != TweenRepeat::ONCE) {
        if (mFactor == end && m_Repeat == TweenRepeat::SWING) mIsForward = !mIsForward;
        else if (mFactor == end) mFactor = 1 - end;
        return;
    }
    // A handler may have stopped the tween, or started it in the other direction.
    if (mFactor != end || end != (mIsForward ? 1.0f : 0.0f) || !IsEnabled()) return;
    SetEnabled(false);
    OnFinished.Raise();
    m_OnFinished.Raise();
}

// ---- Values that tweens change ----

static int Mix(int from, int to, float part) {
    return from + static_cast<int>(std::lround(static_cast<float>(to - from) * part));
}

template <class T> static T Mix(const T& from, const T& to, float part) { return from + (to - from) * part; }

template <class T> void TweenOf<T>::Show(float part) { SetValue(Mix(m_From, m_To, part)); }

template <class T> void TweenOf<T>::PlayTo(const T& to, float seconds) {
    m_From = GetValue();
    m_To = to;
    SetDuration(seconds);
    SetFactor(0);
    Play(true);
}
template class TweenOf<Vector3>;
template class TweenOf<float>;
template class TweenOf<int>;

Vector3 PositionTween::GetValue() const { return Object().LocalPosition(); }

void PositionTween::SetValue(const Vector3& value) { Object().SetLocalPosition(value); }

Vector3 ScaleTween::GetValue() const { return Object().LocalScale(); }

void ScaleTween::SetValue(const Vector3& value) { Object().SetLocalScale(value); }

template <class Part, class T> static T Ask(const SceneObject& object, T (Part::*get)() const, T otherwise) {
    const Part* part = object.Get<Part>();
    return part ? (part->*get)() : otherwise;
}

float AlphaTween::GetValue() const { return Ask(Object(), &InterfaceElement::Alpha, 1.0f); }

void AlphaTween::SetValue(const float& value) {
    if (auto* element = Object().Get<InterfaceElement>()) element->SetAlpha(value);
}

int WidthTween::GetValue() const { return Ask(Object(), &Widget::Width, 0); }

void WidthTween::SetValue(const int& value) {
    if (auto* widget = Object().Get<Widget>()) widget->SetWidth(value);
}

int HeightTween::GetValue() const { return Ask(Object(), &Widget::Height, 0); }

void HeightTween::SetValue(const int& value) {
    if (auto* widget = Object().Get<Widget>()) widget->SetHeight(value);
}

}  // namespace qd
