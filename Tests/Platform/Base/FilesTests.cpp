#include "Platform/Base/FileLock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MonotonicDate.h"
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

namespace qd {

// In a container, a program may always have the same process ID. So a file that a killed program has left has the same
// name as the next temporary file.
TEST(Files, CanBeWrittenDespiteTemporaryFilesOfAKilledProgram) {
    const std::string folder = testing::TempDir() + "qd-files-" + std::to_string(getpid()), path = folder + "/file";
    for (int i = 0; i < 50; ++i) {
        std::string problem;
        ASSERT_TRUE(
            WriteFile(path + "." + std::to_string(getpid()) + "." + std::to_string(i * 2) + ".new", "", &problem));
    }
    std::string problem, text;
    EXPECT_TRUE(WriteFile(path, "new", &problem)) << problem;
    EXPECT_TRUE(ReadFile(path, text) && text == "new");
}

TEST(Files, LocksAreHeldByOneProgramUntilItEnds) {
    const std::string path = testing::TempDir() + "qd-lock-" + std::to_string(getpid()) + "/lock";
    std::string problem;
    const auto holds = [&](int& holder) { return FileLock::Take(path, 0, problem, &holder) != nullptr; };
    int ready[2];
    ASSERT_EQ(pipe(ready), 0);
    const pid_t other = fork();
    if (other == 0) {
        const auto lock = FileLock::Take(path, 0, problem);
        (void)!write(ready[1], lock ? "y" : "n", 1);
        pause();
    }
    char has = 0;
    ASSERT_EQ(read(ready[0], &has, 1), 1);
    ASSERT_EQ(has, 'y');
    int holder = 0;
    EXPECT_FALSE(holds(holder));
    EXPECT_EQ(holder, other);
    EXPECT_NE(problem.find("another program uses it"), problem.npos) << problem;
    kill(other, SIGKILL);
    waitpid(other, nullptr, 0);
    EXPECT_TRUE(holds(holder));
    EXPECT_FALSE(FileLock::Take("/proc/none/lock", 0, problem, &holder));
    EXPECT_EQ(holder, 0);
}

// All numbers are hours. For each time on the device's clock, the test checks the game's date.
TEST(MonotonicDate, NeverGoesBackAndNeverStops) {
    constexpr int64_t HOUR = 3'600'000, MONTH = 720, YEARS = 500'000;
    const struct {
        const char* Name;
        std::vector<int64_t> Device, Dates;
    } ROWS[] = {{"a clock that is right", {1, 2, 50}, {1, 2, 50}},
        {"a month ahead", {1, MONTH + 1, 2, 3, 5}, {1, MONTH + 1, MONTH + 2, MONTH + 3, MONTH + 5}},
        {"a month and some hours: the evening is one again after a night", {20, MONTH + 24, 21, 22, 31},
            {20, MONTH + 24, MONTH + 24, MONTH + 25, MONTH + 31}},
        {"a month less some hours: it is one at once", {20, MONTH + 16, 21, 22},
            {20, MONTH + 16, MONTH + 21, MONTH + 22}},
        {"five hours ahead for an evening", {20, 26, 21, 23, 31}, {20, 26, 26, 28, 31}},
        {"forth and back again: a week, not the same month", {1, MONTH, 1, MONTH, 1},
            {1, MONTH, MONTH + 1, MONTH + 168, MONTH + 169}},
        {"one that begins anew without power", {YEARS, 8, 10, YEARS + 9}, {YEARS, YEARS, YEARS + 2, YEARS + 9}},
        {"and is then set a little too early", {YEARS, 8, YEARS - 24}, {YEARS, YEARS, YEARS + 168}}};
    for (const auto& row : ROWS) {
        MonotonicDate::Moment last;
        for (size_t i = 0; i < row.Device.size(); ++i) {
            last = {row.Device[i] * HOUR, MonotonicDate::After(last, row.Device[i] * HOUR)};
            EXPECT_EQ(last.Date / HOUR, row.Dates[i]) << row.Name << ", step " << i;
        }
    }
}

}  // namespace qd
