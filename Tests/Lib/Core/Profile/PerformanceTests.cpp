/*
 * Checks what is measured during play and how it is put into words: values counted by range, frame
 * times by stage, and downloads by folder. Events stands in for the receiver of analytics and
 * keeps what it gets as text. Part of the state is static, such as ReportPingData and the download
 * totals, so it outlasts a single test.
 */
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Profile/ResourceProfiler.h"
#include "Tests/Support/CapturedLog.h"
#include <gtest/gtest.h>

namespace qd {

struct Events : Disposable {
    Events() { Analytics::LogEvent.Set<&Events::OnEvent>(this); }

    // Each event ends with a line break, so an event after the first can be found by a break
    // followed by its tag.
    void OnEvent(std::string_view tag, const ValueMap& data) { Sent += ToText(tag) + " " + data.TextForm() + "\n"; }

    std::string Sent;
};

TEST(PerformanceBucketAverage, CountsValuesByRange) {
    // Both settings give 12 ranges, 60 / 5 and 6000 / 500. A value above the maximum goes into the
    // last range, whose end is written as X. 499 and 500 show where one range ends and the next
    // begins.
    const struct {
        int Max, Step, Digits, Value;
        const char* Range;
    } ROWS[] = {{60, 5, 2, 0, "00_04"}, {60, 5, 2, 30, "30_34"}, {60, 5, 2, 400, "55_XX"},
        {6000, 500, 4, 499, "0000_0499"}, {6000, 500, 4, 500, "0500_0999"}, {6000, 500, 4, 12000, "5500_XXXX"}};

    for (const auto& row : ROWS) {
        PerformanceBucketAverage buckets(row.Max, row.Step, row.Digits);
        buckets.Add(row.Value, 1);
        EXPECT_EQ(buckets.Buckets.size(), 12u);
        // The other ranges must stay at zero, so a value counted twice is noticed.
        for (const auto& bucket : buckets.Buckets)
            EXPECT_EQ(bucket.Count, bucket.Range == row.Range ? 1 : 0) << row.Value;
    }
}

TEST(PerformanceManager, ReportsToAnalyticsAfterEnoughPlay) {
    CapturedLog captured;
    auto events = New<Events>();
    auto manager = New<PerformanceManager>();
    PerformanceManager::ReportPingData = true;
    manager->Update(1.5f);  // so long a time means that the game was paused
    // 59 * 0.5 = 29.5 seconds, too little for a report. If the pause of 1.5 seconds counted, it
    // would be 31 and the first ReportBuckets would send something. The next half second completes
    // the 30.
    for (int i = 0; i < 59; ++i) manager->Update(0.5f);
    manager->AddPingSample(PingKind::COMBAT, 0);
    manager->AddPingSample(PingKind::COMBAT, 20);
    manager->AddPingSample(PingKind::COMBAT, 600);
    manager->ReportBuckets("Base");
    EXPECT_EQ(events->Sent, "");
    manager->Update(0.5f);
    manager->AddPingSample(PingKind::COMBAT, 40);
    manager->ReportBuckets("Base");
    EXPECT_TRUE(events->Sent.starts_with("perf ")) << events->Sent;
    EXPECT_NE(events->Sent.find("\nping "), events->Sent.npos);
    PerformanceManager::ReportPingData = false;
}

TEST(PerformanceManager, ReportsTheTimeOfEachStageOfAFrame) {
    auto manager = New<PerformanceManager>();
    auto update = manager->CreatePerformanceSample("Game.Update");
    auto input = manager->CreatePerformanceSample("Input", update.Get());
    // This is on the third level, so a report of two levels leaves it out.
    manager->CreatePerformanceSample("Deeper", input.Get());
    update->Add(5);
    update->Add(1);
    // The total is divided by two frames, (5 + 1) / 2 = 3.0, and the highest single value, 5.0, is
    // kept beside it.
    update->Update(2);
    EXPECT_EQ(manager->GetReport(2), "Game.Update:3.0 / 5.0 **\n    Input:0.0 / 0.0\n");
    manager->EnableGraphing("Input", true);
    // The history holds 128 values with the newest first, so after 130 updates the values 1 and 2
    // are gone.
    for (int i = 1; i <= 130; ++i) input->Add(static_cast<float>(i)), input->Update(1);
    EXPECT_TRUE(manager->NeedsToRenderGraph());
    EXPECT_EQ(input->HistoryMS->Count(), 128u);
    EXPECT_EQ((*input->HistoryMS)[0], 130);
    manager->DisableAllGraphing();
    EXPECT_FALSE(manager->NeedsToRenderGraph());
    // Removing a sample also takes it off its parent's list.
    manager->RemoveSample(input);
    EXPECT_EQ(update->Children.size(), 0u);
}

TEST(ResourceProfiler, CountsDownloadsByFolder) {
    // Sizes are in bytes, and the folder ends at the first slash of either kind: 3 + 1 = 4 MB for
    // ships, 0.5 MB for text.
    ResourceProfiler::AddDownload("ships/lance.kapsel", 3 << 20);
    ResourceProfiler::AddDownload("text\\en.json", 1 << 19);
    ResourceProfiler::AddDownload("ships/pike.kapsel", 1 << 20);
    EXPECT_EQ(
        ResourceProfiler::GetDownloadDataStatus(), "\nDownloaded\n\tTotal:4.50MB\n\tships: 4.00MB\n\ttext: 0.50MB");
    EXPECT_TRUE(ResourceProfiler::GetOverview().starts_with("Textures: 0.000MB (0)\nAudio: "));
}

}  // namespace qd
