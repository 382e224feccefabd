/*
 * Passes input on to handlers: where there is an event for code, it is raised before the
 * template's event, and a click is announced to global listeners last.
 */
#include "Platform/Widgets/Button.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/World.h"

namespace qd {

DESCRIBE(Button)
DESCRIBE(EventTrigger)
DESCRIBE(DragTrigger)
DESCRIBE(ScrollTrigger)

void Button::OnClick() {
    if (!IsRunning()) return;
    OnClicked.Raise();
    m_OnClick.Raise();
    ReportClick(Object());
}

void Button::ReportClick(SceneObject& object) {
    static WeakRef<SceneObject> sReported;
    static int64_t sFrame = -1;
    const int64_t frame = World::Current().FrameCount();
    // Drops a repeat only if it directly follows a report of the same object in the same frame.
    // Another object's click in that frame still counts and replaces the remembered one.
    if (std::exchange(sFrame, frame) == frame && sReported.Get() == &object) return;
    sReported = &object;
    OnAnyClicked.Raise(&object);
}

void EventTrigger::OnPress(bool isDown) {
    OnPressed.Raise(isDown);
    (isDown ? m_OnPress : m_OnRelease).Raise();
}

void EventTrigger::OnClick() {
    OnClicked.Raise();
    m_OnClick.Raise();
    OnAnyClicked.Raise(&Object());
}

void EventTrigger::OnDoubleClick() { m_OnDoubleClick.Raise(); }

void EventTrigger::OnHover(bool isOver) { m_OnHover.Raise(isOver); }

void EventTrigger::OnTooltip(bool isShown) { m_OnTooltip.Raise(isShown); }

}  // namespace qd
