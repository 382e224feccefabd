/*
 * Compares VisualOrder with a table of texts, stored as they are read, and the order in which
 * their characters are drawn from left to right.
 */
#include "Platform/Text/Bidi.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Bidi, PutsRightToLeftTextIntoDrawingOrder) {
    // Seen holds the characters in drawing order, so an editor that orders such text itself shows
    // that column turned once more. The isolating characters U+2068 and U+2069 are gone from it.
    const struct {
        const char *Name, *Text, *Seen;
    } ROWS[] = {
        {"nothing to order", "Fleet (12) - 3:45", "Fleet (12) - 3:45"},
        {"a word among others", "Ann, שלום, left", "Ann, םולש, left"},
        {"words of the other kind", "שלום Ann Lee, עולם", "םלוע ,Ann Lee םולש"},
        {"numbers keep their order", "שלום 3:45, 10%", "10% ,3:45 םולש"},
        {"Arabic digits, too", "سنة ٢٠٢٦", "٢٠٢٦ ﺔﻨﺳ"},
        {"brackets are turned", "שלום (hello) עולם", "םלוע (hello) םולש"},
        {"and belong to what they enclose", "שלום (hello) world", "world (hello) םולש"},
        {"an isolated name", "Fleet \u2068שלום\u2069 12:30", "Fleet םולש 12:30"},
        {"the same name, not isolated", "Fleet שלום 12:30", "Fleet 12:30 םולש"},
        {"an isolated name doesn't turn what follows", "\u2068שלום\u2069 attacks!", "םולש attacks!"},
        {"marks are drawn before their letters, as fonts have them", "ש\u05B8ב", "ב\u05B8ש"},
        {"letters join", "كتاب", "ﺏﺎﺘﻛ"},
        {"lam and alef are one", "سلام", "ﻡﻼﺳ"},
        {"Persian", "پیام", "ﻡﺎﯿﭘ"},
        {"nobody can turn the rest of a line", "a\u202Ebc", "a\u202Ebc"},
    };
    for (const auto& row : ROWS) EXPECT_EQ(VisualOrder(row.Text), row.Seen) << row.Name;
    // A name without right-to-left letters comes back without isolating characters around it.
    EXPECT_EQ(BidiIsolated("Ann"), "Ann");
}

}  // namespace qd
