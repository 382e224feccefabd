/*
 * Checks how text is cut into lines and lines into tokens. Empty lines are skipped and carriage
 * returns dropped, while commas separate tokens. "v~k" yields v and stores it in the table under
 * k, and a later "~k" yields the stored value; Split returns how many such keys were unknown.
 */
#include "QDProto/Lines.h"
#include <gtest/gtest.h>

namespace qd {

// A token without data is an unknown key and shown as "none", unlike an empty token, which is
// shown as "[]".
static std::string Show(std::span<const std::string_view> tokens) {
    std::string text;
    for (std::string_view token : tokens) text.append("[").append(token.data() ? token : "none").append("]");
    return text;
}

TEST(Lines, SplitsTextIntoLinesAndTokens) {
    const struct {
        const char* Text;
        const char* Lines;
    } TEXTS[] = {
        {"", ""},
        {"\n\n", ""},
        {" ", "[ ]"},
        {"a,b\r\n\r\nc", "[a,b][c]"},
        {"a\rb\n", "[ab]"},
    };

    for (const auto& row : TEXTS) {
        std::string lines;
        ForEachLine(row.Text, [&](std::string_view line) { lines.append("[").append(line).append("]"); });
        EXPECT_EQ(lines, row.Lines);
    }

    StringTable table;  // the same table for all lines, as in a real connection
    LineTokens tokens;

    // The order of the rows matters: "~k" is unknown in the third, which then stores v for the
    // fourth.
    const struct {
        const char* Line;
        const char* Tokens;
        int Unexplained = 0;
    } LINES[] = {
        {",a,,", "[][a][][]"},
        {"x,~k", "[x][none]", 1},
        {"~k,v~k", "[none][v]", 1},
        {"~k,w~k,~k", "[v][w][w]"},
        {"~k", "[w]"},
        {"a~b~c,~b~c", "[a~b~c][none]", 1},
        {"~", "[none]", 1},
        {"", "[]"},
    };

    for (const auto& row : LINES) {
        EXPECT_EQ(tokens.Split(row.Line, &table), row.Unexplained) << row.Line;
        EXPECT_EQ(Show(tokens), row.Tokens);
    }
    // Without a table, "~" has no meaning. Nothing is stored either, as the "~k" below still
    // yields w.
    EXPECT_EQ(tokens.Split("v~k"), 0);
    EXPECT_EQ(Show(tokens), "[v~k]");

    // Reading the next line changes the table, but mustn't change this line.
    LineTokens outer;
    outer.Split("~k", &table);
    tokens.Split("other~k", &table);
    EXPECT_EQ(Show(outer), "[w]");
}

}  // namespace qd
