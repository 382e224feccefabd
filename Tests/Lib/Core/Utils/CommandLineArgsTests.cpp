/*
 * Checks how arguments become options: names ignore case, a later value replaces an earlier one,
 * and each Init discards the options of the one before.
 */
#include "Lib/Core/Utils/CommandLineArgs.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

TEST(CommandLineArgsTest, ReadsOptionsThatBeginWithPlus) {
    CapturedLog log;
    CommandLineArgs& options = CommandLineArgs::Inst();
    const char* const args[] = {"--headless", "+a", "+B=1", "+b=Two", "+c=1=2", "d=3", "+UserId=42", "+"};
    options.Init(args);
    EXPECT_EQ(options.GetOption("A", std::string("none")), "");
    EXPECT_EQ(options.GetOption("b", std::string()), "Two");
    // "Two" is no number, so the default is returned and the failure logged.
    EXPECT_EQ(options.GetOption("b", 7), 7);
    EXPECT_NE(log.Lines().find("Failed to convert command line opt b"), std::string::npos);
    EXPECT_FALSE(options.HasOption("c"));
    EXPECT_FALSE(options.HasOption("d"));
    EXPECT_EQ(options.GetOption("mockid", 0), 42);
    EXPECT_TRUE(options.HasOption("USERID"));
    // The instance is shared, so this also leaves no options to later tests.
    options.Init({});
    EXPECT_FALSE(options.HasOption("a"));
}

}  // namespace qd
