/*
 * Checks searching, replacing and the running time of Regex on UTF-8 text.
 */
#include "Platform/Base/Console.h"
#include "Platform/Text/Regex.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Regex, FindsAndReplaces) {
    Regex::Match match;
    ASSERT_TRUE(Regex(R"((\d{3,}),(\d{1,4})(x)?)").Find("é at 1234,17", match));
    EXPECT_EQ(match[0], "1234,17");
    EXPECT_EQ(match[1], "1234");
    // The optional third group took no part in the match and reads as empty text.
    EXPECT_EQ(match[3], "");

    struct {
        const char *pattern, *text, *result;
    } rows[] = {
        {"b+", "abba", "a<bb>a"},
        {"x", "abba", "abba"},
        {"x*", "äx", "<>ä<x><>"},
        {"^a|a$", "aba", "<a>b<a>"},
        {"(?<=b).", "abcé", "ab<c>é"},
        {"é",
            "\xFF"
            "é",
            "\xFF<é>"},
    };

    // Angle brackets show where the matches lie. For x* in äx there is an empty one before ä, then
    // x, then an empty one at the end, but none between the two bytes of ä.
    for (const auto& row : rows)
        EXPECT_EQ(
            Regex(row.pattern).Replace(row.text, [](const Regex::Match& m) { return "<" + std::string(m[0]) + ">"; }),
            row.result)
            << row.pattern;
    EXPECT_TRUE(Regex("STRASSE é", Regex::Letters::ANY_CASE).IsMatch("Strasse É"));
    EXPECT_THROW(Regex("(a"), Error);
}

// Patterns come from content and texts from players. None of them may delay a frame, but long texts must still be
// searched.
TEST(Regex, FinishesDifficultSearchesQuickly) {
    std::string text(20'000, 'a');
    EXPECT_TRUE(Regex("^(?:a|b)*$").IsMatch(text));
    // Sixty letters can be split among the nested repeats in 2^59 ways, too many to try one by
    // one.
    text.resize(60);
    text += 'b';
    EXPECT_FALSE(Regex("(a+)+$").IsMatch(text));
}

}  // namespace qd
