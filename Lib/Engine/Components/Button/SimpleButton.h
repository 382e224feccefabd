#pragma once
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Components/Values/Labels.h"

namespace qd {

class SimpleButton : public ZelBehaviour {
    DESCRIBED(SimpleButton, ZelBehaviour)
public:
    FIELD(WeakRef<ContextPathComponent>, PathComponent);
    FIELD(WeakRef<ContextLabelComponent>, LabelComponent);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, Button);
    DESCRIBED_END
    void SetEnabled(bool enabled) {
        if (Button) Button->SetButtonEnabled(enabled);
    }
};

}  // namespace qd
