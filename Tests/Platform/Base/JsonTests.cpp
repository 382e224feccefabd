/*
 * Checks the nesting limit of the JSON reader with a table of texts on both sides of it, including
 * brackets that sit in strings or comments and so must not count.
 */
#include "Platform/Base/Json.h"
#include <gtest/gtest.h>

namespace qd {

// Code that walks through JSON values calls itself for each level, so too many levels would crash the program.
TEST(Json, RefusesTooManyNestedLevels) {
    // Wraps the inner text in matching brackets: a depth of 2 around "1" gives [[1]].
    const auto nested = [](size_t depth, char open, char close, std::string_view inner) {
        return std::string(depth, open) + std::string(inner) + std::string(depth, close);
    };

    const struct {
        const char* Name;
        std::string Text;
        bool IsRead;
    } ROWS[] = {
        // clang-format off
        {"the deepest that is read", nested(200, '[', ']', "1"), true},
        {"one more", nested(201, '[', ']', ""), false},
        {"brackets within a text", "\"" + std::string(1000, '[') + "\"", true},
        {"many beside each other", "[" + [] { std::string text; for (int i = 0; i < 1000; ++i) text += "[],"; return text; }() + "0]", true},
        {"a comment that seems to open a text", "/*\"*/" + nested(100'000, '[', ']', ""), false},
        {"a comment that seems to close them all", "/*" + std::string(100'000, ']') + "*/" + nested(100'000, '[', ']', ""), false},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        Json json;
        std::string problem;
        // The problem text is also printed on a mismatch, so a row that is refused unexpectedly
        // shows its reason.
        EXPECT_EQ(ParseJson(row.Text, json, &problem), row.IsRead) << row.Name << ": " << problem;
        // A text that is read must leave the problem empty.
        EXPECT_EQ(problem, row.IsRead ? "" : "nests deeper than 200") << row.Name;
    }
}

}  // namespace qd
