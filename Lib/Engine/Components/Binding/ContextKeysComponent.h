#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

// Base class of components that show all entries of a container. It looks for new entries in each frame.
class ContextKeysComponent : public ContextBindComponent {
    DESCRIBED(ContextKeysComponent, ContextBindComponent)
    DESCRIBED_END
protected:
    // the path from this component's container to the container whose entries are shown
    virtual std::string_view KeysAt() const { return {}; }
    void RefreshContext() override;
    void OnFrame() override;
private:
    size_t HashKeys();
    size_t mKeysSeen = 0;
};

}  // namespace qd
