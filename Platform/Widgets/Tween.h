#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Curve.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

enum class TweenRepeat { ONCE, LOOP, SWING };  // `SWING` moves back and forth

// Changes a value smoothly from a start to an end. It runs while it is enabled, and disables itself at the end.
// `OnFinished` is raised even if the value was at its end from the beginning. Main thread only.
class Tween : public Component {
    DESCRIBED(Tween, Component)
    FIELD(float, m_Duration) = 1;  // seconds
    FIELD(float, m_Delay) = 0;     // seconds before it starts
    FIELD(Curve, m_Curve);         // how the value changes over time, both from 0 to 1; empty: evenly
    // If animations are switched off, tweens that repeat stay at their start.
    FIELD(TweenRepeat, m_Repeat) = TweenRepeat::ONCE;
    FIELD(TemplateEvent, m_OnFinished);
    METHOD(PlayForward);
    METHOD(PlayBackward);
    DESCRIBED_END
public:
    void Play(bool forward);  // continues from the current value
    void PlayForward() { Play(true); }
    void PlayBackward() { Play(false); }
    void ResetToBeginning();                       // returns to the start; a running tween continues from there
    void SetFactor(float factor);                  // sets the progress, from 0 (start) to 1 (end)
    bool IsForward() const { return mIsForward; }  // during `OnFinished`, this is the direction in which it has run
    float Duration() const { return m_Duration; }
    void SetDuration(float seconds) { m_Duration = seconds; }
    void SetDelay(float seconds) { m_Delay = seconds; }
    void SetCurve(Curve curve) { m_Curve = std::move(curve); }

    Event<> OnUpdated;
    Event<> OnFinished;  // the tween is already disabled, so that a handler can start it again

protected:
    void OnEnabled() override;
    void OnFrame() override;
private:
    virtual void Show(float part) = 0;  // `part` can be below 0 or above 1, since some curves go beyond the end
    float mFactor = 0;
    float mWait = 0;
    bool mIsForward = true;
    bool mIsNew = true;
};

template <class T> class TweenOf : public Tween {
    DESCRIBED(TweenOf, Tween)
    FIELD(T, m_From) = T();
    FIELD(T, m_To) = T();
    DESCRIBED_END
public:
    const T& From() const { return m_From; }
    const T& To() const { return m_To; }
    void SetFrom(const T& value) { m_From = value; }
    void SetTo(const T& value) { m_To = value; }
    void PlayTo(const T& to, float seconds);

    virtual T GetValue() const = 0;
    virtual void SetValue(const T& value) = 0;
private:
    void Show(float part) override;
};

// These classes animate the object to which they belong. `AlphaTween` needs a widget or a panel on the object.
// `WidthTween` and `HeightTween` need a widget.
class PositionTween : public TweenOf<Vector3> {  // relative to the parent
    DESCRIBED(PositionTween, TweenOf)
    DESCRIBED_END
public:
    Vector3 GetValue() const override;
    void SetValue(const Vector3& value) override;
};
class ScaleTween : public TweenOf<Vector3> {
    DESCRIBED(ScaleTween, TweenOf)
    DESCRIBED_END
public:
    Vector3 GetValue() const override;
    void SetValue(const Vector3& value) override;
};
class AlphaTween : public TweenOf<float> {
    DESCRIBED(AlphaTween, TweenOf)
    DESCRIBED_END
public:
    float GetValue() const override;
    void SetValue(const float& value) override;
};
class WidthTween : public TweenOf<int> {
    DESCRIBED(WidthTween, TweenOf)
    DESCRIBED_END
public:
    int GetValue() const override;
    void SetValue(const int& value) override;
};
class HeightTween : public TweenOf<int> {
    DESCRIBED(HeightTween, TweenOf)
    DESCRIBED_END
public:
    int GetValue() const override;
    void SetValue(const int& value) override;
};

}  // namespace qd
