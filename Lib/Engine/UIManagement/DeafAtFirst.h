#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"

namespace qd {

// On the root of a dialog that the player may not expect. A press or a key within its first moment was meant for what
// lay there before: the dialog doesn't hear it, and one that can come later steps aside for a press.
class DeafAtFirst : public ZelBehaviour {
    DESCRIBED(DeafAtFirst, ZelBehaviour)
    FIELD(float, m_Seconds) = 0.5f;
    DESCRIBED_END
public:
    bool IsDeaf() const;
    Ref<Call> StepAside;  // closes the dialog; none: it swallows the press
protected:
    void OnEnabled() override;
    void OnDisabled() override;
private:
    void ResponseBeforePress();
    void ResponseOnPress(bool isDown);
    double mSince = 0;
};

}  // namespace qd
