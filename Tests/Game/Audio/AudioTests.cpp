/*
 * Plays simulated time on an AudioStage and compares the names of the sounding banks with what the
 * reported game state calls for. MusicStage supplies music and ambience banks and a new
 * AudioStateMixer, which is updated as the stage runs. A test reports views, battles or dialogs to
 * the mixer, lets time pass, and then reads the result through Heard or Music. The mixer is a
 * singleton, so its state has to be reset between cases. The warp test uses a plain AudioStage
 * with three banks of its own.
 */
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Audio/WarpAudioManager.h"
#include "Game/Doors/RootView.h"
#include "Tests/Support/AudioStage.h"

namespace qd {
namespace {

struct MusicStage : AudioStage {
    MusicStage() : AudioStage(Banks()) {
        Begin();
        OnFrame.Add<&AudioStateMixer::Update>(&AudioStateMixer::Inst());
    }

    // The function in IsAttackingAliens is static and would outlive the stage, so it's cleared
    // here. The new singleton keeps battles and views of this test out of the next one.
    ~MusicStage() {
        AudioStateMixer::IsAttackingAliens.Clear();
        AudioStateMixer::RecreateSingleton();
    }

    static void Begin() {
        AudioStateMixer::RecreateSingleton();
        AudioStateMixer::Inst().Init();
    }

    // The settings are fragments of JSON with a comma at the end, not whole objects. "musicwin"
    // gets none and so isn't looped, which lets the table below expect other music after it.
    static std::vector<Bank> Banks() {
        const std::string piece = "\"Loops\": -1, \"Delay\": 300, \"FadeOut\": 200, ";
        std::vector<Bank> banks{{"musicwin"}, {"ambienceloop", {}, "\"Loops\": -1, \"FadeOut\": 200, "},
            {"ambienceoneshot", {}, "\"Delay\": 3000, "}};
        for (const char* name : {"musicbase", "musicplanet", "musicsector", "musictension", "musiccombatlow",
                 "musiccombathigh", "musiccombatend", "musicevent"})
            banks.push_back({name, {}, piece});
        return banks;
    }

    // Returns the first bank in Heard whose name contains "music", up to the next space, or "" if
    // there is none. In "ambienceloop musicbase" the match is at 13 and no space follows; the huge
    // count that results is cut by substr at the end of the text, which gives "musicbase".
    std::string Music() {
        const std::string heard = Heard();
        const size_t at = heard.find("music");
        return at == heard.npos ? "" : heard.substr(at, heard.find(' ', at) - at);
    }
};

bool AttacksAliens() { return true; }

}  // namespace

// All rows share one stage, so whatever a row changes must be undone before the next: the mixer is
// replaced, the music stopped, and muting and the alien function are reset at the end.
TEST(AudioState, EachSituationHasItsMusic) {
    // `View` is what the player sees, `Fights` the number of battles, `Intensity` the strength of the current battle,
    // and `Special` the music of an event's dialog. `Soon` is the music directly after that, `Later` the music after a
    // minute.
    const struct {
        const char* View;
        // An Intensity of -1 means that no intensity is reported at all, which differs from
        // reporting 0.
        int Fights, Intensity;
        const char* Special;
        const char* Soon;
        const char* Later;
    } CASES[] = {{"base", 0, -1, "", "musicbase", "musicbase"}, {"planet", 0, -1, "", "musicplanet", "musicplanet"},
        {"sector", 0, -1, "", "musicsector", "musicsector"}, {"base", 1, -1, "", "musictension", "musictension"},
        {"sector", 2, -1, "", "musictension", "musictension"},
        {"sector", 1, -1, "aliens", "musictension", "musictension"},
        {"space", 1, 0, "", "musictension", "musictension"}, {"space", 1, 1, "", "musiccombatlow", "musiccombatlow"},
        {"alienspace", 1, 2, "aliens", "musiccombathigh", "musiccombathigh"},
        {"space", 1, 3, "", "musiccombatend", "musiccombatend"}, {"base", 0, -1, "event", "musicevent", "musicevent"},
        {"space", 1, 2, "event", "musicevent", "musicevent"}, {"base", 0, -1, "won", "musicwin", "musicbase"},
        {"space", 1, 1, "won", "musicwin", "musiccombatlow"}, {"base", 0, -1, "no ending", "musicbase", "musicbase"},
        {"base", 0, -1, "muted", "", ""}, {"base", 0, -1, "won while muted", "musicbase", "musicbase"},
        {"space", 0, -1, "", "", ""}};

    MusicStage stage;
    for (const auto& row : CASES) {
        const std::string_view special = row.Special, name = row.Soon;
        MusicStage::Begin();
        MusicManager::Inst().StopAll();
        // Gives the music of the previous row time to fade out, or it could be taken for this
        // row's.
        stage.Run(0.3);
        // Begin has replaced the singleton, so Update is registered for the instance that Inst
        // returns now.
        stage.OnFrame.Add<&AudioStateMixer::Update>(&AudioStateMixer::Inst());
        AudioStateMixer& mixer = AudioStateMixer::Inst();
        if (special == "aliens") AudioStateMixer::IsAttackingAliens.SetFunction<&AttacksAliens>();
        mixer.SetCurrentView(row.View);
        // Battles are reported one by one: a row with 2 fights makes this call twice.
        for (int i = 0; i < row.Fights; ++i) mixer.OnPeaceStateChanged(false);
        if (row.Intensity >= 0) mixer.SetSecondaryStateInfo(row.Intensity);
        stage.Run(0.5);
        if (special == "event") mixer.ToggleEventStoreMusic(true);
        if (special == "won") mixer.PlayBattleOutcomeStinger(1);
        if (special == "no ending") mixer.PlayBattleOutcomeStinger(0);
        // Matches both "muted" and "won while muted".
        if (special.ends_with("muted")) stage.Settings->SetMuteMusic(true);
        // The stinger falls into the muted time and mustn't be made up for afterwards, so this row
        // expects "musicbase" at once.
        if (special == "won while muted") {
            mixer.PlayBattleOutcomeStinger(1);
            stage.Run(1);
            stage.Settings->SetMuteMusic(false);
            stage.Run(0.4);
        }
        // The stinger is short and must be caught while it sounds. The other rows wait longer, so
        // that the change from the former music is over.
        stage.Run(special == "won" ? 0.1 : 0.45);
        EXPECT_EQ(stage.Music(), row.Soon) << row.View << " " << row.Fights << " " << special << " " << name;
        stage.Run(10);
        EXPECT_EQ(stage.Music(), row.Later) << row.View << " " << row.Fights << " " << special << ", later";
        stage.Settings->SetMuteMusic(false);
        AudioStateMixer::IsAttackingAliens.Clear();
    }
}

// The checks in peace come after 250, 270 and 340 seconds: music, pause, music again. The battle
// begins at 540 and is checked at 640.
TEST(AudioState, PausesMusicInPeaceButNotInBattle) {
    MusicStage stage;
    AudioStateMixer::Inst().SetCurrentView("base");
    stage.Run(250);
    EXPECT_EQ(stage.Music(), "musicbase");
    stage.Run(20);
    EXPECT_EQ(stage.Music(), "");
    stage.Run(70);
    EXPECT_EQ(stage.Music(), "musicbase");
    stage.Run(200);
    AudioStateMixer::Inst().OnPeaceStateChanged(false);
    stage.Run(100);
    EXPECT_EQ(stage.Music(), "musictension") << "music must not pause during a battle";
}

TEST(AudioState, CountsBattlesAndPlaysAmbientSoundOfTheView) {
    MusicStage stage;
    AudioStateMixer& mixer = AudioStateMixer::Inst();
    mixer.SetCurrentView("base");
    stage.Run(1);
    // Must not push the count below zero. At -1, the battle reported next would only bring it back
    // to 0, and the music would be that of peace.
    mixer.OnPeaceStateChanged(true);  // reports the end of a battle whose beginning wasn't reported
    doors::RootView::OnBaseCombatStateChanged.Raise(true);
    stage.Run(1);
    EXPECT_EQ(stage.Music(), "musictension");
    mixer.OnPeaceStateChanged(false);
    // The battle at the base ends while the other one still runs, so the tension music has to stay
    // until that is over too.
    doors::RootView::OnBaseCombatStateChanged.Raise(false);
    stage.Run(1);
    EXPECT_EQ(stage.Music(), "musictension");
    mixer.OnPeaceStateChanged(true);
    stage.Run(1);
    EXPECT_EQ(stage.Music(), "musicbase");

    // If the views change quickly, their background sound must begin only once. Single sounds must be played each time.
    for (const char* view : {"planet", "base", "sector"}) mixer.SetCurrentView(view);
    stage.Run(0.5);
    const std::string heard = AudioStage::Heard();
    // The first and the last match are the same if the name occurs once, but also if it's missing,
    // so the next check is needed as well.
    EXPECT_EQ(heard.find("ambienceloop"), heard.rfind("ambienceloop")) << heard;
    EXPECT_NE(heard.find("ambienceloop"), std::string::npos);
    int times = 0;
    bool wasHeard = false;
    for (int i = 0; i < 1000; ++i) {
        stage.Frame();
        const bool isHeard = AudioStage::Heard().find("ambienceoneshot") != std::string::npos;
        // Counts beginnings, not frames: a sound that is heard in several frames in a row adds 1.
        times += isHeard && !wasHeard;
        wasHeard = isHeard;
    }
    EXPECT_GE(times, 5);
    stage.Settings->SetMuteSound(true);
    stage.Run(1);
    // Comparing the whole text shows that muting sounds silences both kinds of ambience and leaves
    // the music alone.
    EXPECT_EQ(AudioStage::Heard(), "musicsector");
    stage.Settings->SetMuteSound(false);
    stage.Run(1);
    EXPECT_NE(AudioStage::Heard().find("ambienceloop"), std::string::npos);
}

TEST(AudioState, PlaysWarpSoundsFromStartToEnd) {
    AudioStage stage({{"start"},
        {"ride", {},
            "\"Loops\": -1, \"FadeOut\": 100, \"VolCustomFadeFrom\": 0, \"PitchCustomFadeFrom\": 0.5, \"PitchCustomFadeTo\": 1.5, "},
        {"end", {}, "\"Loops\": -1, "}});
    const auto warps = New<WarpAudioManager>();
    const auto warp = [](const char* id, float progress) {
        return WarpSounds{.Id = id,
            .Position = {7, 0, 0},
            .Progress = progress,
            .Duration = 4,
            .StartBank = "start",
            .WarpBank = "ride",
            .EndBank = "end"};
    };
    warps->PlayDynamicWarpSound(warp("1", 0));
    // The sounds for the start and the ride begin together; the ride doesn't wait for the start to
    // end.
    stage.Frame();
    EXPECT_EQ(AudioStage::Heard(), "start ride");
    warps->CancelWarpSound("1");
    stage.Run(0.5);
    EXPECT_EQ(AudioStage::Heard(), "");  // cancelled, so the sound for the arrival isn't played

    warps->PlayDynamicWarpSound(warp("2", 0.5f));  // begins in the middle of the flight
    EXPECT_EQ(AudioStage::Heard(), "ride");
    // Of 4 seconds, 0.98 are about 0.245, so progress is now 0.745. The pitch goes from 0.5 to 1.5
    // and is then 1.245; the volume rises from 0 and is 0.745.
    stage.Run(0.98);
    EXPECT_NEAR(AudioEngine::Inst().UsedChannels().front()->Pitch(), 1.25f, 0.02f);
    EXPECT_NEAR(AudioEngine::Inst().UsedChannels().front()->Volume(), 0.75f, 0.02f);
    // Half of the flight, 2 seconds, was left. After 0.98 + 1.3 = 2.28 seconds the ship has
    // arrived.
    stage.Run(1.3);
    EXPECT_EQ(AudioStage::Heard(), "end");
    EXPECT_EQ(AudioEngine::Inst().UsedChannels().front()->Position().x, 7);
    // The bank for the arrival is looped, so it's Dispose that has to silence it.
    warps->Dispose();
    stage.Run(0.2);
    EXPECT_EQ(AudioStage::Heard(), "");
}

}  // namespace qd
