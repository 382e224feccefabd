#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/TextLayout.h"
#include "Platform/Widgets/TextLinks.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// Returns the lines as they are shown, such as "one|two". Underlined and coloured parts are marked.
static std::string Seen(const TextLayout& layout, std::string_view text) {
    std::string seen;
    for (const auto& line : layout.Lines()) {
        if (&line != &layout.Lines().front()) seen += '|';
        for (const auto& character : layout.Characters().subspan(line.First, line.End - line.First)) {
            std::string_view rest = text.substr(std::min<size_t>(character.At, text.size() - 1));
            std::string one;
            if (layout.IsCut() && &character == &layout.Characters().back()) one = "…";
            else if (rest.starts_with("&#")) one = "&";
            else AppendCharacter(one, NextCharacter(rest));
            if (character.IsUnderlined) one = "_" + one;
            if (character.Tint.r == 0) one = "*" + one;
            seen += one;
        }
    }
    return seen;
}

TEST(TextLayout, BreaksLinesAndReadsMarkUp) {
    const struct {
        const char* Name;
        const char* Text;
        int Width;
        int MaxLines;
        const char* Seen;
    } ROWS[] = {
        {"at blanks", "one two three", 90, 0, "one two |three"},
        {"where the text says", "one\n\ntwo", 0, 0, "one||two"},
        {"not before a short number at the end", "one two 3", 80, 0, "one |two 3"},
        {"before it where its word has no room beside it", "three 3", 56, 0, "three |3"},
        {"a long word", "unbreakable", 60, 0, "unbre|akable"},
        {"Chinese between any two", "舰队已到达", 50, 0, "舰队|已到|达"},
        {"not before closing marks", "舰队，已到", 50, 0, "舰|队，|已到"},
        {"more than there is room for", "one two three four", 90, 1, "one two…"},
        {"more lines than there is room for", "one\ntwo\nthree", 0, 2, "one|two…"},
        {"colours", "a[00FF00]b[-]c<font color = '#0F0'>d</font>e", 0, 0, "a*bc*de"},
        {"colours in colours", "[00FF00]a[FF0000]b[-]c[-][-]d", 0, 0, "*ab*cd"},
        {"underlined and bold", "a<u>b</u><b>c</b>[b]d[/b]", 0, 0, "a_bcd"},
        {"codes", "&#91;b&#93; & &#60;", 0, 0, "&b& & &"},
        {"no mark-up", "[you] <- [12345G] [b <fnt>", 0, 0, "[you] <- [12345G] [b <fnt>"},
        {"an open tag", "a<font color", 0, 0, "a<font color"},
        {"nothing", "", 50, 1, ""},
    };

    TextLayout layout;
    for (const auto& row : ROWS) {
        layout.Place(row.Text, {.PixelSize = 20, .Width = static_cast<float>(row.Width), .MaxLines = row.MaxLines});
        EXPECT_EQ(Seen(layout, row.Text), row.Seen) << row.Name;
        if (row.Width) {
            EXPECT_LE(layout.Size().x, row.Width) << row.Name;
        }
    }
}

// Returns the characters of each line as they are drawn from left to right.
static std::string FromTheLeft(const TextLayout& layout, std::string_view text) {
    std::string seen;
    for (const auto& line : layout.Lines()) {
        if (&line != &layout.Lines().front()) seen += '|';
        std::vector<TextLayout::Character> characters;
        for (const auto& character : layout.Characters().subspan(line.First, line.End - line.First))
            characters.push_back(character);
        std::ranges::stable_sort(characters, {}, &TextLayout::Character::Pen);
        for (const auto& character : characters) {
            std::string_view rest = text.substr(std::min<size_t>(character.At, text.size() - 1));
            if (character.Shape->Advance > 0) AppendCharacter(seen, NextCharacter(rest));
        }
    }
    return seen;
}

TEST(TextLayout, OrdersArabicAndHebrewLineByLine) {
    const struct {
        const char* Name;
        const char* Text;
        int Width;
        const char* Seen;
    } ROWS[] = {
        {"alone", "שלום!", 0, "!םולש"},
        {"among others", "Fleet שלום left", 0, "Fleet םולש left"},
        {"with a number", "שלום 123 עולם", 0, "םלוע 123 םולש"},
        {"with colours", "[FF0000]שלום[-] [b]עולם[/b]", 0, "םלוע םולש"},
        {"each line by itself", "אבג דהו זחט", 70, " והד גבא|טחז"},
        {"each paragraph", "אב!\nab!\nגד!", 0, "!בא|ab!|!דג"},
    };

    TextLayout layout;
    for (const auto& row : ROWS) {
        layout.Place(row.Text, {.PixelSize = 20, .Width = static_cast<float>(row.Width)});
        EXPECT_EQ(FromTheLeft(layout, row.Text), row.Seen) << row.Name;
        for (const auto& character : layout.Characters())
            if (character.Shape->Width) {
                EXPECT_GE(character.Pen, 0) << row.Name;
                EXPECT_LE(character.Pen + character.Shape->Advance, layout.Size().x + 0.01f) << row.Name;
            }
    }
}

TEST(TextLayout, FindsPositionsOfCharactersAndCharactersAtPositions) {
    const std::string text = "ab [00FF00]cd[-]\nef";
    TextLayout layout;
    layout.Place(text, {.PixelSize = 20});
    for (const char character : {'a', 'b', 'c', 'd', 'e', 'f'}) {
        const size_t at = text.find(character);
        const Vector2 start = layout.PositionOf(at);
        EXPECT_EQ(layout.CharacterAt(start + Vector2(2, 3)), static_cast<int>(at)) << character;
        EXPECT_EQ(layout.NearestGap(start + Vector2(2, 3)), at) << character;
    }
    EXPECT_EQ(layout.CharacterAt({-5, -5}), -1);
    EXPECT_EQ(layout.CharacterAt({5, 5}), -1);
    EXPECT_EQ(layout.NearestGap({500, -30}), text.size());
    EXPECT_GT(layout.PositionOf(text.size()).x, layout.PositionOf(text.size() - 1).x);
}

TEST(Label, GrowsShrinksOrShortensItsText) {
    const Ref<Window> window = OpenTestWindow(1024, 768);
    World world;
    InterfaceRoot& root = New<SceneObject>("UI Root")->Add<InterfaceRoot>();
    Label& label = New<SceneObject>("Label", &root.Object())->Add<Label>();
    label.SetText("Research complete");
    label.SetOverflow(TextOverflow::FREE);
    root.Object().SetLocalScale(Vector3(0));  // a dialog that is still growing must already have its final sizes
    const int width = label.Width(), height = label.Height();
    root.Object().SetLocalScale(Vector3(1));
    EXPECT_TRUE(width > 100 && height > 15 && height < 30) << width << " x " << height;
    label.SetText("Research complete\nResearch complete");
    EXPECT_EQ(label.Width(), width);
    EXPECT_EQ(label.Height(), 2 * height);

    label.SetOverflow(TextOverflow::SHRINK);
    label.SetText("Research complete");
    const auto isCut = [&] {
        return label.PositionOf(label.Text().size() - 1).x < label.PositionOf(label.Text().size() - 2).x + 1;
    };
    label.SetSize(width * 7 / 8, height);
    for (const int lines : {0, 1}) {
        label.SetMaxLines(lines);
        EXPECT_NEAR(label.ContentScale(), 0.875f, 0.06f) << lines;
        EXPECT_FALSE(isCut()) << lines;
    }
    label.SetSize(width / 2, height);
    EXPECT_NEAR(label.ContentScale(), 15 / 18.f, 0.02f) << "nobody would read less";
    EXPECT_TRUE(isCut());
    label.SetMaxLines(0);
    label.SetSize(width / 2, 2 * height);
    EXPECT_EQ(label.ContentScale(), 1);
    label.SetSize(width * 2 / 5, 2 * height);
    EXPECT_NEAR(label.ContentScale(), 0.8f, 0.06f) << "words stay whole";
    label.SetSize(width / 2, height);

    const struct {
        const char *Text, *Seen;
    } NAMES[] = {
        {"Research completed 1", "Researc…1"},
        {"Research completed 12", "Resear…12"},
        {"Research completed II", "Researc…II"},
        {"Research completed", "Resear…ed"},
        {"Research completed&#93;a", "Researc…&#93;a"},
        {"Research is completed.", "Research is completed."},
        {"Research is completed by many captains", "Research is completed by many captains"},
        {"舰舰舰舰舰舰舰舰舰舰舰舰2", "舰舰舰…2"},
        {"&#91;AB&#93; Research completed 12", "&#91;AB&#93; R…12"},
        {"\u2068Research completed 12\u2069", "\u2068Resear…12\u2069"},
        {"<u>Research completed</u> 1", "<u>Research completed</u> 1"},
        {"12345678901234567890123456789", "12345…89"},
    };
    label.SetMaxLines(1);
    for (const auto& name : NAMES) {
        label.SetText(name.Text);
        EXPECT_EQ(label.ProcessedText(), name.Seen);
        EXPECT_TRUE(label.IsCut()) << name.Text;
    }
    label.SetMaxLines(0);
    label.SetSize(width / 2, 2 * height);
    label.SetText("Research completed by many captains 12");
    EXPECT_TRUE(label.ProcessedText().ends_with("…12")) << label.ProcessedText();
    label.SetSize(width / 2, height);
    label.SetText("Research complete");
    label.SetOverflow(TextOverflow::GROW);
    EXPECT_EQ(label.Height(), 2 * height);
    EXPECT_EQ(label.ContentScale(), 1);
    EXPECT_EQ(label.Width(), width / 2);
}

TEST(TextLinks, ReportTheClickedLink) {
    struct Reader : ZelObject {
        void Read(std::string_view name) { (Names += name) += ' '; }

        std::string Names;
    };

    InterfaceStage stage;
    SceneObject& object = stage.Add("News", {0, 0}, {400, 40});
    Label& label = object.Add<Label>();
    label.SetOverflow(TextOverflow::FREE);
    label.SetText("See [url=fleet]your fleet[/url] or [url=base]the base[/url]");
    object.Add<HitArea>();
    const auto reader = New<Reader>();
    object.Add<TextLinks>().OnLinkClicked.Add<&Reader::Read>(reader.Get());
    for (const char* word : {"See", "fleet[", "or", "base["}) {
        const Vector2 place = label.PositionOf(label.Text().find(word)) + Vector2(4, 4);
        stage.Tap(place);
    }
    EXPECT_EQ(reader->Names, "fleet base ");
}

}  // namespace qd
