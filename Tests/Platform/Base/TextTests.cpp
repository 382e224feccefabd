/*
 * Compares number formatting with fixed examples and then with the G format of fmt for many random
 * values. Floats keep at most 7 significant digits and doubles 15, so 123456.789 becomes 123456.8
 * as a float.
 */
#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace qd {

TEST(Text, WritesSevenDigitsOfFloatsAndFifteenOfDoubles) {
    const struct {
        double Value;
        const char* Float;
        const char* Double;
    } ROWS[] = {{0.1, "0.1", "0.1"}, {-0.0, "-0", "-0"}, {1e7, "1E+07", "10000000"},
        {1.0 / 3, "0.3333333", "0.333333333333333"}, {123456.789, "123456.8", "123456.789"},
        {0.0001, "0.0001", "0.0001"}, {0.00001, "1E-05", "1E-05"}};

    for (const auto& row : ROWS) {
        EXPECT_EQ(ToText(static_cast<float>(row.Value)), row.Float);
        EXPECT_EQ(ToText(row.Value), row.Double);
    }
    Random random(7);
    for (int i = 0; i < 100'000; ++i) {  // every other number has only a few digits
        const double scale = std::pow(10, random.Range(0, 7)), raw = random.Range(-1000.0f, 1000.0f);
        // With raw 12.3456 and scale 100, an odd turn rounds to 12.35 and an even one gives
        // 1234.56.
        const double value = i % 2 ? std::round(raw * scale) / scale : raw * scale;
        ASSERT_EQ(ToText(static_cast<float>(value)), fmt::format("{:.7G}", static_cast<float>(value)));
        ASSERT_EQ(ToText(value), fmt::format("{:.15G}", value));
    }
}

}  // namespace qd
