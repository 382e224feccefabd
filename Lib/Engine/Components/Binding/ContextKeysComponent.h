#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

// Base of what shows all that is in a container. Also notices what comes later, to which nobody could be bound.
class ContextKeysComponent : public ContextBindComponent {
    DESCRIBED(ContextKeysComponent, ContextBindComponent)
    DESCRIBED_END
protected:
    virtual std::string_view KeysAt() const { return {}; }  // whose keys, from its own place
    void RefreshContext() override;
    void OnFrame() override;
private:
    size_t LookAtKeys();  // another number when others are there, however many
    size_t mKeysSeen = 0;
};

}  // namespace qd
