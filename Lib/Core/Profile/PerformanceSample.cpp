/*
 * Adds up the times of a stage, then turns them into an average per frame and a maximum. `Start`
 * and `Stop` must be called in pairs and feed `Add`. `Update` sets the figures that the report and
 * the history use, and begins new sums.
 */
#include "Lib/Core/Profile/PerformanceSample.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd {

void PerformanceSample::Start() { mStartTime = Clock::Seconds(); }

void PerformanceSample::Stop() { Add(static_cast<float>((Clock::Seconds() - mStartTime) * 1000)); }

void PerformanceSample::Add(float milliseconds) {
    mAccumMS += milliseconds;
    mCurrentMaxMS = std::max(mCurrentMaxMS, milliseconds);
}

void PerformanceSample::Update(int numFramesSinceLastUpdate) {
    // Three runs of 2 ms in each of 30 frames give 180 / 30 = 6 ms, while the maximum stays at 2
    // ms because it is that of a single run. The lower limit of 1 prevents a division by zero.
    AverageMS = mAccumMS / static_cast<float>(std::max(numFramesSinceLastUpdate, 1));
    MaxMS = mCurrentMaxMS;
    mAccumMS = mCurrentMaxMS = 0;
    if (HistoryMS) HistoryMS->Add(AverageMS);
}

void PerformanceSample::EnableHistory(bool value) {
    HistoryMS.reset();
    if (value) HistoryMS.emplace(HISTORY_SIZE);
}

void PerformanceSample::AppendReport(std::string& report, int levels, size_t indent) const {
    report.append(indent, ' ');
    fmt::format_to(std::back_inserter(report), "{}:{:.1f} / {:.1f}", Name, AverageMS, MaxMS);
    // Draws a star for each full millisecond between average and maximum, up to 100: 4 and 9.5
    // give 5 stars.
    if (MaxMS > AverageMS + 1) (report += ' ').append(static_cast<size_t>(std::min(MaxMS - AverageMS, 100.f)), '*');
    report += '\n';
    if (levels > 1)
        for (const auto& child : Children) child->AppendReport(report, levels - 1, indent + 4);
}

}  // namespace qd
