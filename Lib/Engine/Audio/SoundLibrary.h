#pragma once
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Lib/Engine/Audio/AudioParams.h"

namespace qd {

// Finds the parameters of sounds by their names. They are loaded when they are first needed, and then kept. Null if
// they are missing. Main thread.
class SoundLibrary : public ZelObject {
public:
    // also loads the bank's category, pool and events
    Ref<const AudioBankParams> GetBank(std::string_view name);
    Ref<const AudioEventParams> GetEvent(std::string_view name) { return Get(mEvents, name, "Events/"); }
    Ref<const AudioCategoryParams> GetCategory(std::string_view name) { return Get(mCategories, name, "Categories/"); }
    Ref<const AudioPoolParams> GetPool(std::string_view name) { return Get(mPools, name, "Pools/"); }
    bool HasEvent(std::string_view name) const;  // only knows events that were loaded before

private:
    static constexpr Logger log = Log::GetLoggerForClass<SoundLibrary>();
    template <class T> using Records = std::map<std::string, RealtimeParameters<T>, std::less<>>;
    template <class T> static const T* Get(Records<T>& records, std::string_view name, std::string_view folder) {
        auto found = records.find(name);
        if (found == records.end()) {
            RealtimeParameters<T> record("GameAssets/Audio/" + std::string(folder) + std::string(name));
            found = records.emplace(std::string(name), std::move(record)).first;
        }
        return found->second.Data();
    }
    Records<AudioBankParams> mBanks;
    Records<AudioEventParams> mEvents;
    Records<AudioCategoryParams> mCategories;
    Records<AudioPoolParams> mPools;
};

}  // namespace qd
