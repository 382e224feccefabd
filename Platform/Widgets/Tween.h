#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Curve.h"
#include "Platform/Templates/WiredEvent.h"

namespace qd {

enum class TweenRepeat { ONCE, LOOP, SWING };  // `LOOP` starts again, `SWING` goes back and forth

// Moves one value between a start and an end. It runs while it is enabled and switches itself off at the end. One that
// was there from the beginning raises `OnFinished`, too. Main thread.
class Tween : public Component {
    DESCRIBED(Tween, Component)
    FIELD(float, m_Duration) = 1;  // seconds
    FIELD(float, m_Delay) = 0;     // seconds before it begins to move
    FIELD(Curve, m_Curve);         // how much of the way is done by which part of the time; none: an even speed
    FIELD(TweenRepeat, m_Repeat) = TweenRepeat::ONCE;  // endless ones rest at their start while motion is off
    FIELD(WiredEvent, m_OnFinished);
    METHOD(PlayForward);
    METHOD(PlayBackward);
    DESCRIBED_END
public:
    void Play(bool forward);  // goes on from where it stands
    void PlayForward() { Play(true); }
    void PlayBackward() { Play(false); }
    void ResetToBeginning();                       // to the start of its way; it goes on if it runs
    void SetFactor(float factor);                  // jumps there: 0 is the start, 1 the end
    bool IsForward() const { return mIsForward; }  // in a handler of "finished": the way it came
    float Duration() const { return m_Duration; }
    void SetDuration(float seconds) { m_Duration = seconds; }
    void SetDelay(float seconds) { m_Delay = seconds; }
    void SetCurve(Curve curve) { m_Curve = std::move(curve); }

    Event<> OnUpdated;   // raised each time that the value has changed
    Event<> OnFinished;  // raised once the tween is off, so a handler may play it anew

protected:
    void OnEnabled() override;
    void OnFrame() override;
private:
    virtual void Show(float part) = 0;  // `part` may be below 0 or above 1, as some curves go too far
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
    void PlayTo(const T& to, float seconds);  // moves from the present value to this one

    virtual T GetValue() const = 0;
    virtual void SetValue(const T& value) = 0;
private:
    void Show(float part) override;
};

// Each moves a value of its own object. The last two need a widget there, `AlphaTween` a widget or panel.
class PositionTween : public TweenOf<Vector3> {  // the place is seen from the parent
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
