#include "Game/Session/ClickLog.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

ClickLog::ClickLog() {
    Button::OnAnyClicked.Add<&ClickLog::OnAnyClicked>(this);
    EventTrigger::OnAnyClicked.Add<&ClickLog::OnAnyClicked>(this);
    InputField::OnAnyClicked.Add<&ClickLog::OnAnyClicked>(this);
}

void ClickLog::OnAnyClicked(SceneObject* object) { log.Info("[UIClick] ", object ? object->Path() : "null"); }

}  // namespace qd
