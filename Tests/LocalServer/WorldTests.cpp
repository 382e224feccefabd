#include "LocalServer/World/World.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace qd {

using server::World;

// Each state of the world has the same number in all bases. After a kill the file holds one of them, and none that is
// older than what had been saved.
TEST(LocalWorld, IsOneOfItsStatesAfterAKillInTheMiddleOfSaving) {
    const std::string folder = testing::TempDir() + "qd-world-" + std::to_string(getpid()),
                      progress = folder + "/players.json";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    const auto amount = [](server::Player& player) -> Value& { return player.Base.Find("Ore")->Values[0].second; };
    const auto written = [&] {
        std::error_code isMissing;
        return std::filesystem::last_write_time(progress, isMissing);
    };
    constexpr size_t PLAYERS = 8;
    Random random(3);
    int last = 0;
    for (int round = 0; round < 12; ++round) {
        const pid_t saver = fork();
        if (saver == 0) {
            World world;
            std::string problem;
            if (!world.Load("LocalServer/World.json", progress, problem)) _exit(1);
            while (world.PlayerCount() < PLAYERS) world.Add("mockid", std::to_string(world.PlayerCount()));
            for (int state = last + 1;; ++state) {
                for (const auto& player : world.Players()) amount(*player) = state, player->IsSaved = false;
                while (!world.Save()) std::this_thread::yield();
            }
        }
        const auto isSaved = [&, before = written()] { return written() != before; };
        for (int i = 0; i < 5000 && !isSaved(); ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        std::this_thread::sleep_for(std::chrono::milliseconds(random.Range(0, 60)));  // then any moment is right
        kill(saver, SIGKILL);
        int status = 0;
        waitpid(saver, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        World world;
        std::string problem;
        ASSERT_TRUE(world.Load("LocalServer/World.json", progress, problem)) << problem;
        ASSERT_FALSE(std::filesystem::exists(progress + ".broken"));
        if (last == 0 && world.PlayerCount() == 0) continue;  // killed before the first file
        ASSERT_EQ(world.PlayerCount(), PLAYERS);
        int state = 0;
        ASSERT_TRUE(amount(*world.Players()[0]).Read(state));
        EXPECT_GE(state, last);
        for (const auto& player : world.Players()) ASSERT_EQ(amount(*player), Value(state));
        last = state;
    }
    EXPECT_GT(last, 3) << "or it has saved hardly anything";
    std::filesystem::remove_all(folder);
}

// What the world can do by now isn't a matter of the player's age.
TEST(LocalWorld, KnowsBasesOfEarlierVersions) {
    const std::string progress = testing::TempDir() + "qd-world-earlier-" + std::to_string(getpid()) + ".json";
    World world;
    std::string problem, text;
    ASSERT_TRUE(world.Load("LocalServer/World.json", progress, problem)) << problem;
    server::Player& player = *world.Add("mockid", "1");
    const server::Properties features = player.Base.Find("GameFeatures")->Values;
    player.Base.Find("GameFeatures")->Values = {{"missions", 1}};
    player.Base.Voyages.push_back({.Fleet = 60, .Map = 101});
    player.Base.Today = {20'000, {{"FLT_01", 2}}};
    player.Base.Hunted = {1, 2, 3};
    while (!world.Save()) std::this_thread::yield();
    world.FinishSaving();
    ASSERT_TRUE(ReadFile(progress, text));
    const std::string cargo = R"("cargo":{})";
    ASSERT_NE(text.find(cargo), text.npos) << text;
    ASSERT_TRUE(WriteFile(progress, text.replace(text.find(cargo), cargo.size(), R"("cargo":"Ore","loaded":30)")));
    ASSERT_TRUE(world.Load("LocalServer/World.json", progress, problem)) << problem;
    ASSERT_EQ(world.PlayerCount(), 1u);
    server::Base& base = world.Players().front()->Base;
    EXPECT_EQ(base.Find("GameFeatures")->Values.size(), features.size());
    EXPECT_TRUE(base.Today.Day == 20'000 && base.Today.Done["FLT_01"] == 2 && base.Hunted.Closes == 3)
        << "or rewards come twice";
    EXPECT_EQ(base.Voyages.front().Cargo, (std::map<std::string, int>{{"Ore", 30}}));
    std::filesystem::remove(progress);
}

TEST(LocalWorld, PutsABrokenFileAsideAndSaysWhatIsWrongWithItsOwn) {
    const std::string folder = testing::TempDir() + "qd-world-broken-" + std::to_string(getpid()),
                      progress = folder + "/players.json";
    std::filesystem::remove_all(folder);
    World world;
    std::string problem;
    for (std::string_view broken : {"", "{\"players\": [", "{\"version\": 2, \"players\": [{\"id\": 1001}]}", "[]"}) {
        ASSERT_TRUE(WriteFile(progress, broken));
        EXPECT_TRUE(world.Load("LocalServer/World.json", progress, problem));
        EXPECT_EQ(world.PlayerCount(), 0u);
        EXPECT_TRUE(std::filesystem::exists(progress + ".broken")) << broken;
        std::filesystem::remove(progress + ".broken");
    }
    ASSERT_TRUE(WriteFile(folder + "/World.json",
        R"({"home": {"at": [1, 2], "size": [3, 4], "look": ""}, "powerDistance": 2, "types": {}, "objects": [{"id": 1, "type": "A", "props": {"x": ["q", 1]}}]})"));
    EXPECT_FALSE(world.Load(folder + "/World.json", "", problem));
    EXPECT_NE(problem.find("no such kind of value: [\"q\",1]"), problem.npos) << problem;
    std::filesystem::remove_all(folder);
}

}  // namespace qd
