// Components that call handlers for clicks, double clicks, drags and the mouse wheel on their object.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Templates/TemplateEvent.h"

namespace qd {

// Calls handlers when the player clicks its object. It shows nothing itself.
class Button : public Component {
    DESCRIBED(Button, Component)
    FIELD(TemplateEvent, m_OnClick);
    METHOD(OnClick);
    DESCRIBED_END
public:
    void OnClick();
    Event<> OnClicked;

    // Other kinds of buttons also call this when they are clicked. If several components of an object report the same
    // click, it counts once.
    static void ReportClick(SceneObject& object);
    static inline Event<SceneObject*> OnAnyClicked;
};

// Calls handlers for presses, double clicks and the like on its object.
class EventTrigger : public Component {
    DESCRIBED(EventTrigger, Component)
    FIELD(TemplateEvent, m_OnPress);
    FIELD(TemplateEvent, m_OnRelease);
    FIELD(TemplateEvent, m_OnClick);
    FIELD(TemplateEvent, m_OnDoubleClick);
    FIELD(TemplateEvent, m_OnHover);    // its parameter is true when the mouse enters and false when it leaves
    FIELD(TemplateEvent, m_OnTooltip);  // its parameter is true when the mouse stops here, and false when it moves on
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

// Calls handlers for drags on its object. Objects around it don't get these drags, so a list doesn't scroll when the
// player drags an entry with this component.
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
    FIELD(TemplateEvent, m_OnScroll);  // its parameter is how many steps the wheel was turned
    METHOD(OnScroll);
    DESCRIBED_END
public:
    void OnScroll(float notches) { m_OnScroll.Raise(notches); }
};

}  // namespace qd
