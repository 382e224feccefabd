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
    WiredEvent& ClickList() { return m_OnClick; }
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
    FIELD(WiredEvent, m_OnHover);                       // with true or false
    METHOD(OnPress);
    METHOD(OnClick);
    METHOD(OnDoubleClick);
    METHOD(OnHover);
    DESCRIBED_END
public:
    WiredEvent& ClickList() { return m_OnClick; }
    void OnPress(bool isDown);
    void OnClick();
    void OnDoubleClick();
    void OnHover(bool isOver);
    Event<bool> OnPressed;
    Event<> OnClicked;

    static inline Event<SceneObject*> OnAnyClicked;
};

}  // namespace qd
