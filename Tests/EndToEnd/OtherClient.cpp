#include "Tests/EndToEnd/OtherClient.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include <filesystem>
#include <future>
#include <gtest/gtest.h>
#include <unistd.h>

namespace qd {

static constexpr std::string_view DONE = "\n< done\n";  // what `Steps.ArePlayed` says after each line

OtherClient::OtherClient(GameRun& game) : mGame(game) {
    const std::string way = testing::TempDir() + "join-" + ToText(getpid());
    std::string problem;
    EXPECT_TRUE(WriteFile(way, game.Server->ClientConfiguration() + "\n" + game.Server->Certificate(), &problem))
        << problem;
    mProgram = ChildProgram::Start({"env", "JOIN=" + way, "DATE=" + ToText(Clock::UnixMilliseconds() / 1000), "PLAY=-",
        std::filesystem::read_symlink("/proc/self/exe"), "--gtest_filter=Steps.ArePlayed"});
    if (!mProgram) throw std::runtime_error("there is no other client");
    Play("wait 0");
}

std::string OtherClient::Play(std::string_view steps) {
    mProgram->Write(std::string(steps) + "\n");
    auto answer = std::async(std::launch::async, [this] { return Hear(); });
    const auto hasCome = [&] { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; };
    if (!mGame.RunUntil(hasCome, 120)) mProgram->Stop();
    std::string said = answer.get();
    EXPECT_EQ(said.find("Failure"), std::string::npos) << "the other client:\n" << said;
    EXPECT_TRUE(said.ends_with(DONE)) << "the other client has gone:\n" << said;
    return said.substr(0, said.size() - std::min(said.size(), DONE.size()));
}

std::string OtherClient::Hear() {
    std::string said;
    while (!said.ends_with(DONE)) {
        const std::string more = mProgram->Read();
        if (more.empty()) break;
        said += more;
    }
    return said;
}

}  // namespace qd
