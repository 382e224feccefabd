#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Platform/Base/Random.h"
#include "Tests/Support/AudioStage.h"

namespace qd {
namespace {

AudioEngine& Engine() { return AudioEngine::Inst(); }

Ref<SoundInitParams> Play(std::string_view bank) {
    const Ref<SoundInitParams> request = Engine().GetSoundFromBankName(bank);
    Engine().Play(request);
    return request;
}

// Plays a sound and waits for its end.
struct SoundOwner : ZelObject {
    explicit SoundOwner(std::string_view bank, bool throws)
        : Request(Engine().GetSoundFromBankName(bank)), Throws(throws) {
        Request->OnPlay.push_back(SoundObjectCallback::Make<&SoundOwner::OnPlay>(this));
        Request->OnDispose.push_back(SoundObjectCallback::Make<&SoundOwner::OnDispose>(this));
        Request->OnSkipped.push_back(Call::Make<&SoundOwner::OnSkipped>(this));
    }

    void Ask() {
        ++Asked;
        Engine().Play(Request);
    }

    void OnPlay(SoundObject&) {
        ++Played;
        Fail();
    }

    void OnDispose(SoundObject&) {
        ++Ended;
        Fail();
    }

    void OnSkipped() {
        ++Skipped;
        Fail();
    }

    void Fail() const {
        if (Throws) throw std::runtime_error("the owner fails");
    }

    Ref<SoundInitParams> Request;
    bool Throws;
    int Asked = 0, Played = 0, Ended = 0, Skipped = 0;
};

struct Speaker : IAudioPropertyProvider {
    bool HasAudioProperty(std::string_view key, std::string_view value) const override {
        return Properties.contains(std::string(key) + "=" + std::string(value));
    }

    std::set<std::string> Properties;
};

}  // namespace

TEST(Audio, EveryRequestReportsItsEndOnce) {
    const std::string loop = "\"Loops\": -1, \"FadeOut\": 200, ", late = "\"Delay\": 300, \"DelayRandom\": 200, ";
    AudioStage stage({{"uiclick"}, {"engine", {}, loop}, {"music", {}, loop}, {"late", {}, late},
        {"lateloop", "\"Pool\": \"small\", \"Priority\": 9, ", loop + late}, {"broken", {}, {}, "broken"},
        {"missing", {}, {}, "missing"}, {"empty", {}, {}, ""}, {"uimissioncomplete"}});
    constexpr std::string_view BANKS[] = {
        "uiclick", "engine", "music", "late", "lateloop", "broken", "missing", "empty", "uimissioncomplete", "nobank"};
    Random random(11);
    std::vector<Ref<SoundOwner>> owners;
    const auto any = [&]() -> SoundOwner& { return *owners[random.Next() % owners.size()]; };
    for (int step = 0; step < 6000; ++step) {
        const uint32_t what = random.Next() % 100;
        if (owners.size() < 5 || what < 25)
            owners.push_back(New<SoundOwner>(BANKS[random.Next() % std::size(BANKS)], what % 5 == 0)),
                owners.back()->Ask();
        else if (what < 35) any().Ask();
        else if (what < 45) any().Request->FadeOut();
        else if (what < 50) any().Request->Cancel();
        else if (what < 53) any().Request->Stop();
        else if (what == 53) stage.Settings->SetMuteSound(!stage.Settings->MuteSound());
        else if (what == 54) stage.Settings->SetMuteMusic(!stage.Settings->MuteMusic());
        else if (step == 3000) stage.Restart();
        else stage.Frame(0.005 * (1 + random.Next() % 20));
    }
    for (const Ref<SoundOwner>& owner : owners) owner->Request->FadeOut();
    stage.Run(3);
    for (const Ref<SoundOwner>& owner : owners) {
        EXPECT_EQ(owner->Asked, owner->Ended + owner->Skipped) << owner->Request->BankName;
        EXPECT_EQ(owner->Played, owner->Ended) << owner->Request->BankName;
        EXPECT_TRUE(owner->Request->IsOver()) << owner->Request->BankName;
    }
    EXPECT_EQ(Engine().NumFreeChannels(), 32u) << Engine().GetChannelInfo(1) << Engine().GetChannelInfo(2);
    for (const Ref<SoundOwner>& owner : owners) owner->Request = nullptr;
}

TEST(Audio, BanksChooseSoundsByProperties) {
    AudioStage stage(
        {{"both",
             R"("Lookups": [{"Event": "one", "MustPassAllLookups": true, "Lookup": ["size", "kind"], "Value": ["big", "ship"]},
        {"Event": "two", "Lookup": ["size", "kind"], "Value": ["big", "ship"]}, {"Event": "SILENT", "Lookup": ["quiet"], "Value": ["yes"]}, {"Event": "three", "Lookup": ["default"]}], )"},
            {"one"}, {"two", {}, {}, "tone other"}, {"three", {}, {}, "tone other third"}, {"SILENT"}});

    const struct {
        std::set<std::string> Properties;
        std::string Event;
    } CASES[] = {{{"size=big", "kind=ship"}, "one"}, {{"size=ship", "kind=big"}, "one"}, {{"kind=ship"}, "two"},
        {{"quiet=yes"}, "SILENT"}, {{}, "three"}};

    for (const auto& row : CASES) {
        Speaker speaker;
        speaker.Properties = row.Properties;
        const Ref<SoundInitParams> request = Engine().GetSoundFromBankName("both", &speaker);
        EXPECT_EQ(request->EventName, row.Event);
        EXPECT_EQ(request->IsValid, row.Event != "SILENT");
    }
    EXPECT_EQ(Engine().GetSoundFromBankName("both")->EventName, "three");
    EXPECT_EQ(Engine().GetSoundFromBankName("both", "kind", "ship")->EventName, "one");

    // The same clip mustn't be played twice in a row, unless it is the only one.
    const auto clips = [](std::string_view event) {
        std::string all;
        for (int i = 0; i < 4; ++i) all += Engine().GetSoundFromEventName(event)->EventObject->URL() + " ";
        return all;
    };
    EXPECT_EQ(clips("one"), "Audio/tone Audio/tone Audio/tone Audio/tone ");
    EXPECT_EQ(clips("two"), "Audio/other Audio/tone Audio/other Audio/tone ");
    EXPECT_EQ(clips("three"), "Audio/other Audio/third Audio/tone Audio/other ");

    stage.Log.Clear();
    for (int i = 0; i < 3; ++i) EXPECT_FALSE(Engine().GetSoundFromBankName("nothing")->IsValid);
    EXPECT_NE(stage.Log.Lines().find("Bank not found"), std::string::npos);
    EXPECT_EQ(stage.Log.Lines().find("Bank not found"), stage.Log.Lines().rfind("Bank not found"));
}

TEST(Audio, SoundsReplaceLessImportantOnesOnlyIfAllChannelsAreUsed) {
    const std::string loop = "\"Loops\": -1, ";
    AudioStage stage({{"five", "\"Priority\": 5, ", loop}, {"four", "\"Priority\": 4, ", loop},
        {"near", "\"Pool\": \"small\", \"Priority\": 5, ", loop}});
    const auto at = [](std::string_view bank, float distance) {
        const Ref<SoundInitParams> request = Engine().GetSoundFromBankName(bank);
        request->SetPos({distance, 0, 0});
        Engine().Play(request);
        return request;
    };
    const Ref<SoundInitParams> far = at("near", 500), farther = at("near", 900);
    const Ref<SoundInitParams> third = at("near", 900);  // this group of sounds is full, but there are free channels
    EXPECT_TRUE(third->IsPlaying());
    std::vector<Ref<SoundInitParams>> others;
    for (int i = 0; i < 29; ++i) others.push_back(Play("five"));
    EXPECT_FALSE(Play("five")->IsPlaying());  // a sound can't take the channel of another one with the same priority
    EXPECT_TRUE(at("near", 600)->IsPlaying());
    EXPECT_TRUE(far->IsPlaying());
    EXPECT_FALSE(farther->IsPlaying());  // a nearer sound of the same group has taken its channel
    EXPECT_TRUE(Play("four")->IsPlaying());
    EXPECT_FALSE(far->IsPlaying());  // a sound with a higher priority has taken its channel
    EXPECT_TRUE(others.front()->IsPlaying());
    stage.Run(31);
    EXPECT_NE(stage.Log.Reports().find("Channels have been full"), std::string::npos);
}

TEST(Audio, SoundsFadeAndRepeatByTheirParameters) {
    AudioStage stage({{"uiclick"}, {"engine", {}, "\"Loops\": -1, \"FadeOut\": 500, \"VolCustomFadeFrom\": 0.2, "},
        {"hard", {}, "\"Loops\": -1, "}, {"flight", {}, "\"Loops\": -1, \"SplatialBlend\": 1, "}, {"uimissioncomplete"},
        {"late", {}, "\"Delay\": 800, "}});
    const Ref<SoundInitParams> engine = Play("engine"), hard = Play("hard");
    const PlayingSound sound = engine->Sound();
    EXPECT_FLOAT_EQ(sound.Get()->Volume(), 1);
    Play("uiclick");  // while sounds of the interface are played, those of the game become quieter
    stage.Run(0.1);
    EXPECT_NEAR(sound.Get()->Volume(), 0.5f, 0.01f);
    // the same sound isn't played twice at the same moment
    EXPECT_FALSE(Play("uiclick")->IsPlaying() && Play("uiclick")->IsPlaying());
    stage.Run(1.5);
    EXPECT_FLOAT_EQ(sound.Get()->Volume(), 1);
    stage.Settings->SetGlobalVolume(0.5f);
    engine->FadeOut();
    hard->FadeOut();
    stage.Run(0.25);
    EXPECT_NEAR(sound.Get()->Volume(), 0.25f, 0.03f);
    EXPECT_TRUE(hard->IsOver());
    stage.Run(0.4);
    EXPECT_FALSE(sound);
    sound.Stop();  // must not stop another sound that now has the same channel

    Engine().Play(engine);
    engine->Sound().Get()->CustomFadeVolume(1, 0.5f);  // the volume rises from 0.6 to 1 and then falls to 0
    stage.Run(0.5);
    EXPECT_NEAR(engine->Sound().Get()->Volume(), 0.4f, 0.02f);
    stage.Run(1.2);
    EXPECT_TRUE(engine->IsOver());

    EXPECT_TRUE(Play("uimissioncomplete")->IsPlaying());
    EXPECT_FALSE(Play("uimissioncomplete")->IsPlaying());
    stage.Run(0.5);  // until the sound has ended
    EXPECT_TRUE(Play("uimissioncomplete")->IsPlaying());

    const Ref<SoundInitParams> flight = Play("flight"), music = Play("hard");
    TimeManager::TimeScale = 0;  // as in a paused replay
    stage.Run(0.1);
    EXPECT_EQ(flight->Sound().Get()->Volume(), 0);
    EXPECT_GT(music->Sound().Get()->Volume(), 0);
    TimeManager::TimeScale = 1;
    stage.Run(0.1);
    EXPECT_GT(flight->Sound().Get()->Volume(), 0);
    flight->Stop(), music->Stop();

    const Ref<SoundInitParams> late = Play("late");
    stage.Run(0.7);
    EXPECT_TRUE(late->IsPending());
    stage.Settings->SetMuteSound(true);  // also ends sounds that wait
    stage.Run(0.3);
    EXPECT_TRUE(late->IsOver());
    EXPECT_EQ(Engine().NumFreeChannels(), 32u);
}

TEST(Audio, EachSpeakerSaysOneLineAtATime) {
    const std::string line = "\"Loops\": -1, \"FadeOut\": 100, ";
    AudioStage stage({{"voselect", {}, line}, {"vomove", {}, line}, {"voend"}});
    VoiceActor& voices = VoiceActor::Inst();
    const auto say = [&](std::string_view bank) {
        voices.Play(3, bank, nullptr);
        stage.Run(0.2);
        return AudioStage::Heard();
    };
    EXPECT_EQ(say("voselect"), "voselect");
    EXPECT_EQ(say("vomove"), "vomove");  // the other voice fades out
    voices.LockVO(3);
    EXPECT_EQ(say("voselect"), "vomove");
    voices.Play(4, "voselect", nullptr);
    EXPECT_EQ(AudioStage::Heard(), "vomove voselect");
    Engine().UsedChannels().front()->Stop();
    EXPECT_EQ(say("vomove"), "voselect");  // the other text was spoken less than half a minute ago
    EXPECT_EQ(say("voend"), "voselect voend");
    stage.Run(31);
    EXPECT_EQ(say("vomove"), "voselect vomove");
    stage.Settings->SetMuteSound(true);
    stage.Run(1);
    voices.Play(5, "voselect", nullptr);  // the sound is off, so this one doesn't count and can be repeated
    voices.LockVO(5);
    stage.Settings->SetMuteSound(false);
    voices.Play(5, "voselect", nullptr);
    EXPECT_EQ(AudioStage::Heard(), "voselect");

    CharacterVoiceManager& character = CharacterVoiceManager::Inst();
    character.Play("voselect");
    EXPECT_TRUE(character.IsVoicePlaying());
    character.Play("vomove");  // isn't played at all, since a voice is already speaking
    character.FadeOutCurrentVoice();
    EXPECT_FALSE(character.IsVoicePlaying()) << "the next one needn't wait";
    stage.Run(0.3);
    EXPECT_EQ(AudioStage::Heard().find("vomove"), std::string::npos);
}

}  // namespace qd
