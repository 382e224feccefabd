// Components that hear clicks and the like, for content and for code that has no component of its own there.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Templates/WiredEvent.h"

namespace qd {

// Tells its listeners of clicks while it is enabled. It has no look of its own.
class Button : public Component {
    DESCRIBED(Button, Component)
    FIELD(WiredEvent, m_OnClick);
    METHOD(OnClick);
    DESCRIBED_END
public:
    void OnClick();
    Event<> OnClicked;

    // Other kinds of buttons report here, too. One click counts once, however many components of an object report it.
    static void ReportClick(SceneObject& object);
    static inline Event<SceneObject*> OnAnyClicked;
};

// Passes on what the pointer does to its object.
class EventTrigger : public Component {
    DESCRIBED(EventTrigger, Component)
    FIELD(WiredEvent, m_OnPress);
    FIELD(WiredEvent, m_OnRelease);
    FIELD(WiredEvent, m_OnClick);
    FIELD(WiredEvent, m_OnDoubleClick);
    FIELD(WiredEvent, m_OnHover);    // called with true or false
    FIELD(WiredEvent, m_OnTooltip);  // likewise, when a mouse rests there
    METHOD(OnPress);
    METHOD(OnClick);
    METHOD(OnDoubleClick);
    METHOD(OnHover);
    METHOD(OnTooltip);
    DESCRIBED_END
public:
    void OnPress(bool isDown);
    void OnClick();
    void OnDoubleClick();
    void OnHover(bool isOver);
    void OnTooltip(bool isShown);
    Event<bool> OnPressed;
    Event<> OnClicked;

    static inline Event<SceneObject*> OnAnyClicked;
};

// The same for drags and the wheel. Only the nearest object that takes them hears of them: a trigger for drags on a row
// keeps the list from scrolling.
class DragTrigger : public Component {
    DESCRIBED(DragTrigger, Component)
    FIELD(WiredEvent, m_OnStartDrag);
    FIELD(WiredEvent, m_OnDrag);
    FIELD(WiredEvent, m_OnEndDrag);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    DESCRIBED_END
public:
    void OnStartDrag() { m_OnStartDrag.Raise(); }
    void OnDrag() { m_OnDrag.Raise(); }
    void OnEndDrag() { m_OnEndDrag.Raise(); }
};
class ScrollTrigger : public Component {
    DESCRIBED(ScrollTrigger, Component)
    FIELD(WiredEvent, m_OnScroll);  // called with the wheel's notches
    METHOD(OnScroll);
    DESCRIBED_END
public:
    void OnScroll(float notches) { m_OnScroll.Raise(notches); }
};

}  // namespace qd
