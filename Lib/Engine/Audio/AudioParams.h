// The records that describe every sound. A caller asks for a bank by its name; the bank chooses an event, the event a
// clip. Content defines them, and the `SoundLibrary` finds them. Only their `mutable` fields change, which the engine
// sets while it plays.
#pragma once
#include "Lib/Core/Components/ParamsBase.h"
#include "Platform/Sound/AudioSource.h"

namespace qd {

class AudioBankParams;
class IAudioPropertyProvider;
class SoundObject;

enum class CategoryMuteGroup { Music, Sound };  // which of the player's switches turns the sound off

// Settings that many banks share.
class AudioCategoryParams : public ParamsBase {
    DESCRIBED(AudioCategoryParams, ParamsBase)
public:
    FIELD(std::string, Category);
    FIELD(float, Volume) = 1;
    FIELD(CategoryMuteGroup, MuteGroup) = CategoryMuteGroup::Sound;
    FIELD(float, MinimumEventRepeatTime) = 0;  // seconds in which an event doesn't start again
    // while a sound of this category plays, other categories are turned down to their `StepsBackTo`
    FIELD(bool, IsHeardOverOthers) = false;
    FIELD(float, StepsBackTo) = 1;  // the part of its volume that this category keeps meanwhile
    DESCRIBED_END
};

// How many channels a group of sounds may use when all channels are taken.
class AudioPoolParams : public ParamsBase {
    DESCRIBED(AudioPoolParams, ParamsBase)
public:
    FIELD(std::string, Pool);
    FIELD(int, Channels32) = 0;
    DESCRIBED_END
    // the sounds of this pool that play now, in the order in which they started
    mutable std::vector<SoundObject*> SoundObjects;
};

// One sound: its clips and how they are played.
class AudioEventParams : public ParamsBase {
    DESCRIBED(AudioEventParams, ParamsBase)
public:
    static constexpr std::string_view SILENT = "SILENT";  // the name of an event that plays nothing
    FIELD(std::string, Name);
    FIELD(int, DistanceMin) = 1;
    FIELD(int, DistanceMax) = 10;
    FIELD(int, Loops) = 0;        // -1: until it is stopped
    FIELD(int, Delay) = 0;        // milliseconds
    FIELD(int, DelayRandom) = 0;  // the delay varies by up to so many milliseconds
    FIELD(float, Volume) = 1;
    FIELD(float, VolumeRandom) = 0;
    FIELD(float, Pan) = 0;
    FIELD(float, PanRandom) = 0;
    FIELD(float, Pitch) = 1;
    FIELD(float, PitchRandom) = 0;
    FIELD(int, FadeOut) = 0;          // milliseconds
    FIELD(float, SplatialBlend) = 0;  // 1: the sound comes from its place in the scene
    FIELD(float, VolCustomFadeFrom) = 1;
    FIELD(float, VolCustomFadeTo) = 1;
    FIELD(float, PitchCustomFadeFrom) = 1;
    FIELD(float, PitchCustomFadeTo) = 1;
    FIELD(int, PriorityOverride) = 0;  // replaces the bank's priority, unless it is 0
    FIELD(std::string, BankName);
    FIELD(std::vector<std::string>, AssetURLS);  // the clips, below "GameAssets/" and without their ending
    FIELD(AudioRolloff, RolloffMode) = AudioRolloff::LOGARITHMIC;
    DESCRIBED_END
    int Priority() const;  // larger is less important; -1 without a bank
    // the clip to play next; if there are several, never the same twice in a row
    const std::string& URL() const;

    mutable WeakRef<const AudioBankParams> BankObject;
    mutable double LastTimePlayed = -1e9;  // seconds since the start
private:
    mutable int mPreviousURLIndex = 0;
};

// Chooses an event by the properties of the object that makes the sound.
struct AudioLookupParams {
    DESCRIBED_RECORD(AudioLookupParams)
    FIELD(std::string, Event);
    FIELD(bool, MustPassAllLookups) = false;  // false: one matching property is enough
    FIELD(std::vector<std::string>, Lookup);  // keys of properties; "default" always matches
    FIELD(std::vector<std::string>, Value);   // values that any of these properties may have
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
    FIELD(int, Priority) = 0;                        // the priority of its events; larger is less important
    FIELD(std::vector<AudioLookupParams>, Lookups);  // the first one that matches chooses the event
    DESCRIBED_END
    Ref<const AudioEventParams> PickEvent(const IAudioPropertyProvider* provider) const;
    Ref<const AudioEventParams> PickEventByKeyAndValue(std::string_view key, std::string_view value) const;

    mutable Ref<const AudioCategoryParams> CategoryObject;
    mutable Ref<const AudioPoolParams> PoolObject;
};

}  // namespace qd
