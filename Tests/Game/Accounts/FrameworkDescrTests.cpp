#include "Game/Accounts/FrameworkDescr.h"
#include "Lib/Core/Utils/JSONUtils.h"
#include <gtest/gtest.h>

namespace qd {

TEST(FrameworkDescr, FindsReleaseNotesByLanguage) {
    FrameworkReleaseNotesDescr notes;
    ASSERT_TRUE(JSONUtils::Deserialise(
        R"({"error":0,"releaseNotes":{"template":"news","localisation":[{"lang":""},{"lang":"de","body":"Neu"}]}})",
        notes, "a test"));
    EXPECT_EQ(notes.releaseNotes.Template, "news");
    const auto* german = notes.GetLocalisedReleaseNotes("de");
    ASSERT_TRUE(german);
    EXPECT_EQ(german->body, "Neu");
    for (const char* other : {"DE", "en", ""}) EXPECT_FALSE(notes.GetLocalisedReleaseNotes(other)) << other;
}

}  // namespace qd
