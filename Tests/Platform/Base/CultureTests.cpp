#include "Platform/Base/Culture.h"
#include <gtest/gtest.h>

namespace qd {

TEST(Culture, ChangesCaseByTheRulesOfTheLanguage) {
    struct {
        const char *culture, *text, *upper, *lower;
    } rows[] = {
        {"en-US", "Fire in Dock 3 [x]", "FIRE IN DOCK 3 [X]", "fire in dock 3 [x]"},
        {"tr_TR", "Iısıtma İi", "IISITMA İİ", "ıısıtma ii"},
        {"de-DE", "Größe İ", "GRÖßE İ", "größe i"},
        {"ru-RU", "Флот ёж", "ФЛОТ ЁЖ", "флот ёж"},
        {"ja-JP", "艦隊A\xFF", "艦隊A\uFFFD", "艦隊a\uFFFD"},
    };

    for (const auto& row : rows) {
        std::string upper, lower;
        AppendUpper(upper, row.text, FindCulture(row.culture));
        AppendLower(lower, row.text, FindCulture(row.culture));
        EXPECT_EQ(upper, row.upper);
        EXPECT_EQ(lower, row.lower);
    }
}

TEST(Culture, UnknownNamesGetTheInvariantCulture) {
    EXPECT_EQ(FindCulture("de_DE").DecimalSeparator, ",");
    for (const char* name : {"", "de", "de-DE-x", "xx-XX"}) EXPECT_EQ(&FindCulture(name), &INVARIANT_CULTURE) << name;
}

}  // namespace qd
