#include "Tests/EndToEnd/PlayedSteps.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Tests/EndToEnd/OtherServer.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <iostream>
#include <map>
#include <poll.h>
#include <unistd.h>

namespace qd {

// Records each sound that begins.
struct Ear : ZelObject {
    void Listen() {
        std::map<const SoundObject*, int> now;
        if (AudioEngine::Inst().IsInited())
            for (const SoundObject* sound : AudioEngine::Inst().UsedChannels()) {
                if (!sound->Request()) continue;
                now[sound] = sound->PlayNumber();
                if (const auto old = mPlaying.find(sound); old == mPlaying.end() || old->second != sound->PlayNumber())
                    Heard += fmt::format("{:.2f} {}\n", Clock::Seconds(), sound->Request()->BankName);
            }
        mPlaying = std::move(now);
    }

    std::string Heard;
private:
    std::map<const SoundObject*, int> mPlaying;
};

static const StepTable* const STEP_TABLES[] = {&INPUT_STEPS, &LOOK_STEPS, &TIME_STEPS, &BASE_STEPS, &EVENT_STEPS,
    &MAP_STEPS, &BATTLE_STEPS, &SOCIAL_STEPS, &SERVER_STEPS, &PRESS_STEPS};

// Returns the help for all steps, or for the step of this name.
static std::string ListSteps(std::string_view name = {}) {
    std::string all;
    for (const StepTable* table : STEP_TABLES) {
        if (name.empty()) all += fmt::format("\n{}:\n", table->Title);
        for (const PlayedStep& step : table->Steps)
            if (name.empty() || Split(step.Form, ' ')[0] == name)
                all += fmt::format("  {:27}{}\n", step.Form, step.Does);
    }
    return all;
}

static const PlayedStep* FindStep(std::string_view text) {
    const auto words = Split(text, ' ');
    for (const StepTable* table : STEP_TABLES)
        for (const PlayedStep& step : table->Steps)
            if (const auto form = Split(step.Form, ' ');
                form[0] == words[0] && (form.back().ends_with("…") || form.size() == words.size()))
                return &step;
    return nullptr;
}

PlayedSteps::PlayedSteps(GameRun& game) : mGame(game), mEar(New<Ear>()) {
    game.Scene->During(FramePhase::FRAME_END).Add<&Ear::Listen>(mEar.Get());
    Play("live");
}

PlayedSteps::~PlayedSteps() = default;

OtherClient& PlayedSteps::Friend() {
    if (!mFriend) mFriend = std::make_unique<OtherClient>(mGame);
    return *mFriend;
}

OtherClient& PlayedSteps::Twin() {
    if (!mTwin) mTwin = std::make_unique<OtherClient>(mGame, OtherClient::Whose::THE_SAME);
    return *mTwin;
}

std::string PlayedSteps::TakeHeard() { return std::exchange(mEar->Heard, {}); }

static int CountFailures() {
    const testing::TestResult& result = *testing::UnitTest::GetInstance()->current_test_info()->result();
    int count = 0;
    for (int i = 0; i < result.total_part_count(); ++i) count += result.GetTestPartResult(i).fatally_failed();
    return count;
}

// Splits a text into steps at each ";". Inside of a server's message, ";;" stands for ";".
static std::vector<std::string> StepsOf(std::string_view text) {
    std::vector<std::string> steps(1);
    for (size_t i = 0; i < text.size(); ++i)
        if (text[i] != ';') steps.back() += text[i];
        else if (text.substr(i + 1).starts_with(';')) steps.back() += text[i++];
        else steps.emplace_back();
    return steps;
}

// If a step fails, the rest of `steps` isn't played. The next call works as usual.
void PlayedSteps::Play(std::string_view steps) {
    const int before = CountFailures();
    for (const std::string& step : StepsOf(steps))
        if (CountFailures() == before) PlayOne(step);
}

// Whether a step brings no text to the screen, such as "wait 1" or "twin wait 1".
static bool IsQuiet(std::string_view step) {
    static constexpr std::string_view QUIET[] = {"battle", "lacks", "latency", "live", "on", "picture", "print-chat",
        "reads", "same-chat", "still", "texts", "unanswered", "wait"};
    for (const std::string_view client : {"other ", "twin "})
        if (step.starts_with(client)) step.remove_prefix(client.size());
    return std::ranges::find(QUIET, step.substr(0, step.find(' '))) != std::end(QUIET);
}

void PlayedSteps::PlayOne(std::string_view text) {
    text = Trimmed(text);
    if (text.empty()) return;
    const std::string_view name = text.substr(0, text.find(' '));
    const PlayedStep* step = FindStep(text);
    if (!step)
        FAIL() << "\"" << text << "\" is no step. There are:\n"
               << (ListSteps(name).empty() ? ListSteps() : ListSteps(name));
    std::cout << "> " << text << std::endl;
    if (!IsQuiet(text)) TextsBefore = GameRun::Texts();
    mGame.TakePace();
    step->Run(*this, text.substr(std::min(text.size(), name.size() + 1)));
    const char* look = std::getenv("LOOK");
    if ((look && *look == 'w') || name == "frame-times" || name == "go" || name == "battle")
        if (const GameRun::Pace pace = mGame.TakePace(); pace.Frames) std::cout << pace.Text() << std::endl;
}

TEST_P(OtherServer, IsUnderstood) {
    GameRun game;
    PlayedSteps(game).Play(GetParam().Steps);
}

// Runs the steps for `./play`, which passes its options as the environment variables SIZE, LOOK and NEW.
TEST(Steps, ArePlayed) {
    const char* steps = std::getenv("PLAY");
    if (!steps) GTEST_SKIP() << "the environment variable PLAY isn't set";
    if (std::string_view(steps) == "help") return (void)(std::cout << ListSteps());
    // Recordings and the steps for a full disk need a folder. Steps that are read line by line may contain any of
    // these.
    const std::string_view text(steps);
    const bool needsFolder = text == "-"
        || std::ranges::any_of(std::initializer_list<std::string_view>{"gallery", "replay", "disk", "restart"},
            [&](std::string_view what) { return text.find(what) != text.npos; });
    const std::string folder = needsFolder ? testing::TempDir() + "played-" + ToText(getpid()) : "";
    GameRun game({}, {.BattleGallery = "LocalServer/BattleGallery.json", .Folder = folder},
        std::getenv("NEW") ? GameRun::Who::BEGINNER : GameRun::Who::VETERAN);
    const bool isLed = std::getenv("JOIN");
    if (isLed) OtherClient::Follow(game);
    PlayedSteps player(game);
    if (isLed) return OtherClient::Obey(game, [&](std::string_view line) { player.Play(line); });
    if (std::string_view(steps) != "-") return player.Play(steps);
    // otherwise, `poll` wouldn't notice lines that were already read into the buffer
    std::setvbuf(stdin, nullptr, _IONBF, 0);
    pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
    constexpr int FRAME = static_cast<int>(GameRun::FRAME * 1000);  // milliseconds; the game runs at its normal speed
    for (std::string line;
        game.RunUntil([&] { return poll(&input, 1, FRAME) > 0; }, 3600) && std::getline(std::cin, line);) {
        player.Play(line);
        std::cout << "\n< done" << std::endl;
    }
}

}  // namespace qd
