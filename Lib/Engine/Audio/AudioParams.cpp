/*
 * Chooses what is played in two stages: a bank returns the event of its first matching lookup, and
 * the event then picks one of its files, depending on the one it picked last.
 */
#include "Lib/Engine/Audio/AudioParams.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(AudioCategoryParams)
DESCRIBE(AudioPoolParams)
DESCRIBE(AudioEventParams)
DESCRIBE_RECORD(AudioLookupParams)
DESCRIBE(AudioBankParams)

int AudioEventParams::Priority() const {
    const AudioBankParams* bank = BankObject.Get();
    if (PriorityOverride) return PriorityOverride;
    return bank ? bank->Priority : -1;
}

const std::string& AudioEventParams::URL() const {
    const int count = static_cast<int>(AssetURLS.size());
    const bool isShortOfMemory = GfxQualitySettings::Inst().MemoryLevel < GfxQuality::Level::Medium;
    // With 4 files and a previous index of 1, the sum is 2, 3 or 4, and the remainder turns 4 into
    // 0, so 1 isn't repeated. `count` must not be 0.
    mPreviousURLIndex = isShortOfMemory ? 0 : (mPreviousURLIndex + 1 + Random::Shared().Range(0, count - 2)) % count;
    return AssetURLS[static_cast<size_t>(mPreviousURLIndex)];
}

bool AudioLookupParams::Passes(const IAudioPropertyProvider* provider) const {
    bool all = true, any = false;
    for (const std::string& key : Lookup) {
        if (key == "default") return true;
        if (Value.empty()) continue;
        const auto isOwn = [&](const std::string& value) { return provider->HasAudioProperty(key, value); };
        // A key passes if the provider has one of the values for it, whatever their positions in
        // the lists. Without a provider no key passes except "default".
        const bool passes = provider && std::ranges::any_of(Value, isOwn);
        any |= passes;
        all &= passes;
    }
    return MustPassAllLookups ? all : any;
}

Ref<const AudioEventParams> AudioBankParams::PickEvent(const IAudioPropertyProvider* provider) const {
    for (const AudioLookupParams& lookup : Lookups)
        if (lookup.Passes(provider)) return lookup.EventObject;
    return nullptr;
}

Ref<const AudioEventParams> AudioBankParams::PickEventByKeyAndValue(
    std::string_view key, std::string_view value) const {
    // Unlike in `Passes`, key and value must be at the same index here.
    for (const AudioLookupParams& lookup : Lookups)
        for (size_t i = 0; i < std::min(lookup.Lookup.size(), lookup.Value.size()); ++i)
            if (lookup.Lookup[i] == key && lookup.Value[i] == value) return lookup.EventObject;
    return nullptr;
}

}  // namespace qd
