#include "Lib/Core/Config.h"
#include "Lib/Core/Encryption/MD5Hash.h"
#include "Lib/Core/Encryption/XorEncryption.h"
#include "Lib/Core/Utils/Encode.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Platform/Base/Console.h"
#include <gtest/gtest.h>

namespace qd {

using namespace StringUtil;

static std::string MaskFoe(std::string_view text, char mask) {
    return std::string(text).replace(text.find("foe"), 3, 3, mask);
}

TEST(StringUtil, EscapesMarkUpInTextsOfPlayers) {
    FilterProfanity.SetFunction<MaskFoe>();
    const std::string text = "[b]<i>{0}</i> foe";
    EXPECT_EQ(SanitiseUserStringForDisplay(text), "&#91;b&#93;&#60;i&#62;&#123;0&#125;&#60;/i&#62; ***");
    EXPECT_EQ(UnsanitiseString(SanitiseUserStringForDisplay(text, Profanity::KEPT)), text);
    FilterProfanity.Clear();
    EXPECT_EQ(SanitiseUserStringForDisplay("foe"), "foe");
}

TEST(StringUtil, ValidatesEmailAddresses) {
    const Regex regex = CreateEmailValidationRegex();
    for (const char* good : {"a@b.de", "first.last+tag@mail.example.com", "jürgen@müller.de", "x_{|}~`'@a-b.museum",
             "1@2.info", "имя@почта.рф"})
        EXPECT_TRUE(regex.IsMatch(good)) << good;
    for (const char* bad : {"", ".a@b.de", "a..b@c.de", "a@b..de", "ab.de", "a@b.d", "a@b.12", "a@.de", "a b@c.de",
             "a@b.de\n", "a@b", "a@b@c.de"})
        EXPECT_FALSE(regex.IsMatch(bad)) << bad;
}

TEST(StringUtil, ConvertsListsAndExtractsPartsOfTexts) {
    EXPECT_EQ(StringToIntArray("1, 2,-3"), (std::vector{1, 2, -3}));
    for (const char* text : {"", "1,", "1,x", "1.5"}) EXPECT_THROW(StringToIntArray(text), Error) << text;
    EXPECT_EQ(IntArrayToString(std::vector{1, 2, 3}) + "|" + IntArrayToString({}), "1, 2, 3, |");
    EXPECT_EQ(ExtractStringBetweenChars("a(b)c", '(', ')'), "b");
    EXPECT_EQ(ExtractStringBetweenChars("a b)", '(', ')'), "a b)");
    EXPECT_THROW(ExtractStringBetweenChars("a)b(", '(', ')'), Error);
    EXPECT_EQ(MiscUtils::StripExtension("a/b.tar.gz"), "a/b.tar");
    EXPECT_EQ(MiscUtils::StripExtension("name"), "name");
}

TEST(StringUtil, ComputesMd5Digests) {
    EXPECT_EQ(ToMd5String("message digest"), "F96B697D7CB7938D525A2F31AAF161D0");
    EXPECT_EQ(MD5Hash::Hash("é"), "66ddcd97cfdeabb2f6fb8a999b4bc76f");
    EXPECT_EQ(MD5Hash::Hash(""), "");
}

TEST(StringUtil, WritesNestedMapsWithIndentation) {
    auto inner = New<ValueMap>(), outer = New<ValueMap>();
    inner->Set("size", 2.5f);
    inner->Set("none", Value());
    outer->Set("screen", inner);
    outer->Set("name", "tablet");
    std::string text;
    DictionaryToText(text, outer.Get(), 1);
    DictionaryToText(text, nullptr);
    EXPECT_EQ(text, " screen:\n   size: 2.5\n   none: \n name: tablet\n");
}

TEST(XorEncryption, ProcessingTwiceRestoresTheText) {
    const std::string text = "{\"größe\": \"船🚀\", \"more\": 123456789}";
    EXPECT_EQ(XorEncryption::Process(text), text);
    Config::Inst().ENCRYPTION_KEY = "a key of 16 Ch.~";
    EXPECT_EQ(XorEncryption::Process(text).substr(0, 2), "\x1A\x02");
    EXPECT_EQ(XorEncryption::Process(XorEncryption::Process(text)), text);
    Config::Inst().ENCRYPTION_KEY.clear();
}

TEST(EncodeTest, DecodesBase64TextsAfterAnAtSign) {
    EXPECT_EQ(Encode::UTF8IfAt("@" + ToBase64("Schöne Grüße")), "Schöne Grüße");
    EXPECT_EQ(Encode::UTF8IfAt("a@b"), "a@b");
    EXPECT_EQ(Encode::UTF8IfAt(""), "");
    EXPECT_THROW((void)Encode::UTF8IfAt("@home!"), std::invalid_argument);
}

}  // namespace qd
