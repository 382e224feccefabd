#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/Button.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/EndToEnd/Steps/MonkeyPlayer.h"
#include <gtest/gtest.h>
#include <iostream>
#include <unistd.h>

namespace qd {
namespace {

// How a game can begin, and what can go wrong during it. The texts are steps of `./play`; `./play --help` lists them.
constexpr struct Beginning {
    GameRun::Who Who;
    std::string_view Steps;
} BEGINNINGS[] = {
    {GameRun::Who::BEGINNER, "lessons"},
    {GameRun::Who::BEGINNER, "mission MIS_CON_DEF_05; lessons"},
    {GameRun::Who::BEGINNER, "mission MIS_NAV_BAT_04; lessons"},
    {GameRun::Who::VETERAN, "bridge 2"},
    {GameRun::Who::VETERAN, "bridge 3; siege"},
    {GameRun::Who::VETERAN, "bridge 3; war 1800 200; neighbours"},
    {GameRun::Who::VETERAN, "bridge 4; event-day 2; letters 9; reload"},
    {GameRun::Who::VETERAN, "bridge 5; lead-alliance; reload"},
    {GameRun::Who::VETERAN, "bridge 6; hunt 900; fast-fleets"},
};

constexpr struct Mishap {
    std::string_view Begin;
    double Seconds = 0;  // how long it lasts
    std::string_view End = {};
} MISHAPS[] = {
    {"cut"},
    {"restart"},
    {"sleep 3600"},
    {"latency 26", 0.2, "latency"},  // for thirteen seconds, the client receives nothing
    {"latency 11", 60, "latency"},   // the client reports that there is no answer just before the answer comes
    {"echo on", 60, "echo off"},
    {"disk full", 40, "disk free"},
};

constexpr std::pair<int, int> SIZES[] = {{1024, 768}, {1280, 800}, {1366, 768}, {1600, 900}, {1920, 1080}};

template <class Row, size_t COUNT> const Row& OneOf(Random& random, const Row (&rows)[COUNT]) {
    return rows[random.Range(0, static_cast<int>(COUNT))];
}

// Plays a random game of eight minutes. Its number decides how experienced and how fast the player is, how large the
// window is, how slow the servers are, and what goes wrong. That always happens shortly after a tap.
class MonkeyGame : public ZelObject {
public:
    explicit MonkeyGame(int number) : mNumber(number) {
        constexpr double FARTHEST = 3;
        constexpr float FIRST_MISHAP = 0.05f, LAST_MISHAP = 0.8f;
        constexpr int MOST_MISHAPS = 3;
        mLatency = std::max(0.f, mRandom.Range(-0.3f, 1.f)) * mRandom.Range(0.1f, 1.f) * FARTHEST;
        for (int count = mRandom.Range(0, MOST_MISHAPS + 1); count > 0; --count)
            mMishaps.emplace(mRandom.Range(FIRST_MISHAP, LAST_MISHAP) * MINUTES * 60, &OneOf(mRandom, MISHAPS));
    }

    std::string Text() const {
        std::string text = fmt::format(
            "{}x{}, latency {:.2f} s: {}", mSize.first, mSize.second, mLatency, mBegin.Steps);
        for (const auto& [due, mishap] : mMishaps)
            text += fmt::format("; {}:{:02} {}", static_cast<int>(due) / 60, static_cast<int>(due) % 60, mishap->Begin);
        return text;
    }

    // Returns the faults, one on each line.
    std::string Play() {
        mGame.emplace([&](server::ServerOptions& options, server::World&) { options.Latency = mLatency; },
            server::LocalServer::Settings{.Folder = testing::TempDir() + "monkey"}, mBegin.Who);
        Screen::SetSize(mSize.first, mSize.second);
        mSteps.emplace(*mGame);
        mSteps->Play(mBegin.Steps);
        mPlayer = New<MonkeyPlayer>(*mGame, mNumber);
        mPlayer->IsFast = mBegin.Who == GameRun::Who::VETERAN;
        mPlayer->PauseFactor = mRandom.Range(0.5f, 2.f);
        mPlayer->IsTelling = std::getenv("MONKEY") != nullptr;
        Button::OnAnyClicked.Add<&MonkeyGame::ResponseOnClick>(this);
        mGame->BeforeFrame = [this] { RunMishaps(); };
        // minute by minute, since the clock may jump
        for (int minute = 0; minute < MINUTES; ++minute) mPlayer->Play(1);
        mGame->BeforeFrame = nullptr;
        // a mishap only begins at a pause between taps, so the last one may still be going on
        if (mUnderWay) EndMishap();
        return mPlayer->MisdirectedPresses() + mPlayer->BadPopups() + mPlayer->Unreadable() + mPlayer->FaultsFound()
            + CheckAtEnd();
    }
private:
    void ResponseOnClick(SceneObject*) {
        mClickedAt = mPlayed;
        if (!doors::RootView::Base()) AllowConnecting(0);  // the player has pressed "Connect again"
    }

    void AllowConnecting(double more) {
        constexpr double ANSWERS = 6;  // number of answers that a new connection needs until the base is shown again
        mPlayer->AllowDelay(more + ANSWERS * mLatency);
    }

    void RunMishaps() {
        mPlayed += GameRun::FRAME * mGame->Speed;
        if (mUnderWay && mPlayed >= mEndsAt) return EndMishap();
        if (mUnderWay || mMishaps.empty() || mMishaps.begin()->first > mClickedAt || mClickedAt + mDelay > mPlayed)
            return;
        const Mishap& mishap = *mMishaps.begin()->second;
        mMishaps.erase(mMishaps.begin());
        mDelay = mRandom.Range(0.f, static_cast<float>(mLatency) + 0.1f);
        if (mishap.Seconds > 0) mUnderWay = &mishap, mEndsAt = mPlayed + mishap.Seconds;
        mSteps->Play(mishap.Begin);
        AllowConnecting(mishap.Seconds);
    }

    void EndMishap() {
        mPlayer->AllowDelay(0);
        const std::string end(std::exchange(mUnderWay, nullptr)->End);
        mSteps->Play(end == "latency" ? fmt::format("latency {}", mLatency) : end);
    }

    // Waits for all answers. Then checks that the game is running, and that it shows what the server knows.
    std::string CheckAtEnd() {
        const auto settle = [&] { mGame->Wait(2 * mLatency + 5); };
        settle();
        if (mGame->Look() != "live") mPlayer->Play(1), settle();  // a mishap may have happened at the very end
        if (mGame->Look() != "live" && !doors::RootView::Base()) return "the game isn't back: " + mGame->Look() + "\n";
        if (!ComparePurses().empty()) settle();  // the player's money may have changed at this moment
        return ComparePurses();
    }

    std::string ComparePurses() {
        std::string differences;
        mGame->Server->Change([&](server::ServerOptions&, server::World& world) {
            for (const server::BaseObject& object : world.Players().front()->Base.Objects) {
                const std::string path = "instances.base." + object.Type + ".cur";
                const int has = server::NumberIn(object.Values, "cur"),
                          shown = Context::Root().GetValueOrElse(path, has);
                if (shown != has) differences += fmt::format("{} {} are shown as {}\n", has, object.Type, shown);
            }
        });
        return differences;
    }

    static constexpr int MINUTES = 8;
    const int mNumber;
    Random mRandom{static_cast<uint64_t>(mNumber)};
    const Beginning& mBegin = OneOf(mRandom, BEGINNINGS);
    const std::pair<int, int>& mSize = OneOf(mRandom, SIZES);
    double mLatency = 0;
    std::multimap<double, const Mishap*> mMishaps;  // by the time when they begin
    std::optional<GameRun> mGame;
    std::optional<PlayedSteps> mSteps;
    Ref<MonkeyPlayer> mPlayer;
    const Mishap* mUnderWay = nullptr;
    double mPlayed = 0, mClickedAt = 0, mDelay = 0, mEndsAt = 0;  // in seconds of the game
};

class MonkeyGames : public testing::TestWithParam<int> {};

// `./play --monkey 1000` plays a thousand games.
TEST_P(MonkeyGames, FindNoFaults) {
    const auto game = New<MonkeyGame>(GetParam());
    const std::string text = game->Text();
    std::cout << text << std::endl;
    if (const std::string met = game->Play(); !met.empty()) ADD_FAILURE() << text << "\n" << met;
}

std::vector<int> Numbers() {
    if (const char* one = std::getenv("MONKEY")) return {std::atoi(one)};
    return {1, 2, 3, 4, 5, 6};
}

INSTANTIATE_TEST_SUITE_P(All, MonkeyGames, testing::ValuesIn(Numbers()), testing::PrintToStringParamName());

}  // namespace
}  // namespace qd
