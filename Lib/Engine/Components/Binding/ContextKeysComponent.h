#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

// Base of components that show all entries of a container. It looks for new keys in each frame, since components can't
// bind to keys that don't exist yet.
class ContextKeysComponent : public ContextBindComponent {
    DESCRIBED(ContextKeysComponent, ContextBindComponent)
    DESCRIBED_END
protected:
    // the path of the container, relative to this component's own
    virtual std::string_view KeysAt() const { return {}; }
    void RefreshContext() override;
    void OnFrame() override;
private:
    size_t LookAtKeys();  // returns a hash of the present keys
    size_t mKeysSeen = 0;
};

}  // namespace qd
