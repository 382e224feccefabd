#include "Game/Audio/AudioStateMixer.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/Component.h"

namespace qd {

// Belongs to the root of a dialog. The music for events plays while such a dialog is open, even behind another one.
class EventMusic : public Component {
    DESCRIBED(EventMusic, Component)
    DESCRIBED_END
protected:
    void OnCreated() override { AudioStateMixer::Inst().ToggleEventStoreMusic(true); }
    void OnZelDestroy() override {
        AudioStateMixer::Inst().ToggleEventStoreMusic(false);
        Component::OnZelDestroy();
    }
};
DESCRIBE(EventMusic)

}  // namespace qd
