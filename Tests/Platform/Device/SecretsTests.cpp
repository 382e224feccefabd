#include "Platform/Device/Secrets.h"
#include "Tests/Support/CapturedConsole.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

TEST(Secrets, StayInAFileThatOnlyThePlayerCanRead) {
    const std::string path = testing::TempDir() + "qd-secrets/secrets.json";
    std::filesystem::remove_all(testing::TempDir() + "qd-secrets");
    Secrets::Open(Secrets::Keeper::FILE, path);
    EXPECT_TRUE(Secrets::Set("GuestToken", "tok\"1") && Secrets::Set("gone", "x") && Secrets::Set("gone", ""));
    EXPECT_EQ(std::filesystem::status(path).permissions() & std::filesystem::perms(0777), std::filesystem::perms(0600));
    Secrets::Open(Secrets::Keeper::FILE, path);
    EXPECT_EQ(Secrets::Get("GuestToken"), "tok\"1");
    EXPECT_EQ(Secrets::Get("gone"), "");
    Secrets::Close();
}

TEST(Secrets, LastForTheRunWhereNobodyKeepsThem) {
    CapturedConsole console;
    Secrets::Open(Secrets::Keeper::FILE, "/proc/none/secrets.json");
    EXPECT_FALSE(Secrets::Set("GuestToken", "tok-1"));
    EXPECT_FALSE(Secrets::Set("GuestToken", "tok-2"));
    EXPECT_EQ(Secrets::Get("GuestToken"), "tok-2");
    const std::string lines = console.Lines();
    EXPECT_NE(lines.find("guest account will be lost"), lines.npos);
    EXPECT_EQ(std::ranges::count(lines, '\n'), 1) << "one warning is enough";
    EXPECT_EQ(lines.find("tok-"), lines.npos);
    Secrets::Close();
}

}  // namespace qd
