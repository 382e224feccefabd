#pragma once
#include "Game/Entity/BaseObject.h"

namespace qd {

// An asteroid of a base: it is heard when it is used up and when it goes.
class BonusNode : public BaseObject {
public:
    void SetState(std::string_view label) override;
protected:
    void RegisterForControllerEvents() override;
private:
    void OnMessageFromController(ObjectController::MessageForView message, ObjectController& controller);
};

}  // namespace qd
