#include "Tests/EndToEnd/OtherClient.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Device/Secrets.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <iostream>
#include <unistd.h>

namespace qd {

// The other client reads lines: steps to play, or an empty line for its next frame. It writes `DONE` after playing
// steps, and `WAITS` when it needs the next line.
static constexpr std::string_view DONE = "\n< done\n\f";
static constexpr char WAITS = '\f';

OtherClient::OtherClient(GameRun& game, Whose whose) : mGame(game) {
    const std::string way = testing::TempDir() + "join-" + ToText(getpid());
    std::string problem;
    EXPECT_TRUE(WriteFile(way, game.Server->ClientConfiguration() + "\n" + game.Server->Certificate(), &problem))
        << problem;
    if (whose == Whose::THE_SAME) setenv("GUEST", Secrets::Get("GuestToken").c_str(), 1);
    mProgram = ChildProgram::Start({"env", "JOIN=" + way, "DATE=" + ToText(Clock::UnixMilliseconds() / 1000), "PLAY=-",
        std::filesystem::read_symlink("/proc/self/exe"), "--gtest_filter=Steps.ArePlayed"});
    unsetenv("GUEST");
    if (!mProgram) throw std::runtime_error("there is no other client");
    Hear();
    game.BeforeFrame = [this, others = game.BeforeFrame] {
        if (others) others();
        Tell("");
    };
    EXPECT_TRUE(game.RunUntil([this] { return mSaid.ends_with(DONE); })) << "the other client:\n" << mSaid;
}

void OtherClient::Tell(std::string_view line) {
    mProgram->Write(fmt::format("{}\n", line));
    Hear();
}

void OtherClient::Hear() {
    for (std::string more = mProgram->Read(); !more.empty(); more = mProgram->Read())
        if ((mSaid += more).ends_with(WAITS)) return;
}

std::string OtherClient::Play(std::string_view steps) {
    mSaid.clear();
    Tell(steps);
    mGame.RunUntil([&] { return mSaid.ends_with(DONE); }, 120);
    EXPECT_EQ(mSaid.find("Failure"), std::string::npos) << "the other client:\n" << mSaid;
    EXPECT_TRUE(mSaid.ends_with(DONE)) << "the other client has gone:\n" << mSaid;
    std::string said = mSaid.substr(0, mSaid.size() - std::min(mSaid.size(), DONE.size()));
    std::erase(said, WAITS);
    return said;
}

// ---- Functions for the other client's process ----

static bool WaitFor(std::string& line) {
    std::cout << WAITS << std::flush;
    return !std::getline(std::cin, line).fail();
}

static bool sHasTurn = false;

void OtherClient::Follow(GameRun& game) {
    game.BeforeFrame = [] {
        std::string line;
        if (!std::exchange(sHasTurn, false)) WaitFor(line);
    };
}

void OtherClient::Obey(GameRun& game, const std::function<void(std::string_view steps)>& play) {
    const auto tellDone = [] { std::cout << DONE.substr(0, DONE.size() - 1); };
    tellDone();
    for (std::string line; WaitFor(line);) {
        sHasTurn = line.empty();
        if (sHasTurn) game.RunFrames(1);
        else play(line), tellDone();
    }
}

}  // namespace qd
