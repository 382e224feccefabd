#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

// On the root of a dialog that the player may not expect. A press or a key within the first moment in which it is seen
// was meant for what lay there before: the dialog doesn't hear it.
class DeafAtFirst : public ZelBehaviour {
    DESCRIBED(DeafAtFirst, ZelBehaviour)
    DESCRIBED_END
public:
    Event<> OnSeen;  // once, after that moment: what the server remembers as seen is told now
protected:
    void OnEnabled() override;
    void OnFrame() override;
private:
    bool mWasSeen = false;
};

}  // namespace qd
