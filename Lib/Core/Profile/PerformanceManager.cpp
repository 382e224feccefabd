/*
 * Sorts frame rates and ping times into buckets, and has the sample of each frame stage work out
 * its figures every half second. `Update` fills the frame rate buckets and `AddPingSample` those
 * of one kind of ping. Both create the buckets at first use, so a report skips what was never
 * measured. `ReportBuckets` leaves the counts as they are, so the results of two views add up
 * unless the caller calls `ResetBuckets` in between.
 */
#include "Lib/Core/Profile/PerformanceManager.h"
#include "Lib/Core/Analytics.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/TimeManager.h"
#include <fmt/format.h>

namespace qd {

static constexpr Logger performanceLog = Log::GetLoggerForClass<PerformanceManager>();

// The rows must stay in the order of `PingKind`, because its values index both this table and
// `mPingBuckets`.
static constexpr struct {
    std::string_view Message, Connection, PingType;
} PING_KINDS[] = {
    {"AddGatewayPingSample: ", "gateway", "app"},
    {"AddCombatPingSample: ", "combat", "app"},
    {"AddGatewayICMPSample: ", "gateway", "ICMP"},
    {"AddCombatICMPSample: ", "combat", "ICMP"},
    {"AddRootNameICMPSample: ", "rootname", "ICMP"},
};

// ---- PerformanceBucketAverage ----

PerformanceBucketAverage::PerformanceBucketAverage(int maxTracked, int step, int digits)
    : Buckets(static_cast<size_t>(maxTracked / step)), mBucketStep(step) {
    // With 60, 5 and 2 this makes 12 buckets, from "00_04" to "55_XX". The X's stand for the
    // missing upper limit of the last one.
    for (int i = 0, last = maxTracked / step - 1; i <= last; ++i)
        Buckets[static_cast<size_t>(i)].Range = fmt::format("{:0{}}_", i * step, digits)
            + (i == last ? std::string(static_cast<size_t>(digits), 'X')
                         : fmt::format("{:0{}}", (i + 1) * step - 1, digits));
}

void PerformanceBucketAverage::Add(int value, float duration) {
    // The integer division gives the index: with a step of 5, the value 17 goes to bucket 3, while
    // 144 gives 28 and is cut to the last index, 11. Values must not be negative, since a negative
    // quotient would become a huge `size_t` and count in the last bucket.
    ++Buckets[std::min(static_cast<size_t>(value / mBucketStep), Buckets.size() - 1)].Count;
    ++TotalNumberOfBucketSamples;
    TotalDurationOfBucketSamples += duration;
}

void PerformanceBucketAverage::ResetBuckets() {
    for (Bucket& bucket : Buckets) bucket.Count = 0;
    TotalNumberOfBucketSamples = 0;
    TotalDurationOfBucketSamples = 0;
}

static std::string TextOf(const PerformanceBucketAverage& buckets) {
    std::string text;
    for (const auto& bucket : buckets.Buckets)
        fmt::format_to(std::back_inserter(text), "{}: {} | ", bucket.Range, bucket.Count);
    return text;
}

static Ref<ValueMap> CountsOf(const PerformanceBucketAverage& buckets) {
    auto counts = New<ValueMap>();
    for (const auto& bucket : buckets.Buckets) counts->Set(bucket.Range, bucket.Count);
    return counts;
}

void PerformanceManager::Update(float dt) {
    if (!mFpsBuckets) mFpsBuckets.emplace(60, 5, 2);
    // Frames longer than a second aren't counted, so a single long pause can't spoil the average.
    // A `dt` of 0.03 gives 33 frames per second and counts in "30_34". A `dt` of zero counts as 0
    // frames per second, which avoids a division by zero.
    if (dt <= 1) mFpsBuckets->Add(dt > 0 ? ToInt(1 / dt) : 0, dt);

    ++mNumFramesSinceLastUpdate;
    if (!TimeManager::TimeHalfSecondPassed) return;
    // Samples only hold sums up to this point. They need the number of frames to turn these into a
    // time per frame, so the counter may be cleared only afterwards.
    for (const auto& sample : mSamplesAll) sample->Update(mNumFramesSinceLastUpdate);
    mNumFramesSinceLastUpdate = 0;
    // An empty text makes the next `GetReport` build it again from the new averages.
    mReport.clear();
}

void PerformanceManager::AddPingSample(PingKind kind, int milliseconds) {
    const auto index = static_cast<size_t>(kind);
    performanceLog.Info(PING_KINDS[index].Message, milliseconds);
    auto& buckets = mPingBuckets[index];
    // This makes 12 buckets, from "0000_0499" to "5500_XXXX", and 1234 ms counts in "1000_1499".
    // They are created even for a failed ping, so a kind whose pings all fail still gets a line of
    // zeros in the log.
    if (!buckets) buckets.emplace(6000, 500, 4);
    if (milliseconds >= 1) buckets->Add(milliseconds, static_cast<float>(milliseconds));
}

void PerformanceManager::ResetBuckets() {
    performanceLog.Trace("ResetBuckets");
    if (mFpsBuckets) mFpsBuckets->ResetBuckets();
    for (auto& buckets : mPingBuckets)
        if (buckets) buckets->ResetBuckets();
}

void PerformanceManager::ReportBuckets(std::string_view viewName) {
    constexpr float MIN_SECONDS = 30;
    if (mFpsBuckets) {
        const int frames = mFpsBuckets->TotalNumberOfBucketSamples;
        const float duration = mFpsBuckets->TotalDurationOfBucketSamples;
        // Dividing the frames by their total time gives slow frames their due weight: frames of
        // 0.1 and 0.02 seconds give 2 / 0.12, about 17, while the mean of their rates, 10 and 50,
        // would be 30.
        performanceLog.Info("Perfomance in mode: ", viewName, ",  Total Num Frames: ", frames,
            ", Total Duration: ", duration,
            ", Average FPS: ", duration > 0 ? static_cast<float>(frames) / duration : 0);
        performanceLog.Info("    FPS performance buckets: ", TextOf(*mFpsBuckets));
        // Less than 30 seconds of counted frames are logged, but not sent to analytics.
        if (duration >= MIN_SECONDS) {
            auto data = New<ValueMap>();
            data->Set("view", viewName);
            data->Set("frames", frames);
            data->Set("duration", duration);
            data->Set("fps", CountsOf(*mFpsBuckets));
            Analytics::LogEvent("perf", *data);
        }
    }
    if (ReportPingData && !DisableLoggingPingData)
        for (size_t kind = 0; kind < mPingBuckets.size(); ++kind) ReportPings(kind, viewName);
}

void PerformanceManager::ReportPings(size_t kind, std::string_view viewName) const {
    constexpr int MIN_PINGS = 3;
    const auto& buckets = mPingBuckets[kind];
    if (!buckets) return;
    const auto& [message, connection, pingType] = PING_KINDS[kind];
    performanceLog.Info("Server: ", connection, ", Ping Type: ", pingType, " Performance: ", TextOf(*buckets));
    if (buckets->TotalNumberOfBucketSamples < MIN_PINGS) return;
    auto data = New<ValueMap>();
    data->Set("connection", connection);
    data->Set("ping_type", pingType);
    data->Set("view", viewName);
    data->Set("samples", buckets->TotalNumberOfBucketSamples);
    // For pings, the duration is the sum of the ping times in milliseconds, so dividing it by
    // `samples` gives the average ping.
    data->Set("duration", buckets->TotalDurationOfBucketSamples);
    data->Set("pings", CountsOf(*buckets));
    Analytics::LogEvent("ping", *data);
}

// ---- Stages of a frame ----

Ref<PerformanceSample> PerformanceManager::CreatePerformanceSample(std::string_view name, PerformanceSample* parent) {
    auto sample = New<PerformanceSample>(name, parent);
    // Two lists hold the sample: this one for updates, and that of its parent or the roots for the
    // report. `RemoveSample` has to take it out of both.
    mSamplesAll.push_back(sample);
    (parent ? parent->Children : mSamplesRoot).push_back(sample);
    return sample;
}

void PerformanceManager::RemoveSample(const Ref<PerformanceSample>& sample) {
    if (!sample) return;
    std::erase(mSamplesAll, sample);
    // Children of a removed sample stay in `mSamplesAll` and are still updated, but the report no
    // longer reaches them, since it starts at the roots.
    std::erase(sample->Parent ? sample->Parent->Children : mSamplesRoot, sample);
}

void PerformanceManager::EnableGraphing(std::string_view name, bool value) {
    const auto sample = std::ranges::find_if(mSamplesAll, [&](const auto& one) { return one->Name == name; });
    if (sample != mSamplesAll.end()) (*sample)->EnableHistory(value);
}

void PerformanceManager::EnableGraphing(bool value) {
    for (const auto& sample : mSamplesRoot) sample->EnableHistory(value);
}

void PerformanceManager::DisableAllGraphing() {
    for (const auto& sample : mSamplesAll) sample->EnableHistory(false);
}

bool PerformanceManager::NeedsToRenderGraph() const {
    return std::ranges::any_of(mSamplesAll, [](const auto& sample) { return sample->HistoryMS.has_value(); });
}

const std::string& PerformanceManager::GetReport(int levels) {
    if (mReport.empty())
        for (const auto& sample : mSamplesRoot) sample->AppendReport(mReport, levels, 0);
    return mReport;
}

}  // namespace qd
