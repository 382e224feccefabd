/*
 * Checks that secrets are stored in a private file, outlive damage to either of two copies, and
 * stay usable in memory when nothing can be saved. Opening the same path again stands for a
 * restart of the program, since it makes the values come from the files.
 */
#include "Platform/Base/Files.h"
#include "Platform/Device/Secrets.h"
#include "Tests/Support/CapturedConsole.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace qd {

TEST(Secrets, AreSavedInAFileThatOnlyThePlayerCanRead) {
    const std::string path = testing::TempDir() + "qd-secrets/secrets.json";
    std::filesystem::remove_all(testing::TempDir() + "qd-secrets");
    Secrets::Open(Secrets::Storage::FILE, path);
    // Setting an empty text takes the secret away, so it reads as empty after the next opening.
    EXPECT_TRUE(Secrets::Set("GuestToken", "tok\"1") && Secrets::Set("gone", "x") && Secrets::Set("gone", ""));
    // The mask leaves only the nine access bits; 0600 lets just the owner read and write.
    EXPECT_EQ(std::filesystem::status(path).permissions() & std::filesystem::perms(0777), std::filesystem::perms(0600));
    Secrets::Open(Secrets::Storage::FILE, path);
    EXPECT_EQ(Secrets::Get("GuestToken"), "tok\"1");
    EXPECT_EQ(Secrets::Get("gone"), "");
    Secrets::Close();
}

TEST(Secrets, SurviveDamageToOneOfTheirTwoFiles) {
    // The process id keeps test runs at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "qd-secrets-" + std::to_string(getpid()),
                      path = folder + "/secrets.json";
    // The last two rows change a letter and leave the file well formed, so the damage can't be
    // noticed by parsing alone.
    const struct {
        const char* Name;
        std::string (*Damage)(std::string text);
    } ROWS[] = {{"cut", [](std::string text) { return text.substr(0, text.size() / 2); }},
        {"zeros", [](std::string text) { return std::string(text.size(), '\0'); }},
        {"empty", [](std::string) { return std::string(); }},
        {"another letter in the secret", [](std::string text) { return text.replace(text.find("tok-1"), 5, "tok-3"); }},
        {"another letter in its name", [](std::string text) { return text.replace(text.find("Guest"), 5, "Quest"); }}};
    for (const auto& row : ROWS)
        for (const std::string& damaged : {path, path + ".copy"}) {
            SCOPED_TRACE(row.Name + (" in " + damaged));
            // Each case begins with two fresh files, so that damage doesn't add up.
            std::filesystem::remove_all(folder);
            Secrets::Open(Secrets::Storage::FILE, path);
            ASSERT_TRUE(Secrets::Set("GuestToken", "tok-1"));
            std::string text;
            // Only one of the two files is damaged, and the other must supply the secret.
            ASSERT_TRUE(ReadFile(damaged, text) && WriteFile(damaged, row.Damage(text)));
            Secrets::Open(Secrets::Storage::FILE, path);
            EXPECT_EQ(Secrets::Get("GuestToken"), "tok-1");
            // A name that exists only through damage must not be accepted.
            EXPECT_EQ(Secrets::Get("QuestToken"), "");
        }
    std::filesystem::remove(path + ".copy");  // removed, since earlier versions didn't write a second file
    // This older form is plain JSON with nothing else beside the secret, and it must still be
    // read.
    ASSERT_TRUE(WriteFile(path, R"({"GuestToken":"tok-4"})"));
    Secrets::Open(Secrets::Storage::FILE, path);
    EXPECT_EQ(Secrets::Get("GuestToken"), "tok-4");
    Secrets::Close();
}

TEST(Secrets, LastUntilTheProgramEndsIfTheyCannotBeSaved) {
    CapturedConsole console;
    // No folder can be created below /proc, so every attempt to save fails.
    Secrets::Open(Secrets::Storage::FILE, "/proc/none/secrets.json");
    EXPECT_FALSE(Secrets::Set("GuestToken", "tok-1"));
    // The second failure must still replace the value in memory, but adds no second warning.
    EXPECT_FALSE(Secrets::Set("GuestToken", "tok-2"));
    EXPECT_EQ(Secrets::Get("GuestToken"), "tok-2");
    const std::string lines = console.Lines();
    EXPECT_NE(lines.find("guest account will be lost"), lines.npos);
    EXPECT_EQ(std::ranges::count(lines, '\n'), 1) << "one warning is enough";
    // The warning must not reveal the secret itself.
    EXPECT_EQ(lines.find("tok-"), lines.npos);
    Secrets::Close();
}

}  // namespace qd
