#include "Platform/Base/FileLock.h"
#include "Platform/Device/Paths.h"
#include <array>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace qd {

// Runs the client. Returns its output and then its exit code.
static std::string RunClient(const std::string& arguments) {
    std::string text;
    FILE* pipe = popen((Paths::Program() + "/client " + arguments + " 2>&1").c_str(), "r");
    std::array<char, 256> part;
    while (std::fgets(part.data(), part.size(), pipe)) text += part.data();
    return text + std::to_string(WEXITSTATUS(pclose(pipe)));
}

TEST(Client, ExplainsWrongFlagsInOneSentence) {
    EXPECT_EQ(RunClient("--heedless"), "There is no flag \"--heedless\"; --help shows them all.\n2");
    EXPECT_EQ(RunClient("--size 800"), "\"800\" is no value for --size WIDTHxHEIGHT.\n2");
    EXPECT_EQ(RunClient("--frames"), "--frames needs a value: --frames NUMBER.\n2");
    EXPECT_EQ(RunClient("--frames -3"), "\"-3\" is no value for --frames NUMBER.\n2");
}

TEST(Client, StopsTheLocalServerWhenItEnds) {
    // `RunClient` waits until all writers of the pipe have ended, so it would hang if the server went on running.
    const std::string said = RunClient("--headless --local --frames 1");
    EXPECT_TRUE(said.ends_with("\n0")) << said;
    EXPECT_EQ(RunClient("--local +billing=perhaps"), "\"perhaps\" is no value for +billing.\n2");
    const std::string event = RunClient("--headless --local --frames 1 '+gateway.event=foo 5' +gatway.day=3");
    EXPECT_NE(event.find("There is no option +gatway.day"), event.npos) << event;
    EXPECT_NE(event.find("can't start. A day is written \"8 20.5\", an event \"war 30\", minutes \"30\""), event.npos)
        << event;
}

TEST(Client, RefusesASettingsFolderInUse) {
    const std::string folder = testing::TempDir() + "qd-client-" + std::to_string(getpid());
    std::string problem;
    const auto first = FileLock::Take(folder + "/lock", 0, problem);
    EXPECT_EQ(
        RunClient("--headless --settings-dir " + folder), "The game is running already, with the same settings.\n1");
}

TEST(Client, HidesItsFilesFromOtherUsers) {
    const std::string folder = testing::TempDir() + "qd-private-" + std::to_string(getpid());
    RunClient("--headless --local --frames 1 --settings-dir " + folder);
    int files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        constexpr auto OTHERS = std::filesystem::perms::group_all | std::filesystem::perms::others_all;
        EXPECT_EQ(entry.status().permissions() & OTHERS, std::filesystem::perms::none) << entry.path();
        ++files;
    }
    EXPECT_GT(files, 0);
}

TEST(Client, ReportsAMissingGraphicsDriver) {
    setenv("__EGL_VENDOR_LIBRARY_DIRS", "/nowhere", 1);  // as on a system without a graphics driver
    const std::string said = RunClient("--headless --frames 1");
    unsetenv("__EGL_VENDOR_LIBRARY_DIRS");
    EXPECT_TRUE(said.starts_with("Nothing can be drawn: ") && said.ends_with(".\n1")) << said;
}

}  // namespace qd
