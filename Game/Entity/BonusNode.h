#pragma once
#include "Game/Entity/BaseObject.h"

namespace qd {

// An asteroid in a base. There are sounds for when it is used up and when it disappears.
class BonusNode : public BaseObject {
public:
    void SetState(std::string_view label) override;
protected:
    void RegisterForControllerEvents() override;
private:
    void OnMessageFromController(ObjectController::MessageForView message, ObjectController& controller);
};

}  // namespace qd
