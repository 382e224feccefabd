#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

class ScrollView;
class Widget;

enum class SlideDirection { RIGHTWARDS, LEFTWARDS, UPWARDS, DOWNWARDS };  // the direction from 0 to 1

// A value from 0 to 1 that the player sets by dragging along its widget. The thumb and the filled part are in its
// subtree and follow the value. A drag across its direction scrolls the list around it.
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
    Event<> OnDragFinished;  // the player has lifted the finger

protected:
    void OnFirstFrame() override;
    virtual void Arrange();
    virtual float ThumbPart() const { return 0; }  // the thumb's share of the length; 0: the thumb keeps its size

private:
    struct Track;
    Track GetTrack() const;
    float mGrip = 0;    // the point of the thumb that was pressed, as a distance from the thumb's start
    float mBefore = 0;  // the slider's value when the drag began
    WeakRef<ScrollView> mScrolled;
};

// Shows the position of a scroll view, and scrolls it. The length of its thumb shows which share of the content is
// visible. The bar is hidden if that is everything.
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
