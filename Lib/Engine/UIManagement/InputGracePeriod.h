#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

// Makes a dialog that the player may not expect ignore presses and keys in the first half second in which it is
// visible: they were meant for what was there before. Belongs to the root of the dialog.
class InputGracePeriod : public ZelBehaviour {
    DESCRIBED(InputGracePeriod, ZelBehaviour)
    DESCRIBED_END
public:
    Event<> OnSeen;  // raised once, after that time: only now tell the server that the player has seen the dialog
protected:
    void OnEnabled() override;
    void OnFrame() override;
private:
    bool mWasSeen = false;
};

}  // namespace qd
