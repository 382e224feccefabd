#include "LocalServer/World.h"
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

TEST(LocalWorld, IsWholeAfterAKillInTheMiddleOfSaving) {
    const std::string folder = testing::TempDir() + "qd-world", progress = folder + "/players.json";
    std::filesystem::remove_all(folder);
    Random random(3);
    size_t players = 0;
    for (int round = 0; round < 12; ++round) {
        const pid_t saver = fork();
        if (saver == 0) {
            World world;
            std::string problem;
            if (!world.Load("LocalServer/World.json", progress, problem)) _exit(1);
            for (int i = 0;; ++i) {
                world.Add("mockid", std::to_string(round) + "." + std::to_string(i));
                world.Save();
            }
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(random.Range(5, 60)));     // any moment is right
        kill(saver, SIGKILL);
        int status = 0;
        waitpid(saver, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));

        World world;
        std::string problem;
        ASSERT_TRUE(world.Load("LocalServer/World.json", progress, problem)) << problem;
        ASSERT_FALSE(std::filesystem::exists(progress + ".broken"));
        EXPECT_GE(world.PlayerCount(), players);
        players = world.PlayerCount();
    }
    std::filesystem::remove_all(folder);
}

TEST(LocalWorld, PutsABrokenFileAsideAndSaysWhatIsWrongWithItsOwn) {
    const std::string folder = testing::TempDir() + "qd-world-broken", progress = folder + "/players.json";
    std::filesystem::remove_all(folder);
    World world;
    std::string problem;
    for (std::string_view broken : {"", "{\"players\": [", "{\"players\": [{\"id\": 1001}]}", "[]"}) {
        ASSERT_TRUE(WriteFile(progress, broken));
        EXPECT_TRUE(world.Load("LocalServer/World.json", progress, problem));
        EXPECT_EQ(world.PlayerCount(), 0u);
        EXPECT_TRUE(std::filesystem::exists(progress + ".broken")) << broken;
        std::filesystem::remove(progress + ".broken");
    }
    ASSERT_TRUE(WriteFile(folder + "/World.json", R"({"home": {"at": [1, 2], "size": [3, 4], "look": ""}, "powerDistance": 2, "types": {}, "objects": [{"id": 1, "type": "A", "props": {"x": ["q", 1]}}]})"));
    EXPECT_FALSE(world.Load(folder + "/World.json", "", problem));
    EXPECT_NE(problem.find("no such kind of value: [\"q\",1]"), problem.npos) << problem;
    std::filesystem::remove_all(folder);
}

}  // namespace qd
