#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

// Base of components that show all entries of a container. Looks for new keys each frame, since nothing can be bound to
// a key that isn't there yet.
class ContextKeysComponent : public ContextBindComponent {
    DESCRIBED(ContextKeysComponent, ContextBindComponent)
    DESCRIBED_END
protected:
    // the path of the container, relative to this component's own
    virtual std::string_view KeysAt() const { return {}; }
    void RefreshContext() override;
    void OnFrame() override;
private:
    size_t LookAtKeys();  // a hash of the keys that are there
    size_t mKeysSeen = 0;
};

}  // namespace qd
