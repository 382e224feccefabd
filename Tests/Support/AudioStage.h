// Lets a test play the game's sounds without a device. The test moves the clock. There are a few banks with short
// clips.
#pragma once
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/AudioSettings.h"
#include "Lib/Engine/Audio/MusicManager.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Platform/Base/Clock.h"
#include "Platform/Scene/World.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {

// The constructor writes the files for the banks, builds a world with audio settings and starts
// the audio engine. After that, time passes only through Frame and Run, so a test starts sounds,
// runs some frames and looks at Heard.
class AudioStage {
public:
    struct Bank {
        std::string Name, Fields = {}, EventFields = {};  // further JSON fields, such as "\"Pool\": \"small\", "
        // A clip lasts a quarter of a second. "broken" can't be read, and for "missing" there is no file.
        std::string Clip = "tone";
    };
    // Files is static, as it runs while the members are still being constructed.
    explicit AudioStage(const std::vector<Bank>& banks) : mContent(Files(banks)) {
        Scheduler::RecreateSingleton();
        for (int i = 0; i < 2; ++i) TimeManager::Update();  // called twice, since the last test's clock was ahead
        mWorld = std::make_unique<World>();
        Settings = &New<SceneObject>("Audio")->Add<AudioSettings>();
        Restart();
        for (const char* clip : {"tone", "other", "third"})  // loaded now, so that sounds begin at once
            DataManager::Inst().Load<&AudioStage::Clips::Take>(
                "GameAssets/Audio/" + std::string(clip) + ".wav", mClips.Get());
        // These frames answer the requests above before the test's own code begins.
        Run(0.1);
    }
    // The sounds and the world go first, while the content and its data manager still exist:
    // mContent is destroyed only after this body.
    ~AudioStage() {
        End();
        mWorld = nullptr;
        EndFrame();
    }
    // Only the audio singletons are replaced. The world, the settings and the loaded clips stay.
    void Restart() {  // as when the game is reloaded
        End();
        AudioEngine::Inst().Init();
    }
    // The clock advances first, so that everything after it sees the new time. Content is loaded
    // before the audio engine's update, which can therefore use clips that have just arrived. What
    // a handler of OnFrame starts is seen by the engine's update in the next frame.
    void Frame(double seconds = 0.02) {
        mClock.Advance(seconds);
        TimeManager::Update();
        Scheduler::Inst().Update();
        BuiltInContent::Load();
        AudioEngine::Inst().Update();
        OnFrame.Raise();
        mWorld->RunFrame();
        Mixer::Shared()->Update();
    }
    // Rounds up to whole frames: 0.05 seconds take three frames, which is 0.06.
    void Run(double seconds) {
        for (double done = 0; done < seconds; done += 0.02) Frame();
    }
    // Returns the banks that are being played, in the order in which they began.
    static std::string Heard() {
        // Names are separated by spaces, and a bank with two sounds appears twice. Sounds that are
        // fading out are left out, so a stopped sound disappears from here before it is silent.
        std::string names;
        for (const SoundObject* sound : AudioEngine::Inst().UsedChannels())
            if (!sound->IsFadingOut()) names += (names.empty() ? "" : " ") + sound->Request()->BankName;
        return names;
    }

    Event<> OnFrame;
    AudioSettings* Settings = nullptr;
    CapturedLog Log;

private:
    // Keeps a reference to each clip for as long as the stage exists.
    struct Clips : ZelObject {
        void Take(Ref<ZelObject> clip) { All.push_back(std::move(clip)); }
        std::vector<Ref<ZelObject>> All;
    };
    // Leaves fresh singletons, so that nothing from an earlier test plays on. The new engine isn't
    // initialized here; Restart does that.
    static void End() {
        AudioEngine::RecreateSingleton();
        MusicManager::RecreateSingleton();
        VoiceActor::RecreateSingleton();
        CharacterVoiceManager::RecreateSingleton();
    }
    // Wraps the fields in a template with one component: type "X" and field "A": 1 give
    // {"components": [{"is": "X", "A": 1}]}. The fields mustn't be empty or end with a comma, or
    // the JSON would be invalid.
    static std::string Record(const std::string& type, const std::string& fields) {
        return R"({"components": [{"is": ")" + type + "\", " + fields + "}]}";
    }
    static std::vector<std::pair<std::string, std::string>> Files(const std::vector<Bank>& banks) {
        const std::string folder = "GameAssets/Audio/";
        std::string tone;
        EXPECT_TRUE(ReadFile("Tests/Fuzz/ReadSound/tone.ogg", tone));
        std::vector<std::pair<std::string, std::string>> files = {{folder + "tone.ogg", tone},
            {folder + "other.ogg", tone}, {folder + "third.ogg", tone}, {folder + "broken.ogg", "no sound"},
            {folder + "Categories/UI.template",
                Record("AudioCategoryParams", R"("MinimumEventRepeatTime": 0.05, "DucksOthers": true)")},
            {folder + "Categories/World.template", Record("AudioCategoryParams", R"("DuckedVolume": 0.5)")},
            {folder + "Categories/Music.template", Record("AudioCategoryParams", R"("MuteGroup": "Music")")},
            {folder + "Pools/small.template", Record("AudioPoolParams", R"("Channels32": 2)")},
            {folder + "Pools/large.template", Record("AudioPoolParams", R"("Channels32": 99)")}};
        for (const Bank& bank : banks) {
            std::string clips = "\"Audio/" + bank.Clip + "\"";
            // A clip of "tone other" means two clips and becomes "Audio/tone","Audio/other". The
            // inserted text has no space, so the loop ends.
            for (size_t at; (at = clips.find(' ')) != clips.npos;) clips.replace(at, 1, "\",\"Audio/");
            // The start of a bank's name chooses its category: "ui_click" is in UI, which ducks
            // others, and a name without either prefix is in World.
            std::string category = "World";
            if (bank.Name.starts_with("music")) category = "Music";
            else if (bank.Name.starts_with("ui")) category = "UI";
            // Defaults are added only where the bank's own fields don't mention them. Those fields
            // come first and so have to end with a comma. A bank "step" without any gets the pool
            // "large", the category "World" and one lookup for the event "step".
            files.emplace_back(folder + "Banks/" + bank.Name + ".template",
                Record("AudioBankParams",
                    bank.Fields + (bank.Fields.find("Pool") == std::string::npos ? R"("Pool": "large", )" : "")
                        + R"("Category": ")" + category
                        + (bank.Fields.find("Lookups") == std::string::npos
                                ? R"(", "Lookups": [{"Event": ")" + bank.Name + R"(", "Lookup": ["default"]}])"
                                : "\"")));
            // Each bank has one event of the same name, so a test can use a single name for both.
            files.emplace_back(folder + "Events/" + bank.Name + ".template",
                Record("AudioEventParams",
                    bank.EventFields + R"("Name": ")" + bank.Name + R"(", "BankName": ")" + bank.Name
                        + R"(", "AssetURLS": [)" + (bank.Clip.empty() ? "" : clips) + "]"));
        }
        return files;
    }
    Clock::Manual mClock;
    // Members are destroyed in reverse order, so mClips gives up its clips before this removes the
    // files and replaces the data manager.
    BuiltInContent mContent;
    std::unique_ptr<World> mWorld;
    const Ref<Clips> mClips = New<Clips>();
};

}  // namespace qd
