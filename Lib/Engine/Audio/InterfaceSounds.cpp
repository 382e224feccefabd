#include "Lib/Engine/Audio/InterfaceSounds.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(UISoundScript)

void NamedSound::Play(std::string_view event, std::string_view bank) {
    const std::string_view name = event.empty() ? bank : event;
    AudioEngine& engine = AudioEngine::Inst();
    if (name.empty() || !engine.IsInited()) return;
    if (!mRequest || mName != name) {
        mName = name;
        mRequest = event.empty() ? engine.GetSoundFromBankName(bank) : engine.GetSoundFromEventName(event);
    }
    engine.Play(mRequest);
}

}  // namespace qd
