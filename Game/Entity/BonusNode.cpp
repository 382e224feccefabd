#include "Game/Entity/BonusNode.h"
#include "Lib/Engine/Audio/AudioEngine.h"

namespace qd {

// An asteroid that is already "depleted" when it is first shown makes no sound.
void BonusNode::SetState(std::string_view label) {
    const std::string last(CurrentVisualState());
    BaseObject::SetState(label);
    if (label == "depleted" && last == "low") PlaySoundHere("uiasteroiddepleted");
    if (label != last && Controller()) Controller()->TriggerContextMenuStateChange();
}

void BonusNode::RegisterForControllerEvents() {
    BaseObject::RegisterForControllerEvents();
    Controller()->OnMessageForView.Add<&BonusNode::OnMessageFromController>(this);
}

void BonusNode::OnMessageFromController(ObjectController::MessageForView message, ObjectController&) {
    if (message == ObjectController::MessageForView::AsteroidDisposed) AudioEngine::PlayBank("uiasteroiddispose");
}

}  // namespace qd
