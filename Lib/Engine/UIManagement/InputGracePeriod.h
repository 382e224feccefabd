#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

// For dialogs that open unexpectedly: ignores presses and keys in their first half second, since the player may have
// meant something behind them. Put this component on the root object of the dialog.
class InputGracePeriod : public ZelBehaviour {
    DESCRIBED(InputGracePeriod, ZelBehaviour)
    DESCRIBED_END
public:
    Event<> OnSeen;  // raised once, after the half second
protected:
    void OnEnabled() override;
    void OnFrame() override;
private:
    bool mWasSeen = false;
};

}  // namespace qd
