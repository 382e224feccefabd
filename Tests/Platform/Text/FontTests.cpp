/*
 * Checks glyph lookup, metrics, kerning and the pages that hold the pixels of glyphs. A Font hands
 * out a SizedFont for a pixel size, which looks up a glyph with Find, where null means a missing
 * character, or with Get, which gives a box instead. A glyph names its page and its place there,
 * so it can be used until an EndFrame clears the pages.
 */
#include "Platform/Base/Text.h"
#include "Platform/Text/Font.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/CapturedConsole.h"
#include <cstring>
#include <gtest/gtest.h>

namespace qd {

TEST(Fonts, HaveTheCharactersOfEveryLanguage) {
    const std::string_view texts[] = {"Repair, français, español, português", "Übergröße ÄÖÜäöüß", "Çağrı İĞŞıöü",
        "Ремонтная верфь, объект, ёлка", "维修厂：还剩三分钟。", "維修廠：還剩三分鐘。", "修理ヤード、残り三分。",
        "수리 시설 준비 완료", "0123456789 +-%/()[]{}<>&$€“”…–•×→★"};
    for (const Ref<Font>& font : {Font::Plain(), Font::Bold()})
        for (std::string_view text : texts) {
            SCOPED_TRACE(text);
            SizedFont& size = font->AtSize(20);
            while (!text.empty()) {
                // NextCharacter takes the character off the front of text, which is a copy of the
                // view, so Bold gets the whole texts again.
                const char32_t character = NextCharacter(text);
                const Glyph* glyph = size.Find(character);
                ASSERT_TRUE(glyph) << "U+" << std::hex << static_cast<uint32_t>(character);
                EXPECT_GT(glyph->Advance, 0);
                EXPECT_EQ(glyph->Width == 0, character == ' ');
            }
        }
}

TEST(Fonts, MeasureGlyphsInPixels) {
    SizedFont& size = Font::Plain()->AtSize(100);
    const Glyph& glyph = size.Get('H');
    EXPECT_NEAR(glyph.Top, 68, 5);  // the letter must end at the baseline
    EXPECT_NEAR(glyph.Height, glyph.Top, 1);
    // Top minus Height is where the lower edge lies relative to the baseline, so a letter that
    // hangs below it gives a negative number.
    EXPECT_LT(size.Get('g').Top - size.Get('g').Height, -10);
    EXPECT_GT(size.LineHeight(), 100);
    EXPECT_NEAR(Font::Plain()->AtSize(50).Get('H').Advance, glyph.Advance / 2, 0.01f);
    EXPECT_LT(size.Kerning(size.Get('A'), size.Get('V')), -2);
    EXPECT_LT(size.Kerning(size.Get('T'), size.Get('o')), -2);
    EXPECT_LT(size.Kerning(size.Get(U'Г'), size.Get(U'о')), -2);
    EXPECT_EQ(size.Kerning(size.Get('H'), size.Get('H')), 0);
    EXPECT_EQ(size.Kerning(size.Get('A'), size.Get(U'维')), 0);
    // Sizes above MAX_SIZE share its SizedFont, hence the comparison of addresses.
    EXPECT_EQ(&Font::Plain()->AtSize(100'000), &Font::Plain()->AtSize(Font::MAX_SIZE));
}

TEST(Fonts, ShowABoxForMissingCharacters) {
    SizedFont& size = Font::Plain()->AtSize(20);
    for (char32_t character : {U'A', U'я', U'鴉', U'🚀', U'🙂', U'❤'}) EXPECT_TRUE(size.Find(character));
    for (char32_t character : {U'\U000F0000', U'\xFFFFFFFF', U'\uE123'}) {
        EXPECT_FALSE(size.Find(character));
        EXPECT_GT(size.Get(character).Width, 0);
    }
    // It must exist before the font is made, as the complaints about unreadable files are expected
    // among its lines.
    CapturedConsole console;
    const auto lost = New<Font>(std::vector<FontFace>{{"/nowhere/Lost.ttf"}, {"Tests/Fuzz/ReadImage/plain.png"}});
    const std::string problems = console.Lines();
    EXPECT_NE(problems.find("/nowhere/Lost.ttf can't be read"), std::string::npos) << problems;
    EXPECT_NE(problems.find("plain.png can't be read"), std::string::npos) << problems;
    EXPECT_GT(lost->AtSize(20).Get('A').Width, 0);
}

TEST(Fonts, GlyphsStayValidWithinAFrame) {
    // Pages of its own keep the glyphs of other tests out of the counts below.
    const auto pages = New<GlyphPages>();
    const auto font = New<Font>(std::vector<FontFace>{{"/usr/share/fonts/truetype/play/Play-Regular.ttf"}}, pages);
    const auto inkOf = [&](const Glyph& glyph) {
        int ink = 0;
        for (int y = 0; y < glyph.Height; ++y)
            for (int x = 0; x < glyph.Width; ++x)
                ink += *pages->Pages()[glyph.Page]->Pixels.At(glyph.X + x, glyph.Y + y);
        return ink;
    };
    const Glyph& first = font->AtSize(30).Get('W');
    const Glyph before = first;
    const int ink = inkOf(first);
    for (int size = 300; pages->Pages().size() <= GlyphPages::KEPT; ++size)
        for (char32_t character = 'A'; character <= 'Z'; ++character) font->AtSize(size).Find(character);
    // first is a reference and before a copy, so equal bytes show that the glyph stayed as it was
    // while pages were added.
    EXPECT_EQ(std::memcmp(&before, &first, sizeof before), 0);
    EXPECT_EQ(inkOf(first), ink);

    pages->EndFrame();  // there are more pages than may be kept, so all are removed
    EXPECT_EQ(pages->Pages().size(), 0u);
    // The old page is gone, so the glyph is asked for again and must get the same ink on a new
    // one.
    EXPECT_EQ(inkOf(font->AtSize(30).Get('W')), ink);
    pages->EndFrame();
    EXPECT_EQ(pages->Pages().size(), 1u);
}

TEST(Fonts, FindingKnownGlyphsAllocatesNothing) {
    const auto measure = [] {
        SizedFont& size = Font::Plain()->AtSize(22);
        float width = 0;
        for (char32_t character = ' '; character < 0x500; ++character)
            width += size.Get(character).Advance + size.Kerning(size.Get('T'), size.Get(character));
        return width;
    };
    // The first round may allocate while it loads glyphs. The count is taken after it, so that it
    // covers the second round alone.
    const float width = measure();
    const size_t before = CountAllocations();
    EXPECT_EQ(measure(), width);
    EXPECT_EQ(CountAllocations(), before);
}

}  // namespace qd
