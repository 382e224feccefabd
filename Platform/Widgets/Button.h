// Components that react to clicks and the like. They are for content, and for code that has no component on that
// object.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

// Calls its listeners when its object is clicked while it is enabled. It shows nothing itself.
class Button : public Component {
    DESCRIBED(Button, Component)
    FIELD(TemplateEvent, m_OnClick);
    METHOD(OnClick);
    DESCRIBED_END
public:
    void OnClick();
    Event<> OnClicked;

    // Other kinds of buttons call this for their clicks, too. One click is counted once, however many components of an
    // object report it.
    static void ReportClick(SceneObject& object);
    static inline Event<SceneObject*> OnAnyClicked;
};

// Calls handlers for what the player does with the pointer on its object.
class EventTrigger : public Component {
    DESCRIBED(EventTrigger, Component)
    FIELD(TemplateEvent, m_OnPress);
    FIELD(TemplateEvent, m_OnRelease);
    FIELD(TemplateEvent, m_OnClick);
    FIELD(TemplateEvent, m_OnDoubleClick);
    FIELD(TemplateEvent, m_OnHover);    // called with true or false
    FIELD(TemplateEvent, m_OnTooltip);  // also called with true or false, when the mouse stops there or moves on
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

// The same for drags and the mouse wheel. Only the nearest object that handles them is called. So a trigger for drags
// on a row keeps the list from scrolling.
class DragTrigger : public Component {
    DESCRIBED(DragTrigger, Component)
    FIELD(TemplateEvent, m_OnStartDrag);
    FIELD(TemplateEvent, m_OnDrag);
    FIELD(TemplateEvent, m_OnEndDrag);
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
    FIELD(TemplateEvent, m_OnScroll);  // called with the steps of the wheel
    METHOD(OnScroll);
    DESCRIBED_END
public:
    void OnScroll(float notches) { m_OnScroll.Raise(notches); }
};

}  // namespace qd
