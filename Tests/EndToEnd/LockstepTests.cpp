#include "Platform/Device/ChildProgram.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// With the same number, a random game must be the same each time, even on a busy machine. Only then can its faults be
// found again.
TEST(Lockstep, RandomGameWithTheSameNumberRepeatsExactly) {
    const auto begin = [] {
        return ChildProgram::Start({"env", "-u", "THREADS", "NEW=1", "PLAY=lessons; monkey-led 4 1; sounds",
            std::filesystem::read_symlink("/proc/self/exe"), "--gtest_filter=Steps.ArePlayed", "--gtest_brief=1"});
    };
    const auto all = [](ChildProgram& game) {
        std::string said;
        for (std::string more = game.Read(); !more.empty(); more = game.Read()) said += more;
        return said.substr(0, said.rfind("[=="));  // without the last lines, which say how long the test took
    };
    const auto one = begin(), other = begin();
    ASSERT_TRUE(one && other);
    const std::string first = all(*one);
    EXPECT_GT(std::ranges::count(first, '\n'), 100);
    EXPECT_EQ(all(*other), first);
}

}  // namespace qd
