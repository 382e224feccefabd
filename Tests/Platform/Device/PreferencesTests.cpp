/*
 * Saves preferences, opens them again to prove that they come from the file, and then damages the
 * file to see that opening still works.
 */
#include "Platform/Base/Files.h"
#include "Platform/Device/Preferences.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

TEST(Preferences, AreSavedAndSurviveABrokenFile) {
    const std::string folder = testing::TempDir() + "qd-preferences", path = folder + "/preferences.json";
    std::filesystem::remove_all(folder);
    Preferences::Open(path);
    Preferences::SetInt("LastKnownUserId", 1234);
    Preferences::SetText("game.locale", "tr_TR");
    Preferences::SetText("ref", "utm_source=\"x\"\n\xff");  // text from outside, which isn't even valid UTF-8
    Preferences::Remove("ref");
    // Saving must succeed even though this text isn't valid UTF-8.
    Preferences::SetText("ref", "a\xff");
    EXPECT_TRUE(Preferences::Save());

    Preferences::Open(path);
    EXPECT_EQ(Preferences::GetInt("LastKnownUserId"), 1234);
    // A value of another type counts as missing, so the number gives the fallback.
    EXPECT_EQ(Preferences::GetText("LastKnownUserId", "none"), "none");
    EXPECT_EQ(Preferences::GetText("game.locale"), "tr_TR");
    EXPECT_TRUE(Preferences::Has("ref"));
    EXPECT_FALSE(Preferences::Has("AuthType"));

    std::string broken = "{\"LastKnownUserId\": 12", kept;
    ASSERT_TRUE(WriteFile(path, broken));
    // The cut file yields no preferences, not even the partly written number, but its content is
    // kept beside it under another name.
    Preferences::Open(path);
    EXPECT_FALSE(Preferences::Has("LastKnownUserId"));
    EXPECT_TRUE(ReadFile(path + ".broken", kept));
    EXPECT_EQ(kept, broken);
    Preferences::Close();
}

}  // namespace qd
