#include "Tests/Game/Controllers/Social/SocialRecords.h"
#include <gtest/gtest.h>

namespace qd {

static bool IsRefused(const SocialRecord& record, const std::vector<std::string_view>& fields) {
    try {
        record.Read(fmt::format("{}", fmt::join(fields, std::string_view(&record.Between, 1))));
    } catch (const BadLine&) {
        return true;
    }
    return false;
}

// Names must stay as players have written them. A record with a missing field, or with a word in place of a number,
// must be refused as a whole.
TEST(SocialRecords, AreReadCompletelyOrRefused) {
    Context::Init();
    for (const SocialRecord& record : SOCIAL_RECORDS) {
        SCOPED_TRACE(record.Name);
        EXPECT_NE(record.Read(record.Example).find(">/s.ok [b]"), std::string::npos) << record.Read(record.Example);
        if (record.Between == '\0') continue;
        const std::vector<std::string_view> fields = Split(record.Example, record.Between);
        for (size_t count = 1; count < record.Least; ++count)
            EXPECT_TRUE(IsRefused(record, {fields.begin(), fields.begin() + static_cast<std::ptrdiff_t>(count)}))
                << count << " fields";
        for (const size_t number : record.Numbers) {
            std::vector<std::string_view> wrong = fields;
            wrong[number] = "many";
            EXPECT_TRUE(IsRefused(record, wrong)) << "field " << number;
        }
    }
}

}  // namespace qd
