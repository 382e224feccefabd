#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"

namespace qd {

// On the root of a dialog that the player may not expect. A press or a key within its first moment was meant for what
// lay there before: the dialog doesn't hear it.
class DeafAtFirst : public ZelBehaviour {
    DESCRIBED(DeafAtFirst, ZelBehaviour)
    DESCRIBED_END
public:
    static constexpr double SECONDS = 0.5;
    bool IsDeaf() const;
    Event<> OnSeen;  // once, after that moment: what the server remembers as seen is told now
protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;
private:
    void ResponseOnPress(bool isDown);
    double mSince = 0;
    bool mWasSeen = false;
};

}  // namespace qd
