/*
 * Times our functions for durations, grouped numbers and text formats, the first two beside
 * equivalent calls of fmt. Each benchmark hands a small formatting function to `Fill`, which runs
 * the timed loop and supplies a number that changes. Both sides of a pair start from the same
 * values, so their times can be set against each other in the goals at the end. The text format
 * has no counterpart and no goal.
 */
#include "Lib/Core/Utils/StringFormat.h"
#include "Benchmarks/Support/Goals.h"
#include "Lib/Core/Utils/TextFormat.h"
#include <fmt/format.h>
#include <locale>

namespace qd {

// Formats a changing value into the same buffer again and again: once with our functions, once with fmt.
template <class F> static void Fill(benchmark::State& state, F format) {
    std::string builder;
    int i = 0;
    for (auto _ : state) {
        // `clear` keeps the memory of the string, so after the first rounds the loop measures
        // formatting and not allocation.
        builder.clear();
        // The number runs from 1 to 1023, then to 0 and round again, which keeps the length of the
        // results nearly constant.
        format(builder, ++i & 1023);
        benchmark::DoNotOptimize(builder.data());
    }
}

static void TimeOurs(benchmark::State& state) {
    Fill(state, [](std::string& builder, int i) { StringUtil::AppendTime(builder, 90061 + i * 61); });
}

static void TimeFmt(benchmark::State& state) {
    Fill(state, [](std::string& builder, int i) {
        // 90061 seconds are 1 day, 1 hour, 1 minute and 1 second, which gives "1d 01h 01m 01s".
        // Each step adds 61 seconds, so minutes and seconds both change.
        const int t = 90061 + i * 61;
        fmt::format_to(std::back_inserter(builder), "{}{} {:02}{} {:02}{} {:02}{}", t / 86400, "d", t % 86400 / 3600,
            "h", t % 3600 / 60, "m", t % 60, "s");
    });
}

static void WholeOurs(benchmark::State& state) {
    Fill(state, [](std::string& builder, int i) { AppendGrouped(builder, int64_t(1234567 + i), 0); });
}

struct Thousands : std::numpunct<char> {
    char do_thousands_sep() const override { return ','; }

    // The string holds one byte of value 3, not the digit. The last group size repeats, so 1234567
    // becomes "1,234,567".
    std::string do_grouping() const override { return "\3"; }
};

static void WholeFmt(benchmark::State& state) {
    // The locale owns the facet and deletes it. It's made outside the timed loop.
    const std::locale grouped(std::locale::classic(), new Thousands);
    Fill(state, [&](std::string& builder, int i) {
        fmt::format_to(std::back_inserter(builder), grouped, "{:L}", 1234567 + i);
    });
}

static void DecimalsOurs(benchmark::State& state) {
    Fill(state, [](std::string& builder, int i) { AppendGrouped(builder, 1234.567 + i, 2); });
}

static void DecimalsFmt(benchmark::State& state) {
    const std::locale grouped(std::locale::classic(), new Thousands);
    Fill(state, [&](std::string& builder, int i) {
        fmt::format_to(std::back_inserter(builder), grouped, "{:.2Lf}", 1234.567 + i);
    });
}

static void TextFormatOurs(benchmark::State& state) {
    Fill(state,
        [](std::string& builder, int i) { StringUtil::AppendTextFormat(builder, i & 1 ? "90061" : "7261", "t"); });
}

BENCHMARK(TimeOurs);
BENCHMARK(TimeFmt);
BENCHMARK(WholeOurs);
BENCHMARK(WholeFmt);
BENCHMARK(DecimalsOurs);
BENCHMARK(DecimalsFmt);
BENCHMARK(TextFormatOurs);
GOAL_RATIO("write a duration", "TimeOurs", "TimeFmt", 2.5);
GOAL_RATIO("write a grouped whole number", "WholeOurs", "WholeFmt", 3);
GOAL_RATIO("write a grouped number with decimals", "DecimalsOurs", "DecimalsFmt", 1.1);

}  // namespace qd
