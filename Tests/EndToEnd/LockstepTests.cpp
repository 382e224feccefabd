#include "Platform/Device/ChildProgram.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// A random game takes the same course each time, however busy the machine is: its faults can be looked at again.
TEST(Lockstep, PlaysTheSameAgain) {
    const auto begin = [] {
        return ChildProgram::Start({"env", "-u", "THREADS", "NEW=1", "PLAY=lessons; monkey-led 4 1; sounds",
            std::filesystem::read_symlink("/proc/self/exe"), "--gtest_filter=Steps.ArePlayed", "--gtest_brief=1"});
    };
    const auto all = [](ChildProgram& game) {
        std::string said;
        for (std::string more = game.Read(); !more.empty(); more = game.Read()) said += more;
        return said.substr(0, said.rfind("[=="));  // how long it took
    };
    const auto one = begin(), other = begin();
    ASSERT_TRUE(one && other);
    const std::string first = all(*one);
    EXPECT_GT(std::ranges::count(first, '\n'), 100);
    EXPECT_EQ(all(*other), first);
}

}  // namespace qd
