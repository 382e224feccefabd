#include "Game/Audio/AudioStateMixer.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/Component.h"

namespace qd {

// On the root of a dialog: the music of events plays while any such dialog is open.
class EventMusic : public Component {
    DESCRIBED(EventMusic, Component)
    DESCRIBED_END
protected:
    void OnEnabled() override { AudioStateMixer::Inst().ToggleEventStoreMusic(true); }
    void OnDisabled() override { AudioStateMixer::Inst().ToggleEventStoreMusic(false); }
};
DESCRIBE(EventMusic)

}  // namespace qd
