#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"

namespace qd {

struct ProfanityFilterTest : testing::Test {
    ~ProfanityFilterTest() override { ProfanityFilter::RecreateSingleton(); }

    CapturedLog Log;
    BuiltInContent Content{{{"descriptors/config/config_.bytes",
        BinaryDescriptorPack::Write(
            {{"config/load/ProfanityCfg.txt",
                 R"({"Filters": ["(broken", "a b", "rat😀?", 5], "BadBaseFleetName": ["\\s\\s"], "CharacterInputFilter": ["[<>]"],
            "BadAllianceTag": ["\\s"], "AllianceNameInputFilter": ["\\s\\s", "[^\\p{L} ]"], "Other": [], "Version": 3})"},
                {"config/load/ProfanityChineseCfg.txt", "AB\r\nabc\n\n操你"}})}}};
    ProfanityFilter& Filter = ProfanityFilter::Inst();
};

TEST_F(ProfanityFilterTest, MasksWordsWithoutChangingTheLength) {
    EXPECT_EQ(Filter.FilterMessage("a rat", '*'), "a rat")
        << "a text must stay the same until the list of words is loaded";
    Filter.Init();
    Content.Load();
    EXPECT_NE(Log.Lines().find("(broken"), std::string::npos);
    EXPECT_NE(Log.Lines().find("Unknown type: Other\n"), std::string::npos);
    for (const auto& [text, masked] : std::initializer_list<std::pair<const char*, const char*>>{
             {"", ""}, {"xa by", "x* *y"}, {"é RAT😀é", "é *****é"}, {"Negro", "*****"}, {"fine", "fine"}}) {
        EXPECT_EQ(Filter.FilterMessage(text, '*'), masked);
        EXPECT_EQ(Utf16Length(masked), Utf16Length(text));
    }
    EXPECT_EQ(StringUtil::SanitiseUserStringForDisplay("a rat"),
        StringUtil::SanitiseUserStringForDisplay("a ***", StringUtil::Profanity::KEPT));
    Config::Inst().DEFAULT_LANGUAGE = "pt_BR";
    EXPECT_EQ(Filter.FilterMessage("Negro", '*'), "Negro");
}

TEST_F(ProfanityFilterTest, MasksWordsOfTheChineseList) {
    Config::Inst().CHINESE_FILTERING = true;
    Filter.Init();
    Content.Load();
    for (const auto& [text, masked] :
        std::initializer_list<std::pair<const char*, const char*>>{{"", ""}, {"  ", "  "}, {"abcd", "***d"},
            {"a b x", "*** x"}, {"abAB", "****"}, {"   ab", "   **"}, {"xa ", "xa "}, {"é操 你!", "é***!"}}) {
        EXPECT_EQ(Filter.FilterMessage(text, '*'), masked);
        EXPECT_EQ(Filter.ValidateChinese(text), std::string_view(text) != masked) << text;
    }
}

TEST_F(ProfanityFilterTest, ChecksNamesOfBasesAndAlliances) {
    EXPECT_TRUE(Filter.IsAcceptableBaseName("rat"));
    Filter.Init();
    Content.Load();
    EXPECT_FALSE(Filter.IsAcceptableBaseName("rat"));
    EXPECT_FALSE(Filter.IsAcceptableBaseName("ox"));
    EXPECT_TRUE(Filter.IsAcceptableBaseName("a name of twenty letters"));
    EXPECT_TRUE(Filter.IsCorrectSizeBaseName("Éva"));
    EXPECT_FALSE(Filter.IsCorrectSizeBaseName("Él"));
    EXPECT_FALSE(Filter.IsCorrectSizeBaseName("fifteen letters"));
    EXPECT_EQ(Filter.ValidateNameCharacter("a", '<'), U'\0');
    EXPECT_EQ(Filter.ValidateNameCharacter("a ", ' '), U'\0');
    EXPECT_EQ(Filter.ValidateNameCharacter("", ' '), U' ');
    EXPECT_EQ(Filter.ValidateNameCharacter("Old  Guard", 'R'), U'R')
        << "two spaces, which a removed word leaves, must not prevent further letters";
    EXPECT_TRUE(Filter.IsBadAllianceNameInput("a ", ' '));
    EXPECT_FALSE(Filter.IsBadAllianceNameInput("", ' '));
    EXPECT_FALSE(Filter.IsBadAllianceNameInput("Krä", 'h')) << "letters with accents must be allowed";
    EXPECT_EQ(Filter.ReplaceProfaneBookmarkCharacters("<Home>", "_"), "_Home_");
}

}  // namespace qd
