// The parameters of all sounds. A caller asks for a bank by its name. The bank chooses an event, and the event chooses
// one of its sound files. Only the `mutable` fields change after loading.
#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Platform/Sound/AudioSource.h"

namespace qd {

class AudioBankParams;
class IAudioPropertyProvider;
class SoundObject;

enum class CategoryMuteGroup { Music, Sound };  // the setting with which the player turns the sound off

// Settings that are shared by many banks.
class AudioCategoryParams : public ParamsBase {
    DESCRIBED(AudioCategoryParams, ParamsBase)
public:
    FIELD(std::string, Category);
    FIELD(float, Volume) = 1;
    FIELD(CategoryMuteGroup, MuteGroup) = CategoryMuteGroup::Sound;
    FIELD(float, MinimumEventRepeatTime) = 0;  // seconds
    // while a sound of this category plays, the volume of each category is multiplied by its `DuckedVolume`
    FIELD(bool, DucksOthers) = false;
    // the volume of this category while another sound makes it quieter; 1 is the normal volume
    FIELD(float, DuckedVolume) = 1;
    DESCRIBED_END
};

// Limits how many sounds of a group can play once all channels are in use.
class AudioPoolParams : public ParamsBase {
    DESCRIBED(AudioPoolParams, ParamsBase)
public:
    FIELD(std::string, Pool);
    FIELD(int, Channels32) = 0;
    DESCRIBED_END
    // the sounds of this pool that are playing, in the order in which they were started
    mutable std::vector<SoundObject*> SoundObjects;
};

// A sound: its files and how they are played.
class AudioEventParams : public ParamsBase {
    DESCRIBED(AudioEventParams, ParamsBase)
public:
    static constexpr std::string_view SILENT = "SILENT";  // the name of an event without a sound
    FIELD(std::string, Name);
    FIELD(int, DistanceMin) = 1;
    FIELD(int, DistanceMax) = 10;
    FIELD(int, Loops) = 0;        // -1: repeats until the sound is stopped
    FIELD(int, Delay) = 0;        // in milliseconds
    FIELD(int, DelayRandom) = 0;  // milliseconds; the delay becomes longer or shorter by a random time up to this
    FIELD(float, Volume) = 1;
    FIELD(float, VolumeRandom) = 0;
    FIELD(float, Pan) = 0;
    FIELD(float, PanRandom) = 0;
    FIELD(float, Pitch) = 1;
    FIELD(float, PitchRandom) = 0;
    FIELD(int, FadeOut) = 0;  // in milliseconds
    // 1 if the sound comes from its position in the scene, 0 if the position makes no difference
    FIELD(float, SplatialBlend) = 0;
    FIELD(float, VolCustomFadeFrom) = 1;
    FIELD(float, VolCustomFadeTo) = 1;
    FIELD(float, PitchCustomFadeFrom) = 1;
    FIELD(float, PitchCustomFadeTo) = 1;
    FIELD(int, PriorityOverride) = 0;  // replaces the priority of the bank; 0 keeps it
    FIELD(std::string, BankName);
    FIELD(std::vector<std::string>, AssetURLS);  // sound files in "GameAssets/", without their file extension
    FIELD(AudioRolloff, RolloffMode) = AudioRolloff::LOGARITHMIC;
    DESCRIBED_END
    int Priority() const;  // higher numbers are less important; -1 if there is no bank
    // Chooses a file, which is never the same as last time if there are several.
    const std::string& URL() const;

    mutable WeakRef<const AudioBankParams> BankObject;
    mutable double LastTimePlayed = -1e9;  // in seconds since the client was started
private:
    mutable int mPreviousURLIndex = 0;
};

// A condition for playing an event. It tests the properties of the object that makes the sound.
struct AudioLookupParams {
    DESCRIBED_RECORD(AudioLookupParams)
    FIELD(std::string, Event);
    FIELD(bool, MustPassAllLookups) = false;  // if false, one matching property is enough
    FIELD(std::vector<std::string>, Lookup);  // names of the properties; "default" always matches
    FIELD(std::vector<std::string>, Value);   // the allowed values of these properties
    DESCRIBED_END
    bool Passes(const IAudioPropertyProvider* provider) const;
    mutable Ref<const AudioEventParams> EventObject;
};

class AudioBankParams : public ParamsBase {
    DESCRIBED(AudioBankParams, ParamsBase)
public:
    FIELD(std::string, Bank);
    FIELD(std::string, Category);
    FIELD(std::string, Pool);
    FIELD(int, Priority) = 0;  // applies to all events of this bank; higher numbers are less important
    FIELD(std::vector<AudioLookupParams>, Lookups);  // the first one whose condition is met chooses the event
    DESCRIBED_END
    Ref<const AudioEventParams> PickEvent(const IAudioPropertyProvider* provider) const;
    Ref<const AudioEventParams> PickEventByKeyAndValue(std::string_view key, std::string_view value) const;

    mutable Ref<const AudioCategoryParams> CategoryObject;
    mutable Ref<const AudioPoolParams> PoolObject;
};

}  // namespace qd
