#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

class ScrollView;
class Widget;

enum class SlideDirection { RIGHTWARDS, LEFTWARDS, UPWARDS, DOWNWARDS };  // the direction in which the value grows

// A value from 0 to 1 that the player changes by dragging. Two widgets show the value: the thumb, which the player
// drags, and the filled part. A drag across the slider's direction scrolls the list that contains the slider.
class Slider : public Component {
    DESCRIBED(Slider, Component)
    FIELD(float, m_Value) = 0;
    FIELD(SlideDirection, m_Direction) = SlideDirection::RIGHTWARDS;
    FIELD(WeakRef<Widget>, m_Thumb);
    FIELD(WeakRef<Widget>, m_Fill);
    FIELD(TemplateEvent, m_OnChange);
    METHOD(OnPress);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    DESCRIBED_END
public:
    float GetValue() const { return m_Value; }
    void SetValue(float value);
    void OnPress(bool isDown);
    void OnStartDrag();
    void OnDrag();
    void OnEndDrag();

    Event<> OnValueChanged;
    Event<> OnDragFinished;

protected:
    void OnFirstFrame() override;
    virtual void Arrange();
    virtual float ThumbPart() const { return 0; }  // the thumb's share of the whole length; 0 if its size is fixed

private:
    struct Track;
    Track GetTrack() const;
    float mGrip = 0;  // distance from the thumb's start to the point that was pressed
    float mBefore = 0;
    WeakRef<ScrollView> mScrolled;
};

// Shows which part of a scroll view's content is visible, and scrolls it. It is hidden if everything is visible.
class ScrollBar : public Slider {
    DESCRIBED(ScrollBar, Slider)
    FIELD(float, m_Size) = 1;
    DESCRIBED_END
public:
    float GetSize() const { return m_Size; }
    void SetSize(float value);
private:
    void Arrange() override;
    float ThumbPart() const override { return m_Size; }
};

}  // namespace qd
